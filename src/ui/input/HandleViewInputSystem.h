#pragma once

#include <type_traits>

#include "contexts/Input.h"
#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Does what the elements of one view are for, see ViewInput.
class HandleViewInputSystem : public ecs::ReactiveSystem<InputEntity> {
public:
    HandleViewInputSystem(Contexts& contexts, int view);

    int view() const { return _view; }
    /// "HandleExitPopupViewInputSystem"
    std::string name() const override;

    /// A handler takes the InputEventComponent, or nothing. Its ViewId tells which of several views of the class was
    /// touched; events made by code have no Data.
    template <class THandler>
    void On(InputEventType event, int element, THandler handler) {
        if constexpr (std::is_invocable_v<THandler>)
            Add({element, event, [handler](const InputEventComponent&) { handler(); }});
        else
            Add({element, event, handler});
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

    void Add(Handler handler);

    bool Filter(InputEntity& entity) override;
    void Execute(const Entities& entities) override;

    const int _view;
    std::vector<Handler> _handlers;
};

/// What the elements of a view are for, said beside the view; nothing else has to know of it:
///
///     static const ViewInput input(ViewsLookup::ExitPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
///         on.OnClick(ViewsLookup::ExitPopupView::StayButton, [&] { ClosePopup(contexts.popup(), LobbyPopup::Exit); });
///     });
///
/// An element reports clicks, and what else somebody handles.
class ViewInput {
public:
    using Describe = void (*)(Contexts& contexts, HandleViewInputSystem& on);

    ViewInput(int view, Describe describe) : view(view), describe(describe) { all().push_back(this); }
    ViewInput(const ViewInput&) = delete;

    const int view;
    const Describe describe;

    static std::vector<const ViewInput*>& all();
};

/// Whether anybody ever wanted to hear of it.
bool IsHandled(int view, int element, InputEventType event);

}  // namespace game
