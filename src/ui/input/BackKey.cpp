/*
 * Sends a PointerClick to the component's own object, but only while the EventSystem finds that
 * object in front.
 */
#include "ui/input/BackKey.h"

#include "engine/scene/Fields.h"
#include "engine/ui/EventSystem.h"

namespace game {

const engine::ComponentClass BackKey::type = engine::Describe<BackKey>("BackKey");

void BackKey::Press() {
    if (engine::EventSystem::IsInFront(object()))
        engine::EventSystem::Send(&object(), engine::EventKind::PointerClick, {});
}

}  // namespace game
