/*
 * Adds the state of the match to an exception line logged during play: the board, the dice, the
 * doubling and the moves so far. Filter picks the lines, and Execute gathers the state and
 * attaches it to the first of them, where LogInputHandleSystem finds it when it writes the line.
 * The history is JSON built from the inside out, from passes to moves to the whole list.
 */
#include "diagnostics/ProcessLogDuringGameplay.h"

#include "backend/records/Json.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "ecs/Json.h"
#include "engine/scene/Stage.h"
#include "match/GameplayUtils.h"

namespace game {

using ecs::JsonObject;
using ecs::ToJson;

ProcessLogDuringGameplay::ProcessLogDuringGameplay(Contexts& contexts)
    : ReactiveSystem(contexts.logs(), {LogsMatcher::LogInput()}), _contexts(contexts) {}

bool ProcessLogDuringGameplay::Filter(LogsEntity& entity) {
    GameFlowContext& gameFlow = _contexts.gameFlow();
    // The state is read only after the check that there is one. A line with IsReadyToDestroy has
    // been written already, so adding to it would come too late.
    return gameFlow.hasGameState() && gameFlow.gameState().State == GameState::Gameplay && entity.hasLogInput() &&
           entity.logInput().Type == engine::LogType::Exception && !entity.logInput().IsReadyToDestroy;
}

static std::string DescribePass(const PassComponent& pass) {
    return JsonObject({{"From", ToJson(pass.From)},
                       {"To", ToJson(pass.To)},
                       {"UsedValues", ToJson(pass.UsedValues)},
                       {"BlotIndexes", ToJson(pass.BlotIndexes)},
                       {"IsBlot", ToJson(pass.IsBlot)}});
}

/// The actions of one move: its dice are those of the first.
static std::string DescribeMove(std::span<const GameplayEntity* const> actions) {
    // Needs at least one action, as front() of an empty span is undefined. DescribeHistory keeps
    // to this, since its groups start with an existing action.
    const GameplayEntity& first = *actions.front();
    // Keeps its default values if the first action has no dropped dice.
    DiceDropComponent dice;
    if (first.hasDiceDrop() && first.diceDrop().State == DiceDropState::Dropped) dice = first.diceDrop();
    std::string passes;
    for (const GameplayEntity* action : actions)
        if (action->hasPass()) passes += (passes.empty() ? "" : ",") + DescribePass(action->pass());
    return JsonObject({{"Number", ToJson(first.action().MoveOrder)},
                       {"Dice1Num", ToJson(dice.Dice1Num)},
                       {"Dice2Num", ToJson(dice.Dice2Num)},
                       {"Passes", "[" + passes + "]"}});
}

/// Empty if nothing has been played.
static std::string DescribeHistory(GameplayContext& gameplay) {
    std::vector<const GameplayEntity*> actions;
    for (const GameplayEntity& entity : gameplay.GetGroup(GameplayMatcher::Action()).entities())
        actions.push_back(&entity);
    const auto move = [](const GameplayEntity* entity) { return entity->action().MoveOrder; };
    // The loop below needs the actions of a move side by side. Move and turn orders (2,0), (1,1),
    // (1,0) become (1,0), (1,1), (2,0): move 1 with two actions, then move 2 with one.
    std::ranges::stable_sort(
        actions, {}, [&](const GameplayEntity* entity) { return std::pair(move(entity), entity->action().TurnOrder); });
    std::string moves;
    for (auto first = actions.begin(); first != actions.end();) {
        // The first action always matches itself, so each group has at least one and the loop
        // moves on.
        const auto end =
            std::find_if(first, actions.end(), [&](const auto* other) { return move(other) != move(*first); });
        moves += (moves.empty() ? "" : ",") + DescribeMove({first, end});
        first = end;
    }
    return moves.empty() ? "" : JsonObject({{"Actions", "[" + moves + "]"}});
}

void ProcessLogDuringGameplay::Execute(const Entities& entities) {
    if (_isCoolingDown) return;
    // The pause starts even if the match turns out to be incomplete below. Exceptions within the
    // next five seconds are written without a state.
    _isCoolingDown = true;
    _jobCoolDown = engine::Stage::current().After(5, [this] { _isCoolingDown = false; });

    GameplayContext& gameplay = _contexts.gameplay();
    const std::string history = DescribeHistory(gameplay);
    // The parts read below must all be there, or nothing is added.
    if (history.empty() || !gameplay.hasMatch() || !gameplay.hasCanDouble() || !gameplay.hasDoubleInfo()) return;
    // With several dice entities the last one in the group counts.
    DiceDropState dice{};
    for (const GameplayEntity& entity : gameplay.GetGroup(GameplayMatcher::DiceDrop()).entities())
        dice = entity.diceDrop().State;
    const MatchComponent& match = gameplay.match();
    // Only the first exception of the batch gets the state.
    entities[0].AddLogGameplayState(WriteJson(GetBoardState(gameplay)), std::to_string(match.Id), match.Status,
                                    match.PlayerColor, dice, gameplay.canDouble().IsAllow, gameplay.doubleInfo().Step,
                                    history);
}

}  // namespace game
