#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchTimes.h"
#include "match/PassFinder.h"
#include "match/Turns.h"

namespace game {

static bool IsPlayersMove(GameplayContext& gameplay) { return IsMoveBy(gameplay, GameplayPlayerType::Player); }

/// None when time is short.
static void StartDelay(Contexts& contexts, TimerName timer, TimeSpan delay) {
    StartTimer(contexts.timers(), timer, IsEmergencyTimerNow(contexts) ? TimeSpan() : delay);
}

static void Attempt(GameplayContext& gameplay, const Pass& pass) {
    gameplay.CreateEntity().AddAutoPassAttempt(pass.From, pass.To);
}

/// Begins when every way to play the roll ends on the same board.
static void PlayOnlyWay(GameplayContext& gameplay) {
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!step || step->action().TurnOrder > 0 || step->action().AvailablePasses.empty()) return;
    const auto plays = GetPlays(GetBoard(gameplay), step->action().AvailableValues, GameplayPlayerType::Player);
    if (plays.size() == 1) Attempt(gameplay, step->action().AvailablePasses[0]);
}

/// The attempt is made like one by the player.
static void MakePassAttempt(GameplayContext& gameplay) {
    const auto attempts = gameplay.GetGroup(GameplayMatcher::AutoPassAttempt()).entities();
    if (attempts.size() == 0) return;
    const auto [from, to] = attempts[0].autoPassAttempt();
    attempts[0].Destroy();
    gameplay.ReplacePassAttempt(from, to);
}

static void StopAutoPlay(GameplayContext& gameplay) {
    for (GameplayEntity& attempt : gameplay.GetGroup(GameplayMatcher::AutoPassAttempt()).entities()) attempt.Destroy();
    gameplay.isAutoPlaying(false);
}

/// Plays a move for the player when there is nothing to choose, unless the player takes a checker first.
void AutoPassCheckersFeature(ecs::Feature& autoPass, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    TimersContext& timers = contexts.timers();

    autoPass.On("AutomoveCheckersDelaySystem", gameplay, {GameplayMatcher::DiceDropped()}, [&] {
        if (IsPlayersMove(gameplay))
            StartDelay(contexts, TimerName::AutoPassStartDelay, MatchTimes::AutoPassStartDelay);
    });
    autoPass.On("AutomoveCancelSystem", gameplay,
                {GameplayMatcher::AttemptToShowPopupDiceSelect(), GameplayMatcher::PointDrag(),
                 GameplayMatcher::PointDragInProgress()},
                [&] {
                    if (IsTimerRunning(timers, TimerName::AutoPassStartDelay))
                        CancelTimer(timers, TimerName::AutoPassStartDelay);
                });
    OnTimer(autoPass, "AutoMoveCheckersIdentitySystem", contexts, TimerName::AutoPassStartDelay, [&] {
        if (FeatureSwitch(&Ftrs::CheckerAutomove)(contexts.gameInfo()) && IsPlayersMove(gameplay))
            PlayOnlyWay(gameplay);
    });
    autoPass.On("AutoMoveCheckersSystem", gameplay, {GameplayMatcher::PassOption()}, [&](const GameplayEntity& step) {
        if (gameplay.isAutoPlaying() && IsPlayersMove(gameplay) && &step == GetLastActionEntity(gameplay) &&
            step.action().TurnOrder > 0 && !step.action().AvailablePasses.empty())
            Attempt(gameplay, step.action().AvailablePasses[0]);
    });
    autoPass.On("MarkGameplayAsAutoPlayable", gameplay, {GameplayMatcher::AutoPassAttempt()},
                [&] { gameplay.isAutoPlaying(true); });
    autoPass.On("StartAutoPassTimerSystem", gameplay, {GameplayMatcher::AutoPassAttempt()}, [&] {
        if (!IsPlayersMove(gameplay)) return;
        if (IsEmergencyTimerNow(contexts)) return MakePassAttempt(gameplay);
        StartTimer(timers, TimerName::AutoPassStep, MatchTimes::AutoPassMoveDelay);
    });
    OnTimer(autoPass, "MakePassAttemptSystem", contexts, TimerName::AutoPassStep, [&] {
        if (IsPlayersMove(gameplay)) MakePassAttempt(gameplay);
    });
    autoPass.On("EndTurnWhenAllAutoPassAttemptsCompletedSystem", gameplay, {GameplayMatcher::MoveComplete()},
                [&](GameplayEntity& step) {
                    if (!IsPlayersMove(gameplay) || !gameplay.isAutoPlaying()) return;
                    step.isWaitForStepAccepted(true);
                    StartDelay(contexts, TimerName::TurnAutoComplete, MatchTimes::AutoPassAutoCompleteDelay);
                });
    autoPass.On("UnMarkGameplayAsAutoPlayable", gameplay, {GameplayMatcher::MoveOrder()}, [&] {
        if (!IsPlayersMove(gameplay)) StopAutoPlay(gameplay);
    });
    autoPass.On("TurnOffHighlihtsWhenAutoPlay", gameplay, {GameplayMatcher::AutoPlaying()}, [&] {
        for (GameplayEntity& point : gameplay.GetGroup(GameplayMatcher::PointHighlighted()).entities())
            point.isPointHighlighted(false);
    });
}

}  // namespace game
