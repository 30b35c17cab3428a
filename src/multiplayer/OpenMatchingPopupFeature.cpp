#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/IncreaseBet.h"
#include "contexts/PlayWithFriends.h"
#include "ecs/Systems.h"
#include "gameflow/MatchingFlow.h"
#include "gameflow/StartLevelFeature.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/PopupRequests.h"

namespace game {

/// Shows the search when the board is there and its description has gone. With friends it is another matter.
void OpenMatchingPopupFeature(ecs::Feature& search, Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    PlayWithFriendsContext& friends = contexts.playWithFriends();

    // The next search doesn't show the last opponent.
    OnMatchingState(search, "ClearPlayerDetailsSystem", contexts, MatchingState::OpenMatchingPopup,
                    [&] { ForgetOpponent(contexts.gameInfo()); });
    OnMatchingState(search, "OpenRegularMatchingPopupSystem", contexts, MatchingState::OpenMatchingPopup, [&] {
        if (!friends.isPlayWithFriend() &&
            !IsShowingNow(popups, {PopupAlias::BoardDescriptionPopup, PopupAlias::BtbPregamePopup,
                                   PopupAlias::AchievementsPregamePopup}))
            OpenPopup(popups, PopupAlias::Matching);
    });
    search.On("OpenMatchingPopupWhenPregamePopupClosedSystem", contexts.cleanup(),
              {CleanupMatcher::UiPopupPlayAnimation()}, [&](const CleanupEntity& closed) {
                  if (IsPregamePopup(closed.uiPopupPlayAnimation().Alias) && !friends.isPlayWithFriend() &&
                      IsInState(contexts.matching(), MatchingState::OpenMatchingPopup))
                      OpenPopup(popups, PopupAlias::Matching);
              });
    OnBoardLoaded(search, "OpenMatchingWithoutPregameSystem", contexts, [&] {
        GameFlowContext& gameFlow = contexts.gameFlow();
        if (gameFlow.hasStartLevel() && !gameFlow.startLevel().NeedBoardDescriptionPopup &&
            !contexts.increaseBet().isNewLevelPlayClicked())
            InitiateMatchingFlow(contexts.matching());
    });
}

}  // namespace game
