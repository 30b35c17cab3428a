/*
 * Turns pointer events on a control into Input entities with a MouseEvent, which carry its
 * feature, its element and this component as the sender. Receives picks the kinds of event,
 * OnEvent translates them, and Send creates the entity.
 */
#include "ui/input/ButtonEventDispatcher.h"

#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "engine/scene/Fields.h"
#include "ui/MouseEventData.h"

namespace game {

const engine::ComponentClass ButtonEventDispatcher::type = engine::Describe<ButtonEventDispatcher>(
    "ButtonEventDispatcher", {{"feature", &ButtonEventDispatcher::_feature},
                              {"element", &ButtonEventDispatcher::_element},
                              {"hover", &ButtonEventDispatcher::_isHoverOutHandle}});

bool ButtonEventDispatcher::Receives(engine::EventKind kind) const {
    const bool isHover = kind == engine::EventKind::PointerEnter || kind == engine::EventKind::PointerExit;
    return kind == engine::EventKind::PointerClick || (isHover && _isHoverOutHandle);
}

void ButtonEventDispatcher::OnEvent(engine::EventKind kind, const engine::EventData&) {
    switch (kind) {
        case engine::EventKind::PointerClick: return Send(MouseEventType::Click);
        case engine::EventKind::PointerEnter: return Send(MouseEventType::Hover);
        // Stands for PointerExit, the only other kind that Receives lets through. A kind added
        // there needs a case here, or it is told as Out.
        default: return Send(MouseEventType::Out);
    }
}

void ButtonEventDispatcher::Send(MouseEventType event) {
    // The sender is a component and not a string, so HandleInputSystem doesn't take it for the
    // index of a level.
    const engine::Ref<engine::Component> sender(*this);
    Contexts::sharedInstance().input().CreateEntity().AddMouseEvent(
        event, std::make_shared<MouseEventData>(MouseEventData{_feature, _element, sender}));
}

}  // namespace game
