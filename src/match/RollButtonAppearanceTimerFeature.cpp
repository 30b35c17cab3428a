/*
 * Watches for a roll button that should show in the player's turn but stays away. A turn start
 * starts a ten second timer if IsRollButtonDue holds; the button, a dice roll or dropped dice
 * cancel it. If it completes, Report sends an event that describes the board and the match. A
 * match result that the player has lost by time completes a running timer early, so that this case
 * is reported as well.
 */
#include "app/Features.h"
#include "app/Timers.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "ftue/FtueItems.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"

namespace game {

static bool IsAutoRollOn(GameplayContext& gameplay) {
    return gameplay.hasAutoRollSettings() && gameplay.autoRollSettings().Status == AutoRollStatus::On;
}

// Without auto roll settings or double info this is false and no timer starts. At the start value
// of the move order the button is due even if CanDouble says no. Auto roll that is On rules the
// button out here whatever its Count is, while IsAutoRolling in RollButtonFeature also wants a
// Count above 0.
static bool IsRollButtonDue(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Player) && gameplay.hasAutoRollSettings() &&
           !IsAutoRollOn(gameplay) && gameplay.hasDoubleInfo() &&
           gameplay.doubleInfo().Status == DoubleStatus::Successful &&
           (gameplay.moveOrder().Number == MoveOrderComponent::StartValue || CanDouble(gameplay));
}

// Reads matchResult directly, so a result has to exist before the call. Without a player entity
// the answer is false.
static bool HasLostByTime(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    return player && player->playerInfo().Id != gameplay.matchResult().WinnerId &&
           (MatchIs(gameplay, MatchStatus::TimeOut) || MatchIs(gameplay, MatchStatus::Disconnect));
}

static void Report(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    // The reason follows from the state at this moment: a timer completed by the match result
    // finds that result in place and reports "Match Ended", one that runs out in a match without a
    // result reports "Time Out".
    ReportEvent(contexts.bI(), "Roll button didn't appear", gameplay.hasMatchResult() ? "Match Ended" : "Time Out", "",
                {{"canDouble", CanDouble(gameplay)},
                 {"isDiceDropped", gameplay.isDiceDropped()},
                 {"isBreakTheBoard", IsBreakTheBoardLocation(contexts)},
                 {"isAchievementBoard", board && board->IsAchievements},
                 {"isAgainstTheClock", board && board->AgainstTheClock},
                 {"isChallenge", board && board->IsChallenge},
                 {"isFTUEOn", IsGameplayFtueRunning(contexts.ftue())},
                 {"isAutorollOn", IsAutoRollOn(gameplay)}});
}

/// Reports a roll button that was due and didn't appear.
void RollButtonAppearanceTimerFeature(ecs::Feature& appearance, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    TimersContext& timers = contexts.timers();
    constexpr TimerName report = TimerName::RollButtonAppearanceReport;

    appearance.On("StartRollButtonAppearanceTimerSystem", gameplay, {GameplayMatcher::TurnStart()}, [&] {
        if (IsRollButtonDue(gameplay)) StartTimer(timers, report, TimeSpan::FromSeconds(10));
    });
    // The wish to roll has been granted by now.
    appearance.On("StopRollButtonAppearanceTimerSystem", gameplay,
                  {GameplayMatcher::ShowRollButton(), AddedOrRemoved(GameplayMatcher::MakeDiceRoll()),
                   GameplayMatcher::DiceDropped()},
                  [&] { CancelTimer(timers, report); });
    appearance.On("ForceCompeteRollButtonAppearanceTimerOnMatchResultSystem", gameplay,
                  {GameplayMatcher::MatchResult()}, [&] {
                      // A timer that was cancelled or never started must not be completed here, or
                      // a button that did appear would be reported.
                      if (HasLostByTime(contexts) && IsTimerRunning(timers, report)) CompleteTimer(timers, report);
                  });
    OnTimer(appearance, "SendEventOnRollButtonAppearanceTimerCompletedSystem", contexts, report,
            [&] { Report(contexts); });
}

}  // namespace game
