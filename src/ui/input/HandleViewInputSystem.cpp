/*
 * Holds the handlers of one view and runs those that fit the element and type of each InputEvent.
 * Add also notes the combination in a set shared by all views, and IsHandled looks there when an
 * element asks whether to report an event.
 */
#include "ui/input/HandleViewInputSystem.h"

#include <set>
#include <tuple>

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"

namespace game {

// Nothing is ever taken out, so what was handled once counts as handled from then on.
static std::set<std::tuple<int, int, InputEventType>>& HandledEvents() {
    static std::set<std::tuple<int, int, InputEventType>> events;
    return events;
}

HandleViewInputSystem::HandleViewInputSystem(Contexts& contexts, int view)
    : ReactiveSystem(contexts.input(), {InputMatcher::InputEvent()}), _view(view) {}

std::string HandleViewInputSystem::name() const {
    return "Handle" + std::string(ViewsLookup::GetElementNameById(_view)) + "InputSystem";
}

void HandleViewInputSystem::Add(Handler handler) {
    HandledEvents().emplace(_view, handler.element, handler.event);
    _handlers.push_back(std::move(handler));
}

bool HandleViewInputSystem::Filter(InputEntity& entity) {
    return entity.hasInputEvent() && entity.inputEvent().ViewAlias == _view;
}

void HandleViewInputSystem::Execute(const Entities& entities) {
    for (const InputEntity& entity : entities) {
        if (!entity.hasInputEvent()) continue;
        // A copy, because a handler may change or destroy the entity while others still wait for
        // the event. All that match run, in the order they were added.
        const InputEventComponent event = entity.inputEvent();
        for (const Handler& handler : _handlers)
            if (handler.element == event.ElementAlias && handler.event == event.EventType) handler.handle(event);
    }
}

std::vector<const ViewInput*>& ViewInput::all() {
    // Made at the first call, so it exists for static ViewInput objects whichever file is
    // initialized first.
    static std::vector<const ViewInput*> all;
    return all;
}

bool IsHandled(int view, int element, InputEventType event) { return HandledEvents().contains({view, element, event}); }

}  // namespace game
