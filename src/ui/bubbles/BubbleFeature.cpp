#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "ui/bubbles/BubbleManager.h"

namespace game {

/// Short messages that come and go by themselves. What asks for one has told all there is to it by now, and goes.
void BubbleFeature(ecs::Feature& bubbles, Contexts& contexts) {
    bubbles.On("ShowBubbleEventSystem", contexts.popup(), {PopupMatcher::ShowBubble()}, [](PopupEntity& request) {
        for (BubbleManager* manager : engine::Stage::current().FindAll<BubbleManager>()) manager->Show(request);
    });
    bubbles.On("BubbleCleanUpSystem", contexts.popup(), {PopupMatcher::ShowBubble(), PopupMatcher::CloseBubble()},
               [](PopupEntity& request) { request.isReadyToDestroy(true); });
}

}  // namespace game
