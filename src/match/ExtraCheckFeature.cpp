/*
 * Watches a match for silences and losses that look wrong and writes them to the log. A roll
 * request starts a timer component, dropped dice mark it as received and shown dice remove it,
 * while each update of the game time checks its age. When the match result is ready, CheckEnd
 * judges what is left of these marks together with the opponent's clock.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

static constexpr char NoDice[] = "Dice were not been thrown after Roll button pressed.";

static bool AreDiceMissing(GameplayContext& gameplay) {
    return gameplay.hasDiceRollCommandTimer() && !gameplay.diceRollCommandTimer().IsDiceReceived;
}

/// The player learns of a lost connection anyway.
static void ReportMissingDice(Contexts& contexts) {
    // Removed before anything is logged, so that the next update of the game time doesn't report
    // the same silence again. It goes even when the connection is absent and nothing is logged.
    contexts.gameplay().RemoveDiceRollCommandTimer();
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (gameFlow.hasConnectionSpeed() && gameFlow.connectionSpeed().Value != ConnectionSpeedEnum::Absent)
        Log().Error(NoDice);
}

static bool HasLost(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    // Without a player entity or a match result this is no loss, and CheckEnd then logs nothing.
    return player && gameplay.hasMatchResult() && gameplay.matchResult().WinnerId != player->playerInfo().Id;
}

static bool IsOpponentOutOfTime(GameplayContext& gameplay) {
    if (!IsMoveBy(gameplay, GameplayPlayerType::Opponent)) return false;
    // The opponent's first timer decides. If there is none, the opponent doesn't count as out of
    // time.
    for (const GameplayEntity& timer : gameplay.GetGroup(GameplayMatcher::GameTimer()).entities())
        if (timer.gameTimer().PlayerType == GameplayPlayerType::Opponent) return timer.gameTimer().TimeLeft <= 0;
    return false;
}

static void CheckEnd(GameplayContext& gameplay, bool hasLost) {
    if (gameplay.isAskDoubleCommand() && hasLost) Log().Error("Lost the game after Asking Double");
    // Cleared whether or not the loss was logged, so that the mark doesn't carry over to the next
    // match.
    gameplay.isAskDoubleCommand(false);
    if (AreDiceMissing(gameplay)) {
        gameplay.RemoveDiceRollCommandTimer();
        // Missing dice are logged only for a loss that ended in Disconnect or TimeOut; other
        // endings just drop the timer.
        if (hasLost && (MatchIs(gameplay, MatchStatus::Disconnect) || MatchIs(gameplay, MatchStatus::TimeOut)))
            Log().Error(NoDice);
    }
    if (hasLost && IsOpponentOutOfTime(gameplay) && !MatchIs(gameplay, MatchStatus::Resign))
        Log().Error("Lost the game on Opponent's move (0 seconds)");
}

/// Tells the log when dice never came, and when the player lost in a way that looks wrong.
void ExtraCheckFeature(ecs::Feature& extraCheck, Contexts& contexts) {
    // The comparison is strict: a roll asked for at 100 is reported by the first update later than
    // 114.
    static constexpr int SecondsToRoll = 14;
    GameplayContext& gameplay = contexts.gameplay();
    GameFlowContext& gameFlow = contexts.gameFlow();

    // The command is gone as soon as the dice are asked for.
    extraCheck.On("AddTimerOnMakeDiceRollSystem", gameplay, {Removed(GameplayMatcher::MakeDiceRoll())}, [&] {
        if (!gameFlow.hasGameTime()) return Log().Error("GameTime doesn't exist!");
        // This is the moment of the request. It is kept when the dice arrive and only the flag
        // changes.
        gameplay.ReplaceDiceRollCommandTimer(gameFlow.gameTime().Time, false);
    });
    extraCheck.On(
        "ReceiveRollFromServerEventSystem", gameplay, {GameplayMatcher::DiceDrop()}, [&](const GameplayEntity& dice) {
            if (dice.diceDrop().State == DiceDropState::Dropped && gameplay.hasDiceRollCommandTimer())
                gameplay.ReplaceDiceRollCommandTimer(gameplay.diceRollCommandTimer().GameTimeOnThatMoment, true);
        });
    extraCheck.On("SuccessRollDiceEventSystem", gameplay, {GameplayMatcher::ShowDiceDrop()}, [&] {
        gameplay.isAskDoubleCommand(false);
        if (gameplay.hasDiceRollCommandTimer()) gameplay.RemoveDiceRollCommandTimer();
    });
    extraCheck.On("SendEventSystem", gameFlow, {GameFlowMatcher::GameTime()}, [&] {
        if (AreDiceMissing(gameplay) && MatchIs(gameplay, MatchStatus::Started) &&
            gameFlow.gameTime().Time - gameplay.diceRollCommandTimer().GameTimeOnThatMoment > SecondsToRoll)
            ReportMissingDice(contexts);
    });
    extraCheck.On("EndGameEventSystem", gameplay, {GameplayMatcher::ReadyToShowMatchResult()},
                  [&] { CheckEnd(gameplay, HasLost(contexts)); });
}

}  // namespace game
