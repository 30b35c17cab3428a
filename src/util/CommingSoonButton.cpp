/*
 * Answers an event of whatever kind with a bubble, at most once a second; events ignored in
 * between don't move _prevTime, so steady tapping can't hold the next bubble back.
 */
#include "util/CommingSoonButton.h"

#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/Bubbles.h"

namespace game {

const engine::ComponentClass CommingSoonButton::type = engine::Describe<CommingSoonButton>("CommingSoonButton");

void CommingSoonButton::OnEvent(engine::EventKind, const engine::EventData&) {
    const double time = engine::Stage::current().clock().time();
    if (time - _prevTime < 1) return;
    _prevTime = time;
    ShowInfoBubble(Contexts::sharedInstance().popup(), "Coming soon...");
}

}  // namespace game
