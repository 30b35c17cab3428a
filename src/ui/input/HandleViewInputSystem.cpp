#include "ui/input/HandleViewInputSystem.h"

#include "contexts/Contexts.h"

namespace game {

HandleViewInputSystem::HandleViewInputSystem(Contexts& contexts, int view)
    : ReactiveSystem(contexts.input(), {InputMatcher::InputEvent()}), _view(view) {}

bool HandleViewInputSystem::Filter(InputEntity& entity) {
    return entity.hasInputEvent() && entity.inputEvent().ViewAlias == _view;
}

void HandleViewInputSystem::Execute(const Entities& entities) {
    for (const InputEntity& entity : entities) {
        if (!entity.hasInputEvent()) continue;
        const InputEventComponent event = entity.inputEvent();
        for (const Handler& handler : _handlers)
            if (handler.element == event.ElementAlias && handler.event == event.EventType) handler.handle(event);
    }
}

}  // namespace game
