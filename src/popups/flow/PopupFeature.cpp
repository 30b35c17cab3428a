#include "app/Features.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "popups/MatchPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

static bool IsOf(const PopupEntity& popup, PopupAlias alias) {
    return popup.hasPopupRequest() && popup.popupRequest().Alias == alias;
}

static void Resign(GameplayContext& gameplay) {
    if (gameplay.hasMatchResult() || !gameplay.hasMatch()) return;
    const MatchComponent match = gameplay.match();
    gameplay.ReplaceMatch(match.Id, MatchStatus::Resign, match.PlayerColor, match.IsFree);
}

static void PlaySound(Contexts& contexts, const char* sound) {
    contexts.dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect);
}

static void Throw(Contexts& contexts, bool isPlayer, const std::array<int, 2>& dices) {
    PlaySound(contexts, SoundsEnum::DiceRollSoundId);
    contexts.gameplay().CreateEntity().AddDoubleOrNothingDiceDrop(isPlayer, dices[0], dices[1]);
}

/// Two throws decide: the player's, then the dealer's. All times count from when the popup shows.
static engine::Subscriptions PlayDoubleOrNothing(Contexts& contexts) {
    engine::Subscriptions steps;
    const auto after = [&steps](double seconds, std::function<void()> action) {
        steps += engine::Stage::current().After(seconds, std::move(action));
    };
    PlaySound(contexts, SoundsEnum::DrumRollEnding);
    const DoubleOrNothingResultComponent result = contexts.gameplay().doubleOrNothingResult();
    after(1, [&contexts, result] { Throw(contexts, true, result.PlayerDices); });
    after(3, [&contexts, result] { Throw(contexts, false, result.DealerDices); });
    after(6, [&contexts] { ClosePopup(contexts.popup(), MatchPopup::DoubleOrNothingDice); });
    after(6.2, [&contexts] {
        for (GameplayEntity& dices :
             contexts.gameplay().GetGroup(GameplayMatcher::DoubleOrNothingDiceDrop()).entities())
            dices.Destroy();
    });
    after(6.5, [&contexts] { OpenPopup(contexts.popup(), MatchPopup::DoubleOrNothingResult); });
    return steps;
}

static void DoubleOrNothingPopupFeature(ecs::Feature& popups, Contexts& contexts) {
    auto& steps = popups.Keep<engine::Subscriptions>();
    popups.On("PopupDoubleOrNothingSystem", contexts.popup(), {PopupMatcher::PopupShowing()}, [&](PopupEntity& popup) {
        if (!IsOf(popup, MatchPopup::DoubleOrNothingDice) || !contexts.gameplay().hasDoubleOrNothingResult()) return;
        steps.End();
        steps = PlayDoubleOrNothing(contexts);
    });
}

static bool WasChallenge(Contexts& contexts) {
    if (!contexts.gameFlow().hasLastPlayedLevel() || contexts.playWithFriends().isPlayWithFriend()) return false;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().lastPlayedLevel().Index);
    return board && board->levelInfo().IsChallenge;
}

/// After the last popup of a match: back to where it was started.
static void LeaveMatch(Contexts& contexts) {
    if (!contexts.popup().hasEndMatchBackToLobbyProcess()) return;
    contexts.popup().RemoveEndMatchBackToLobbyProcess();
    if (WasChallenge(contexts))
        contexts.challenge().isTryOpenChallengeScreen(true);
    else
        ReturnToLobby(contexts.gameFlow());
}

FeatureRules PopupLoadingFeature, LevelUpPopupFeature, EndGamePopupSrInputFeature, JackpotInfoPopupFeature,
    FbConnectionPopupFeature, PopupFlowFeature, BubbleFeature;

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
