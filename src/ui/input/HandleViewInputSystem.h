#pragma once

#include <type_traits>

#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Does what the elements of one view are for. Each view has a system of its own, which says so in its constructor:
///
///     HandleResignPopupViewInputSystem::HandleResignPopupViewInputSystem(Contexts& contexts)
///         : HandleViewInputSystem(contexts, ViewsLookup::ResignPopupViewName) {
///         OnClick(ViewsLookup::ResignPopupView::Resign, [&] { Resign(contexts.gameplay()); });
///     }
///
/// Then add it to the list in InputFeature.cpp.
class HandleViewInputSystem : public ecs::ReactiveSystem<InputEntity> {
public:
    int view() const { return _view; }

protected:
    HandleViewInputSystem(Contexts& contexts, int view);

    /// A handler takes the InputEventComponent, or nothing. Its ViewId tells which of several views of the class was
    /// touched; events made by code have no Data.
    template <class THandler>
    void On(InputEventType event, int element, THandler handler) {
        if constexpr (std::is_invocable_v<THandler>)
            _handlers.push_back({element, event, [handler](const InputEventComponent&) { handler(); }});
        else
            _handlers.push_back({element, event, handler});
    }
    template <class THandler>
    void OnClick(int element, THandler handler) {
        On(InputEventType::PointerClick, element, std::move(handler));
    }

private:
    struct Handler {
        int element;
        InputEventType event;
        std::function<void(const InputEventComponent&)> handle;
    };

    bool Filter(InputEntity& entity) override;
    void Execute(const Entities& entities) override;

    const int _view;
    std::vector<Handler> _handlers;
};

}  // namespace game
