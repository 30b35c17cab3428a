/*
 * Answers, from the gameplay entities, whose turn it is, what has been rolled and played in it and
 * how long it still has, and makes the changes that carry a turn from step to step. The queries
 * keep no state of their own: they compare entities with the current MoveOrder number, so steps of
 * another turn drop out as soon as that number changes. SetRoll, PlayPass and TurnComplete write
 * to the step entities that the queries read. A roll has to be set before a pass is played,
 * because PlayPass takes the dice from the step's AvailableValues.
 */
#include "match/Turns.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>
#include <boost/range/adaptor/transformed.hpp>

#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/EmptyObject.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "ecs/Systems.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/MatchTimes.h"
#include "match/PassFinder.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(GameplayContext));

/// In the order they were played.
static std::vector<GameplayEntity*> StepsOfTurn(GameplayContext& gameplay) {
    std::vector<GameplayEntity*> steps;
    if (!gameplay.hasMoveOrder()) return steps;
    for (GameplayEntity& step : gameplay.GetGroup(GameplayMatcher::Action()).entities())
        if (step.action().MoveOrder == gameplay.moveOrder().Number) steps.push_back(&step);
    // AddStep may have been called in another order than the group lists its entities, so
    // TurnOrder decides. GetCurrentDice relies on this to find the earliest roll, and
    // GetLastActionEntity to find the step that is still open.
    std::ranges::stable_sort(steps, {}, [](const GameplayEntity* step) { return step->action().TurnOrder; });
    return steps;
}

bool MatchIs(GameplayContext& gameplay, MatchStatus status) {
    return gameplay.hasMatch() && gameplay.match().Status == status;
}

GameplayPlayerType GetMoveOrderPlayerType(GameplayContext& gameplay) {
    return gameplay.hasMoveOrder() ? gameplay.moveOrder().Player : GameplayPlayerType::None;
}

// Without a MoveOrder this is false even for None, although GetMoveOrderPlayerType gives None
// then.
bool IsMoveBy(GameplayContext& gameplay, GameplayPlayerType player) {
    return gameplay.hasMoveOrder() && gameplay.moveOrder().Player == player;
}

GameplayEntity* FindTurnStart(GameplayContext& gameplay) {
    if (!gameplay.hasMoveOrder()) return nullptr;
    // A TurnStart with another number belongs to another turn and is passed over, so it can't
    // start the clock for this one.
    for (GameplayEntity& turn : gameplay.GetGroup(GameplayMatcher::TurnStart()).entities())
        if (turn.turnStart().MoveOrder == gameplay.moveOrder().Number) return &turn;
    return nullptr;
}

bool HasTurnStart(GameplayContext& gameplay) { return FindTurnStart(gameplay); }

// MoveOrder alone isn't enough: until a TurnStart with the same number is there, the opponent's
// turn doesn't count as begun.
bool IsOpponentsTurn(GameplayContext& gameplay) {
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && HasTurnStart(gameplay);
}

GameplayEntity* GetLastActionEntity(GameplayContext& gameplay) {
    const auto steps = StepsOfTurn(gameplay);
    return steps.empty() ? nullptr : steps.back();
}

GameplayEntity* GetCurrentDice(GameplayContext& gameplay) {
    const auto steps = StepsOfTurn(gameplay);
    const auto dice = std::ranges::find_if(steps, [](const GameplayEntity* step) { return step->hasDiceDrop(); });
    return dice == steps.end() ? nullptr : *dice;
}

bool IsRoll(const std::vector<int>& dice) {
    constexpr int faces = 6;
    const auto isFace = [](int die) { return die >= 1 && die <= faces; };
    // Two dice are the least, and more are allowed: {3, 5} and {3, 3, 3, 3} pass, while {3, 0} and
    // {5} are logged and refused.
    if (dice.size() >= 2 && std::ranges::all_of(dice, isFace)) return true;
    const auto values = dice | boost::adaptors::transformed([](int die) { return std::to_string(die); });
    logger.Error(
        "At least one of the dice indexes out of the array`s range [{0}]. \n Dice throw animation cancelled. \n  "
        "Dice values: [ {1} ]",
        faces, boost::algorithm::join(values, " , "));
    return false;
}

void SetRoll(GameplayEntity& dice, int first, int second) {
    dice.ReplaceDiceDrop(DiceDropState::Dropped, first, second);
    // Only AvailableValues changes; the side, TurnOrder and MoveOrder of the step are carried over
    // by the copy. The step must have an Action already.
    ActionComponent action = dice.action();
    action.AvailableValues = ValuesOfRoll(first, second);
    dice.Put(action);
}

GameplayEntity& AddStep(GameplayContext& gameplay, std::vector<int> availableValues, int turnOrder) {
    // MoveOrder must exist here, as it isn't checked. Its number goes into the step, and that is
    // how StepsOfTurn finds it again.
    const auto [player, number] = gameplay.moveOrder();
    GameplayEntity& step = gameplay.CreateEntity();
    step.AddAction(player, std::move(availableValues), {}, turnOrder, number);
    return step;
}

void PlayPass(GameplayContext& gameplay, GameplayEntity& step, const Pass& pass) {
    // Works on a copy, so the closed step keeps the dice it had before its pass.
    std::vector<int> left = step.action().AvailableValues;
    // Takes out one die for each used value, not all that are equal: {3, 3, 3, 3} less {3, 3}
    // leaves {3, 3}. A value that isn't there is passed over.
    for (const int value : pass.UsedValues)
        if (const auto used = std::ranges::find(left, value); used != left.end()) left.erase(used);
    step.AddPass(pass.From, pass.To, pass.UsedValues, pass.BlotIndexes, pass.Blot);
    AddStep(gameplay, std::move(left), step.action().TurnOrder + 1);
}

void TurnComplete(GameplayContext& gameplay) {
    const std::string name = "game::" + ecs::RunningSystem();
    if (!gameplay.hasMoveOrder()) return logger.Warning("System: {0}, TurnComplete invoked but no MoveOrder", name);
    const int number = gameplay.moveOrder().Number;
    GameplayEntity* last = GetLastActionEntity(gameplay);
    logger.Debug("System: {0}, TurnComplete invoked. MoveOrder number: {1}. Create new entity: {2}", name, number,
                 !last);
    // A turn may end without a single step; an entity is made then, just to carry TurnComplete.
    GameplayEntity& step = last ? *last : gameplay.CreateEntity();
    if (step.hasTurnComplete())
        logger.Warning("System: {0}, TurnComplete already exist with MoveOrder number: {1}", name, number);
    else
        step.AddTurnComplete(number);
    // Both flags go down even when the turn had been completed before.
    gameplay.isShowDiceDrop(false);
    gameplay.isThrowDiceFromCup(false);
}

void AskForMatch(Contexts& contexts) {
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::Start,
                   contexts.dI().signalRManager()->matchingHub.MatchingId());
}

void SendReady(BackendContext& backend) { MakeSimpleCall(backend, gameplayhub::Method::Ready, EmptyObject()); }

bool IsRoundComplete(GameplayContext& gameplay) {
    if (!gameplay.hasMoveOrder()) return false;
    // The tray holds all checkers borne off so far, so its count is compared with the full set. A
    // tray that can't be found counts as not complete.
    const bool isPlayer = gameplay.moveOrder().Player == GameplayPlayerType::Player;
    const GameplayEntity* tray = FindPoint(gameplay, isPlayer ? Board::AllyOutIndex : Board::EnemyOutIndex);
    return tray && tray->point().ChipsCount >= Board::TotalCheckers;
}

Pass ToRecord(const PassComponent& pass) {
    return {pass.From, pass.To, pass.UsedValues, pass.BlotIndexes, pass.IsBlot};
}

// A pass from 4 to 9 with the dice {2, 3} becomes 4 to 6 and 6 to 9. The last part ends at To
// itself and not at a sum, since a checker may be borne off with a larger die than it needs. With
// one die or none the pass stays whole.
std::vector<PassInfo> SplitLongPasses(const std::vector<Pass>& passes) {
    std::vector<PassInfo> split;
    for (const Pass& pass : passes) {
        int from = pass.From;
        // Only the player's passes take several dice.
        for (std::size_t i = 0; i + 1 < pass.UsedValues.size(); ++i) {
            const int next = from + pass.UsedValues[i];
            split.push_back(Serialize(from, next));
            from = next;
        }
        split.push_back(Serialize(from, pass.To));
    }
    return split;
}

std::vector<PassInfo> GetPassesOfCurrentMove(GameplayContext& gameplay) {
    std::vector<Pass> passes;
    for (const GameplayEntity* step : StepsOfTurn(gameplay))
        if (step->hasPass()) passes.push_back(ToRecord(step->pass()));
    return SplitLongPasses(passes);
}

std::int64_t GetTimerTime(GameplayContext& gameplay, std::int64_t serverTime) {
    const GameplayEntity* turn = FindTurnStart(gameplay);
    const LevelInfoComponent* board = LevelInfo(gameplay);
    if (!turn || !board) {
        logger.Warning(turn ? "Turn has been started but level info is missing!" : "Turn didnt start yet!");
        return TurnNotStarted;
    }
    const auto [start, remaining, number] = turn->turnStart();
    // With 30000 ms for the move and a start at 100000, a server time of 112000 leaves 18000, and
    // 135000 gives -5000. At 98000 the sum would be 32000, so min holds it at 30000. Against the
    // clock, the time that came with the TurnStart takes the place of the fixed one.
    const std::int64_t whole = board->AgainstTheClock ? remaining : board->TimeForMove.milliseconds;
    return std::min(whole, whole + start - serverTime);
}

bool IsEmergencyTimerNow(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // With no server time yet, now is 0, and the cap in GetTimerTime then gives the whole time for
    // any start that isn't negative. TurnNotStarted lies below every limit, so a turn that hasn't
    // begun counts as an emergency.
    const std::int64_t now = gameFlow.hasGameServerTime() ? gameFlow.gameServerTime().CurrentTime : 0;
    return GetTimerTime(contexts.gameplay(), now) <= MatchTimes::DoneButtonMinAutoMoveDuration.milliseconds;
}

}  // namespace game
