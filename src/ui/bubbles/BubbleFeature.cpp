#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "popups/PopupRequests.h"
#include "ui/bubbles/BubbleManager.h"
#include "ui/bubbles/BubbleViewBase.h"

namespace game {

/// Points at something on the screen.
static bool IsHint(BubbleAlias alias) {
    using enum BubbleAlias;
    return alias == QuestNotification || alias == TimedQuestsNotification || alias == ChallengeNotification ||
           alias == SpecialSaleNotification || alias == HeistNotification;
}

/// Until what it points at can be seen and nothing else is told.
static bool MustWait(PopupContext& popups, const PopupEntity& request) {
    return IsHint(request.showBubble().Alias) && (IsShowingNowOrPending(popups, PopupAlias::Any) ||
                                                  !engine::Stage::current().FindAll<BubbleViewBase>().empty());
}

/// Short messages that come and go by themselves. What asks for one goes when it has told all there is to it.
void BubbleFeature(ecs::Feature& bubbles, Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    const auto requests = popups.GetGroup(PopupMatcher::ShowBubble());

    bubbles.EachFrame("ShowBubbleEventSystem", [&popups, requests] {
        for (PopupEntity& request : requests.entities()) {
            if (request.isReadyToDestroy() || MustWait(popups, request)) continue;
            for (BubbleManager* manager : engine::Stage::current().FindAll<BubbleManager>()) manager->Show(request);
            request.isReadyToDestroy(true);
        }
    });
    bubbles.On("BubbleCleanUpSystem", popups, {PopupMatcher::CloseBubble()}, [requests](PopupEntity& closed) {
        for (PopupEntity& request : requests.entities())
            if (request.showBubble().Alias == closed.closeBubble().Alias) request.isReadyToDestroy(true);
        closed.isReadyToDestroy(true);
    });
    bubbles.On("EndCoveredHintsSystem", popups, {PopupMatcher::PopupShowing()}, [] {
        for (BubbleViewBase* bubble : engine::Stage::current().FindAll<BubbleViewBase>())
            if (IsHint(bubble->Alias())) bubble->End();
    });
}

}  // namespace game
