/*
 * Registers the handlers that lead from a loaded board to the search popup. A loaded board that
 * needs no description starts the flow; on reaching OpenMatchingPopup the old opponent is
 * forgotten and the popup opens, unless a pregame popup still shows. In that case the closing of
 * that popup opens it instead, if the state is still the same. With isPlayWithFriend set, neither
 * way opens it.
 */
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
#include "popups/EventsPopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"

namespace game {

/// Shows the search when the board is there and its description has gone. With friends it is another matter.
void OpenMatchingPopupFeature(ecs::Feature& search, Contexts& contexts) {
    // The handlers run after this function has returned, so these must stay references to the
    // contexts' own objects and not become local copies.
    PopupContext& popups = contexts.popup();
    PlayWithFriendsContext& friends = contexts.playWithFriends();

    // The next search doesn't show the last opponent.
    OnMatchingState(search, "ClearPlayerDetailsSystem", contexts, MatchingState::OpenMatchingPopup,
                    [&] { ForgetOpponent(contexts.gameInfo()); });
    OnMatchingState(search, "OpenRegularMatchingPopupSystem", contexts, MatchingState::OpenMatchingPopup, [&] {
        // IsPregamePopup has to accept every alias listed here: one that holds the search back but
        // isn't accepted there would leave it unopened.
        if (!friends.isPlayWithFriend() &&
            !IsShowingNow(popups, {LobbyPopup::BoardDescriptionPopup, EventsPopup::BtbPregamePopup,
                                   ProgressionPopup::AchievementsPregamePopup}))
            OpenPopup(popups, MultiplayerPopup::Matching);
    });
    search.On("OpenMatchingPopupWhenPregamePopupClosedSystem", contexts.cleanup(),
              {CleanupMatcher::UiPopupPlayAnimation()}, [&](const CleanupEntity& closed) {
                  if (IsPregamePopup(closed.uiPopupPlayAnimation().Alias) && !friends.isPlayWithFriend() &&
                      IsInState(contexts.matching(), MatchingState::OpenMatchingPopup))
                      OpenPopup(popups, MultiplayerPopup::Matching);
              });
    OnBoardLoaded(search, "OpenMatchingWithoutPregameSystem", contexts, [&] {
        GameFlowContext& gameFlow = contexts.gameFlow();
        if (gameFlow.hasStartLevel() && !gameFlow.startLevel().NeedBoardDescriptionPopup &&
            !contexts.increaseBet().isNewLevelPlayClicked())
            InitiateMatchingFlow(contexts.matching());
    });
}

}  // namespace game
