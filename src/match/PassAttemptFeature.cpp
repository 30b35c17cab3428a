#include <algorithm>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/PassFinder.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

static constexpr int NoPoint = PointComponent::DefaultValue;

/// The step that the player may choose a pass for, or null.
static GameplayEntity* FindOpenStep(GameplayContext& gameplay) {
    GameplayEntity* step = IsMoveBy(gameplay, GameplayPlayerType::Player) ? GetLastActionEntity(gameplay) : nullptr;
    return step && !step->hasTurnComplete() ? step : nullptr;
}

static const Pass* FindPass(const std::vector<Pass>& passes, int from, int to) {
    for (const Pass& pass : passes)
        if (pass.From == from && pass.To == to) return &pass;
    return nullptr;
}

/// With the higher die if it will do, else with the lower, else with both.
static const Pass* ChoosePass(const std::vector<Pass>& passes, int from) {
    const Pass* best = nullptr;
    const auto rank = [](const Pass& pass) { return pass.UsedValues.size() == 1 ? pass.UsedValues[0] : 0; };
    for (const Pass& pass : passes)
        if (pass.From == from && (!best || rank(pass) > rank(*best))) best = &pass;
    return best;
}

static void PlayFrom(GameplayContext& gameplay, int from, int to) {
    GameplayEntity* step = FindOpenStep(gameplay);
    if (!step) return;
    const std::vector<Pass>& passes = step->action().AvailablePasses;
    if (const Pass* pass = to == NoPoint ? ChoosePass(passes, from) : FindPass(passes, from, to))
        PlayPass(gameplay, *step, Pass(*pass));
    else
        Log().Debug("No available passes");
}

static void EnterAt(GameplayContext& gameplay, int to) {
    GameplayEntity* step = FindOpenStep(gameplay);
    if (!step) return;
    const Pass* pass = FindPass(step->action().AvailablePasses, Board::AllyBarIndex, to);
    if (pass && pass->UsedValues.size() == 1) PlayPass(gameplay, *step, Pass(*pass));
}

/// Turns what the player tries (PassAttempt) into passes, and moves the checkers for both sides.
void PassAttemptFeature(ecs::Feature& passes, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    // With the checker to move, and perhaps where to.
    passes.On("PassAttemptSourceSystem", gameplay, {GameplayMatcher::PassAttempt()}, [&] {
        const auto [from, to] = gameplay.passAttempt();
        if (from != NoPoint) PlayFrom(gameplay, from, to);
    });
    // With nothing but the point to go to: brings in a checker from the bar.
    passes.On("PassAttemptTargetSystem", gameplay, {GameplayMatcher::PassAttempt()}, [&] {
        const auto [from, to] = gameplay.passAttempt();
        if (from == NoPoint && to != NoPoint) EnterAt(gameplay, to);
    });
    passes.On("PassHandleSystem", gameplay, {GameplayMatcher::Pass()}, [&](const GameplayEntity& step) {
        Board board = GetBoard(gameplay);
        Apply(ToRecord(step.pass()), board);
        SetBoard(gameplay, board);
    });
}

}  // namespace game
