#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "popups/EconomyPopup.h"
#include "popups/EventsPopup.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "ui/bubbles/BubbleManager.h"
#include "ui/bubbles/BubbleViewBase.h"

namespace game {

/// Points at something on the screen.
static bool IsHint(BubbleAlias alias) {
    using enum BubbleAlias;
    return alias == QuestNotification || alias == TimedQuestsNotification || alias == ChallengeNotification ||
           alias == SpecialSaleNotification || alias == HeistNotification;
}

static void EndHints() {
    for (BubbleViewBase* bubble : engine::Stage::current().FindAll<BubbleViewBase>())
        if (IsHint(bubble->Alias())) bubble->End();
}

/// Short messages that come and go by themselves. What asks for one has told all there is to it by now, and goes.
void BubbleFeature(ecs::Feature& bubbles, Contexts& contexts) {
    PopupContext& popups = contexts.popup();

    bubbles.On("ShowBubbleEventSystem", popups, {PopupMatcher::ShowBubble()}, [&](PopupEntity& request) {
        // A new level tells more.
        if (request.showBubble().Alias == BubbleAlias::XpAdded && IsShowingNowOrPending(popups, MatchPopup::LevelUp))
            return;
        for (BubbleManager* manager : engine::Stage::current().FindAll<BubbleManager>()) manager->Show(request);
    });
    bubbles.On("BubbleCleanUpSystem", popups, {PopupMatcher::ShowBubble(), PopupMatcher::CloseBubble()},
               [](PopupEntity& request) { request.isReadyToDestroy(true); });
    bubbles.On("EndCoveredHintsSystem", popups, {PopupMatcher::PopupShowing()}, [](const PopupEntity& popup) {
        // There is something to read where messages stand. The friends' table has room for them.
        const PopupAlias alias = popup.hasPopupRequest() ? popup.popupRequest().Alias : GamePopup::Any;
        const bool isInTheirPlace =
            IsBoardCard(alias) || AreEquals(alias, {EconomyPopup::Store, EventsPopup::CheckersPopup});
        EndHints();
        if (!isInTheirPlace) return;
        for (BubbleViewBase* bubble : engine::Stage::current().FindAll<BubbleViewBase>())
            if (bubble->Alias() == BubbleAlias::InfoMessage) bubble->End();
    });
    bubbles.On("EndLeftHintsSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        if (IsNotIn(contexts.gameFlow(), GameState::Lobby)) EndHints();
    });
}

}  // namespace game
