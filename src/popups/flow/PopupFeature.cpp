/*
 * Joins the rules of popups into one feature and adds the steps that tie popups to a match:
 * resigning, leaving the table after the end, and the double-or-nothing offer. PopupFeature
 * registers its own systems between the features that it adds. They react to components and to
 * closed popups, and end in a changed match, an opened popup or a move to another screen.
 */
#include "app/Features.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"

namespace game {

// A match that has a result keeps it. The component is copied first, because ReplaceMatch writes
// over the one that the arguments come from.
static void Resign(GameplayContext& gameplay) {
    if (gameplay.hasMatchResult() || !gameplay.hasMatch()) return;
    const MatchComponent match = gameplay.match();
    gameplay.ReplaceMatch(match.Id, MatchStatus::Resign, match.PlayerColor, match.IsFree);
}

// Also false when no level was played, after a match with a friend, or when the level has no info;
// LeaveMatch then goes to the lobby.
static bool WasChallenge(Contexts& contexts) {
    if (!contexts.gameFlow().hasLastPlayedLevel() || contexts.playWithFriends().isPlayWithFriend()) return false;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().lastPlayedLevel().Index);
    return board && board->levelInfo().IsChallenge;
}

/// After the last popup of a match: back to where it was started.
static void LeaveMatch(Contexts& contexts) {
    // Works as a pass for one exit: it is removed before leaving, so a second popup that closes
    // after the match leads nowhere. FbConnection closed without it changes nothing either.
    if (!contexts.popup().hasEndMatchBackToLobbyProcess()) return;
    contexts.popup().RemoveEndMatchBackToLobbyProcess();
    if (WasChallenge(contexts))
        contexts.challenge().isTryOpenChallengeScreen(true);
    else
        ReturnToLobby(contexts.gameFlow());
}

FeatureRules PopupLoadingFeature, DoubleOrNothingPopupFeature, LevelUpPopupFeature, EndGamePopupSrInputFeature,
    JackpotInfoPopupFeature, FbConnectionPopupFeature, PopupFlowFeature, BubbleFeature;

void PopupFeature(ecs::Feature& popups, Contexts& contexts) {
    // The order is behaviour.
    popups.Add(PopupLoadingFeature, contexts);
    popups.On("ResignPopupSystem", contexts.popup(), {PopupMatcher::ResignPopup()}, [&](const PopupEntity& popup) {
        if (popup.resignPopup().IsResign) Resign(contexts.gameplay());
    });
    AddFeatures(popups, contexts, {DoubleOrNothingPopupFeature, LevelUpPopupFeature, EndGamePopupSrInputFeature});
    OnPopupClosed(
        popups, "ProcessMatchEndSystem", contexts,
        {MatchPopup::OpponentLeftPopup, MatchPopup::EndGameYouWon, MatchPopup::YouLost, PlatformPopup::FbConnection},
        [&] { LeaveMatch(contexts); });
    AddFeatures(popups, contexts, {JackpotInfoPopupFeature, FbConnectionPopupFeature});
    popups.On("DoubleOrNothingStarterSystem", contexts.gameplay(), {GameplayMatcher::DoubleOrNothingBet()}, [&] {
        if (IsDoubleOrNothingFeatureOn(contexts.gameInfo()))
            OpenPopup(contexts.popup(), MatchPopup::DoubleOrNothingOffer);
        else
            ReturnToLobby(contexts.gameFlow());
    });
    AddFeatures(popups, contexts, {PopupFlowFeature, BubbleFeature});
}

}  // namespace game
