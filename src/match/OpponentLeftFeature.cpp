/*
 * Opens a popup when the opponent leaves outside a running match, after closing the waiting popup
 * that might otherwise stay up. During the match the flag has no effect here.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

void OpponentLeftFeature(ecs::Feature& left, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    left.On("GameplayOpponentLeftSystem", gameplay, {GameplayMatcher::OpponentLeft()}, [&] {
        if (!HasOpponentLeftOutsideMatch(gameplay)) return;
        ShowWaiting(contexts.popup(), false);
        OpenPopup(contexts.popup(), MatchPopup::OpponentLeftPopup);
    });
}

}  // namespace game
