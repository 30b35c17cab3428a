/*
 * Reacts to changes in the match around the moving of checkers: it finds the legal passes of a
 * step, lights up the points they concern, plays what the player tries and updates the board.
 * ActionHandleSystem fills AvailablePasses in the step's action, and the attempt and highlight
 * systems read their choices from there instead of working out the rules again. PassHandleSystem
 * writes a played pass to the board, from which the next search starts. The features at the end
 * only put the systems together.
 */
#include "match/PassFeatures.h"

#include <algorithm>
#include <ranges>

#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchSystem.h"
#include "match/PassFinder.h"
#include "match/Turns.h"

namespace game {
namespace {

constexpr int NoPoint = PointComponent::DefaultValue;

// The view is lazy and refers to the vector it is given, so pointers to its elements stay good
// only as long as that vector does. The index is copied, since the view outlives this call.
auto PassesFrom(const std::vector<Pass>& passes, int index) {
    return passes | std::views::filter([index](const Pass& pass) { return pass.From == index; });
}

/// An attempt with the checker to move, and perhaps where to.
class PassAttemptSourceSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit PassAttemptSourceSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::PassAttempt()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        // An attempt without From belongs to PassAttemptTargetSystem, so one attempt is not
        // answered twice.
        return entity.hasPassAttempt() && entity.passAttempt().From != NoPoint &&
               IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void Execute(const Entities&) override {
        const auto [from, to] = _gameplay.passAttempt();
        GameplayEntity* step = GetLastActionEntity(_gameplay);
        // The last step may already have its turn complete, and then it takes no more passes.
        if (!step || step->hasTurnComplete()) return;
        // PlayPass is handed the step itself as well, and the found pass lies inside it, hence the
        // copy.
        if (const Pass* pass = to == NoPoint ? ChoosePass(step->action(), from) : FindPass(step->action(), from, to))
            PlayPass(_gameplay, *step, Pass(*pass));
        else
            Log().Debug("No available passes");
    }

    // Two orders of the dice can lead to the same point: from 1 with 3 and 5, both end on 9. The
    // first in the list is taken.
    static const Pass* FindPass(const ActionComponent& action, int from, int to) {
        for (const Pass& pass : PassesFrom(action.AvailablePasses, from))
            if (pass.To == to) return &pass;
        return nullptr;
    }

    /// With the higher die if it will do, else with the lower, else with both.
    static const Pass* ChoosePass(const ActionComponent& action, int from) {
        const Pass* best = nullptr;
        // With 6 and 2 the single passes rank 6 and 2 and the combined one 0, so that one is
        // chosen only where no single die will do. A tie keeps the earlier pass.
        const auto rank = [](const Pass& pass) { return pass.UsedValues.size() == 1 ? pass.UsedValues[0] : 0; };
        for (const Pass& pass : PassesFrom(action.AvailablePasses, from))
            if (!best || rank(pass) > rank(*best)) best = &pass;
        return best;
    }
};

/// An attempt with nothing but the point to go to brings in a checker from the bar.
class PassAttemptTargetSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit PassAttemptTargetSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::PassAttempt()}) {}

private:
    bool Filter(GameplayEntity& entity) override {
        return entity.hasPassAttempt() && entity.passAttempt().From == NoPoint && entity.passAttempt().To != NoPoint &&
               IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void Execute(const Entities&) override {
        GameplayEntity* step = GetLastActionEntity(_gameplay);
        if (!step || step->hasTurnComplete()) return;
        // A checker on the bar may also have a combined way, entering with 3 and going on with 5,
        // but here only points reached with one die count.
        for (const Pass& pass : PassesFrom(step->action().AvailablePasses, Board::AllyBarIndex))
            if (pass.To == _gameplay.passAttempt().To && pass.UsedValues.size() == 1)
                return PlayPass(_gameplay, *step, Pass(pass));
    }
};

class PassHandleSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit PassHandleSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Pass()}) {}

private:
    bool Filter(GameplayEntity& step) override { return step.hasPass(); }

    void Execute(const Entities& steps) override {
        // All steps of the batch work on one copy in turn, so a later pass sees the earlier ones,
        // and the board is written once.
        Board board = GetBoard(_gameplay);
        for (const GameplayEntity& step : steps) Apply(ToRecord(step.pass()), board);
        SetBoard(_gameplay, board);
    }
};

class ActionHandleSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ActionHandleSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Action()}) {}

private:
    bool Filter(GameplayEntity& step) override {
        // A step that carries dice has to wait until they have dropped. One without dice is
        // searched at once.
        return step.hasAction() && !step.isMoveComplete() && !step.hasTurnComplete() &&
               (!step.hasDiceDrop() || step.diceDrop().State == DiceDropState::Dropped);
    }

    void Execute(const Entities& steps) override {
        const Board board = GetBoard(_gameplay);
        for (GameplayEntity& step : steps) {
            ActionComponent action = step.action();
            action.AvailablePasses = GetAvailablePasses(board, action.AvailableValues, action.ActionOwner);
            step.ReplacePassOption(action.AvailablePasses);
            step.Put(action);
        }
        // What it has added itself is no news.
        Clear();
    }
};

class HighlightPointsSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit HighlightPointsSystem(Contexts& contexts)
        : MatchSystem(contexts,
                      {AddedOrRemoved(GameplayMatcher::PointHover()), AddedOrRemoved(GameplayMatcher::DiceDropped()),
                       AddedOrRemoved(GameplayMatcher::PointDrag()), AddedOrRemoved(GameplayMatcher::Point())}) {}

private:
    bool Filter(GameplayEntity&) override {
        return _gameplay.isDiceDropped() && IsMoveBy(_gameplay, GameplayPlayerType::Player) &&
               !_gameplay.isAutoPlaying();
    }

    void Execute(const Entities&) override {
        if (_gameplay.hasPointDrag()) {
            // During a drag only the dragged point loses its light. The others keep what they had
            // when it began.
            if (GameplayEntity* dragged = FindPoint(_gameplay, _gameplay.pointDrag().PointId))
                dragged->isPointHighlighted(false);
            return;
        }
        const GameplayEntity* step = GetLastActionEntity(_gameplay);
        if (!step) return;
        const std::vector<Pass>& passes = step->action().AvailablePasses;
        const auto [hovered, isHover] = _gameplay.pointHover();
        // With passes 1 to 4, 1 to 6 and 12 to 15, hovering over 1 lights 1, 4 and 6. Hovering
        // over a point without passes, or over none, lights the starting points 1 and 12.
        const bool showsTargets = isHover && !PassesFrom(passes, hovered).empty();
        for (GameplayEntity& point : _gameplay.GetGroup(GameplayMatcher::Point()).entities()) {
            const int index = point.index().Value;
            point.isPointHighlighted(std::ranges::any_of(passes, [&](const Pass& pass) {
                return showsTargets ? pass.From == hovered && (pass.To == index || hovered == index)
                                    : pass.From == index;
            }));
        }
    }
};

// Runs at both ends of a drag: the start lights the highlighted points except the one being
// dragged, the end clears the glow from all.
class GlowPointsSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit GlowPointsSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::PointDragInProgress())}) {}

private:
    void Execute(const Entities&) override {
        const bool isDragging = _gameplay.isPointDragInProgress();
        for (GameplayEntity& point : _gameplay.GetGroup(GameplayMatcher::Point()).entities())
            point.isPointGlowed(isDragging && point.isPointHighlighted() && !point.isPointActiveDrag());
    }
};

class NoAvailableMovesPopupSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit NoAvailableMovesPopupSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::NoAvailableMoves()}) {}

private:
    // One popup per run, however many entities brought it about.
    void Execute(const Entities&) override {
        PopupEntity& popup = _contexts.popup().CreateEntity();
        popup.AddGenericPopup(nullptr, "NO AVAILABLE MOVES");
        popup.AddPopupRequest(PopupAlias::Generic, true);
    }
};

class HandlePointSizeUpdateSystem final : public MatchSystem<InputEntity> {
public:
    explicit HandlePointSizeUpdateSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.input(), {InputMatcher::PointRectUpdated()}) {}

private:
    bool Filter(InputEntity& update) override { return update.hasPointRectUpdated(); }

    void Execute(const Entities& updates) override {
        // An update for a point that isn't found is passed over. If a point occurs twice, the
        // later rectangle stays.
        for (const InputEntity& update : updates)
            if (GameplayEntity* point = FindPoint(_gameplay, update.pointRectUpdated().PointId))
                point->ReplacePointRect(update.pointRectUpdated().Rect);
    }
};

}  // namespace

PassAttemptFeature::PassAttemptFeature(Contexts& contexts) {
    Add<PassAttemptSourceSystem>(contexts);
    Add<PassAttemptTargetSystem>(contexts);
    Add<PassHandleSystem>(contexts);
}

ActionHandleFeature::ActionHandleFeature(Contexts& contexts) { Add<ActionHandleSystem>(contexts); }

HighlightPointsFeature::HighlightPointsFeature(Contexts& contexts) {
    Add<HighlightPointsSystem>(contexts);
    // Reads the highlights that the system above sets.
    Add<GlowPointsSystem>(contexts);
}

NoAvailableMovesPopupFeature::NoAvailableMovesPopupFeature(Contexts& contexts) {
    Add<NoAvailableMovesPopupSystem>(contexts);
}

PointsMovementFeature::PointsMovementFeature(Contexts& contexts) { Add<HandlePointSizeUpdateSystem>(contexts); }

}  // namespace game
