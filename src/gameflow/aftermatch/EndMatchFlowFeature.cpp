/*
 * Leads the player through the end of a match by moving EndMatchFlow from one state to the next.
 * Init looks for a won item, ShowAchievedItem waits for its popup, QuestsReadyToCollect offers the
 * quests, and Ended closes the flow. The rules are tied together by that component alone: one
 * writes a state and others react to it. Waiting steps have both an event and a timer to end them,
 * so handlers check the state again before they move it. A last rule sends the player home from a
 * table where nothing goes on.
 */
#include "app/Timers.h"
#include "app/ToggleableFeature.h"
#include "backend/Ask.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "contexts/Achievements.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "popups/AfterPopups.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/achievements/Ladder.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

static const char* SoundOfVictory(PopupContext& popups) {
    const PopupEntity* popup = GetPopupEntity(popups, MatchPopup::EndGameYouWon);
    // Without a popup or a result in it, the victory counts as a normal one, so a sound is played
    // in any case.
    const MatchWinType type =
        popup && popup->hasMatchResultPopup() ? popup->matchResultPopup().WinType : MatchWinType::Normal;
    if (type == MatchWinType::Backgammon) return SoundsEnum::WinBackgammonPopup;
    return type == MatchWinType::Gammon ? SoundsEnum::WinGammonPopup : SoundsEnum::WinNormalPopup;
}

static void ResultFeature(ecs::Feature& result, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    PopupContext& popups = contexts.popup();

    result.On("EndMatchFlowShowMatchResultSystem", gameplay, {GameplayMatcher::EndMatchFlow()}, [&] {
        // The flow changes again after the item, for instance from QuestsReadyToCollect to Ended.
        // The popup checks keep a later change from asking for a result that is already up or on
        // its way.
        if (PassedState(gameplay, EndMatchState::ShowAchievedItem) &&
            !IsShowingNowOrPending(popups, MatchPopup::EndGameYouWon) &&
            !IsShowingNowOrPending(popups, MatchPopup::YouLost))
            gameplay.CreateEntity().isReadyToShowMatchResult(true);
    });
    OnPopupOpened(result, "PlayYouWonSoundSystem", contexts, {MatchPopup::EndGameYouWon},
                  [&] { contexts.dI().soundManager()->PlayOnce(SoundOfVictory(popups), SoundGroup::SoundEffect); });
}

/// On a board with a ladder a victory may have won a prize. The server says so in its next answer.
static bool MayHavePrize(Contexts& contexts) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    return contexts.achievements().hasCurrentBoardId() && player && contexts.gameplay().hasMatchResult() &&
           contexts.gameplay().matchResult().WinnerId == player->playerInfo().Id;
}

static bool HasAchievement(Contexts& contexts) {
    // A prize can show in two ways: its own popup is up or pending, or the score in the progress
    // popup has a status that means a prize. Either is enough.
    const PopupEntity* progress = GetPopupEntity(contexts.popup(), ProgressionPopup::AchievementProgress);
    return IsShowingNowOrPending(contexts.popup(), ProgressionPopup::VirtualItemAchieved) ||
           (progress && progress->hasAchievementsScoreProgress() &&
            IsPrizeWon(progress->achievementsScoreProgress().Status));
}

/// A rule for when the flow enters a state.
static void OnState(ecs::Feature& feature, std::string name, GameplayContext& gameplay, EndMatchState state,
                    std::function<void()> handler) {
    feature.On(std::move(name), gameplay, {GameplayMatcher::EndMatchFlow()},
               [&gameplay, state, handler = std::move(handler)] {
                   // The state is read when the rule runs, not when the change was made. Writing
                   // the same state again counts as entering it, which the item timer relies on.
                   if (IsIn(gameplay, state)) handler();
               });
}

static void AchievedItemFeature(ecs::Feature& item, Contexts& contexts) {
    using enum EndMatchState;
    GameplayContext& gameplay = contexts.gameplay();

    auto& patience = item.Keep<engine::Subscription>();
    auto& news = item.Keep<engine::Subscription>();
    // Called from up to three places: at once, when a score arrives, and when the wait runs out.
    // The first call leaves Init, and the check makes the later ones harmless. The rules take it
    // by copy because this local is gone when they run.
    const auto goOn = [&] {
        if (IsIn(gameplay, Init))
            gameplay.ReplaceEndMatchFlow(HasAchievement(contexts) ? ShowAchievedItem : QuestsReadyToCollect);
    };
    OnState(item, "EndMatchFlowShowAchievedPopupSystem", gameplay, Init, [&, goOn] {
        if (HasAchievement(contexts) || !MayHavePrize(contexts)) return goOn();
        // The answer itself isn't used here. The request gives the server an occasion to report a
        // prize, and the score rule below picks that up; the timer in the next line limits the
        // wait if nothing comes.
        news = SendPatiently(contexts, GetEventMessagesRequest())([](const auto&) {});
        patience = engine::Stage::current().After(1, goOn);
    });
    item.On("EndMatchFlowScoreReceivedSystem", contexts.popup(), {PopupMatcher::AchievementsScoreProgress()}, goOn);
    OnPopupClosed(item, "EndMatchFlowItemAchievedPopupClosedSystem", contexts, {ProgressionPopup::VirtualItemAchieved},
                  [&] {
                      if (IsIn(gameplay, ShowAchievedItem)) gameplay.ReplaceEndMatchFlow(QuestsReadyToCollect);
                  });
    OnState(item, "EndMatchFlowItemAchievedPopupTimerStartSystem", gameplay, ShowAchievedItem,
            [&] { StartTimer(contexts.timers(), TimerName::WaitShowItemAchievedPopup, TimeSpan::FromSeconds(5)); });
    OnTimer(item, "EndMatchFlowItemAchievedPopupTimerEndSystem", contexts, TimerName::WaitShowItemAchievedPopup, [&] {
        // An item popup that is up or pending ends this state by being closed, so the timer must
        // not cut it short.
        if (!IsIn(gameplay, ShowAchievedItem) ||
            IsShowingNowOrPending(contexts.popup(), ProgressionPopup::VirtualItemAchieved))
            return;
        const bool isScoreTold = IsShowingNow(contexts.popup(), ProgressionPopup::AchievementProgress);
        // While the score is still on show, the same state is written again, which starts another
        // five seconds. If the score is up at 5 seconds and gone at 10, the flow goes on to the
        // quests at 10.
        gameplay.ReplaceEndMatchFlow(isScoreTold ? ShowAchievedItem : QuestsReadyToCollect);
    });
}

static void CompletedQuestsFeature(ecs::Feature& quests, Contexts& contexts) {
    using enum EndMatchState;
    GameplayContext& gameplay = contexts.gameplay();
    auto& opening = quests.Keep<engine::Subscription>();
    auto& isReading = quests.Keep<bool>();
    const auto open = [&] {
        // Both the timer and a tap lead here. Taking the flag down on the first call means the
        // second one can't open the popup again, and the state check stops a call that comes after
        // the flow has moved on.
        if (!std::exchange(isReading, false) || !IsIn(gameplay, QuestsReadyToCollect)) return;
        const bool isTimed = IsTimedQuestsFeatureOn(contexts.gameInfo());
        OpenPopup(contexts.popup(),
                  isTimed ? ProgressionPopup::TimedQuestsCollectPopup : ProgressionPopup::QuestsCollectPopup);
    };

    // The result comes first, until it has been read or the player taps.
    OnState(quests, "EndMatchFlowShowCompletedQuestsSystem", gameplay, QuestsReadyToCollect, [&, open] {
        // With nothing to collect there will be no popup whose closing could end the flow, so it
        // is ended here.
        if (!gameplay.hasMatchResult() || !gameplay.matchResult().QuestsCollectAvailable)
            return gameplay.ReplaceEndMatchFlow(Ended);
        isReading = true;
        opening = engine::Stage::current().After(2.5, open);
    });
    quests.On("EndMatchFlowHurryCompletedQuestsSystem", contexts.input(), {InputMatcher::MouseUp()}, [&, open] {
        // A tap counts only while a result is on show; before that there is nothing the player
        // could have finished reading.
        if (IsShowingNow(contexts.popup(), {MatchPopup::EndGameYouWon, MatchPopup::YouLost})) open();
    });
    OnPopupClosed(quests, "EndMatchFlowCompletedQuestsClosedSystem", contexts,
                  {ProgressionPopup::QuestsCollectPopup, ProgressionPopup::TimedQuestsCollectPopup}, [&] {
                      if (IsIn(gameplay, QuestsReadyToCollect)) gameplay.ReplaceEndMatchFlow(Ended);
                  });
}

static bool IsTableEmpty(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // A restart or a newly chosen board means that the player is on the way to another game and
    // must not be sent home.
    if (IsNotIn(gameFlow, GameState::Gameplay) || gameFlow.hasRestartMatching() || gameFlow.hasStartLevel())
        return false;
    // Two cases leave the table empty: the flow is past the item, or there is neither a match nor
    // a search for one.
    return PassedState(contexts.gameplay(), EndMatchState::ShowAchievedItem) ||
           (!contexts.gameplay().hasMatch() && !contexts.matching().hasMatchingFlow());
}

/// What the player sees when a match is over: an item that was won, the result, quests to collect; then the buttons.
/// Runs only during a match.
void EndMatchFlowFeature(ecs::Feature& features, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    auto& endMatch =
        features.Add<ToggleableFeature>("End Game Flow Feature", false, gameFlow, GameFlowMatcher::GameState(),
                                        [&](GameFlowEntity&) { return IsIn(gameFlow, GameState::Gameplay); });
    endMatch.Add(ResultFeature, contexts);
    endMatch.Add(AchievedItemFeature, contexts);
    endMatch.Add(CompletedQuestsFeature, contexts);
    // Nobody is left at a table where nothing happens any more: without a popup that leads on, the player goes home.
    AfterPopups(
        endMatch, "LeaveEmptyTableSystem", contexts, [&] { return IsTableEmpty(contexts); },
        [&] { ReturnToLobby(gameFlow); });
}

}  // namespace game
