#include "match_views/AnimatedCheckerView.h"

#include <cmath>

#include "contexts/Cleanup.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Tween.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"
#include "resources/ISoundManager.h"
#include "ui/tween/Tween.h"

namespace game {

using engine::Vector3;

const engine::ComponentClass AnimatedCheckerView::type = engine::Describe<AnimatedCheckerView>(
    "AnimatedCheckerView", {{"checker", &AnimatedCheckerView::_template}}, {}, &ReactiveViewBase::type);

/// Seconds of a flight, by its length in pixels of the board.
static float FlightTime(float way) { return std::min(.42f, .26f + way / BoardGeometry::PointWidth * .012f); }
constexpr float HitTime = .32f, WaveTime = .09f, LiftedScale = 1.12f;

static int BarOf(GameplayPlayerType owner) {
    return owner == GameplayPlayerType::Player ? Board::AllyBarIndex : Board::EnemyBarIndex;
}

static GameplayPlayerType Other(GameplayPlayerType side) {
    return side == GameplayPlayerType::Player ? GameplayPlayerType::Opponent : GameplayPlayerType::Player;
}

void AnimatedCheckerView::ViewEnable() {
    constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
    SubscribeEntityWithComponents(
        GameResourcesMatcher::CheckersResources(),
        [this](GameResourcesEntity& entity) {
            const CheckersResourcesComponent& checkers = entity.checkersResources();
            const bool isPlayer = checkers.GameplayPlayerType == GameplayPlayerType::Player;
            _resources[checkers.GameplayPlayerType] = {
                checkers.CheckerSprite, isPlayer ? checkers.CheckerTopSprite : checkers.CheckerBottomSprite};
            for (Checker& checker : _checkers) checker.body->sprite(SpriteOf(checker));
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Match(),
        [this](GameplayEntity& entity) {
            if (entity.match().Status == MatchStatus::Started && _checkers.empty() && !_isPopulating)
                StartRoutine(InitialPopulation());
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Pass(), [this](GameplayEntity& step) { Play(step.pass()); }, whileEnabled);
    SubscribeEntityWithComponents(
        CleanupMatcher::Pass(), [this](CleanupEntity& undone) { Undo(undone.pass()); }, whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(), [this](GameplayEntity&) { Reconcile(); }, whileEnabled);
    for (const auto& watched :
         {GameplayMatcher::PointHighlighted(), GameplayMatcher::PointHover(), GameplayMatcher::PointPotentialDrag()})
        SubscribeEntitiesWithComponents(
            watched, [this](const auto&) { UpdateRings(); }, whileEnabled);
    SubscribeEntitiesWithComponents(
        GameplayMatcher::PointDrag(), [this](const auto&) { Drag(); }, whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::NoAvailablePassesForPoint(),
        [this](GameplayEntity& entity) {
            Shake(entity.noAvailablePassesForPoint().PointIndex, GameplayPlayerType::Player, false);
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::NoAvailableMoves(),
        [this](GameplayEntity&) {
            const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
            Shake(BarOf(mover), mover, true);
        },
        whileEnabled);
}

void AnimatedCheckerView::ViewDisable() {
    Clear();
    _isPopulating = false;
}

void AnimatedCheckerView::Clear() {
    for (Checker& checker : _checkers)
        if (checker.object) checker.object->Destroy();
    _checkers.clear();
    _stacks.clear();
    _dragged = nullptr;
}

const engine::SpritePtr& AnimatedCheckerView::SpriteOf(const Checker& checker) const {
    static const engine::SpritePtr none;
    const auto pictures = _resources.find(checker.owner);
    if (pictures == _resources.end()) return none;
    return BoardGeometry::IsTray(checker.point) ? pictures->second.side : pictures->second.top;
}

AnimatedCheckerView::Checker& AnimatedCheckerView::Add(GameplayPlayerType owner, int point) {
    engine::SceneObject& object = _template->Copy(&this->object());
    Checker& checker = _checkers.emplace_back(
        Checker{&object, object.Find("Body")->GetComponent<engine::Image>(), object.Find("Ring"), owner, point});
    _stacks[point].push_back(&checker);
    object.SetActive(true);
    Land(checker);
    return checker;
}

Vector3 AnimatedCheckerView::PlaceOf(const Checker& checker) const {
    const Stack& stack = _stacks.at(checker.point);
    const int height = static_cast<int>(std::ranges::find(stack, &checker) - stack.begin());
    const engine::Vector2 place = BoardGeometry::PlaceOf(checker.point, height, static_cast<int>(stack.size()));
    return transform().localToWorld().Point({place.x, place.y, 0});
}

/// A checker shows its side in the tray.
void AnimatedCheckerView::Land(Checker& checker) {
    checker.body->sprite(SpriteOf(checker));
    checker.body->SetNativeSize();
}

engine::Routine AnimatedCheckerView::InitialPopulation() {
    _isPopulating = true;
    co_await engine::Seconds(.4);
    const Board board = GetBoard(C().gameplay());
    for (int height = 0; height < Board::TotalCheckers; ++height) {
        bool isAny = false;
        for (int i = Board::AllyBarIndex; i <= Board::EnemyOutIndex; ++i) {
            if (i == Board::EnemyBarIndex + 1) i = Board::AllyOutIndex;
            if (std::abs(board[i]) <= height) continue;
            isAny = true;
            Checker& checker = Add(board[i] > 0 ? GameplayPlayerType::Player : GameplayPlayerType::Opponent, i);
            checker.object->transform().position(PlaceOf(checker) + Vector3{0, 36, 0});
            Settle(i);
        }
        if (isAny) co_await engine::Seconds(WaveTime);
    }
    _isPopulating = false;
    Reconcile();
}

void AnimatedCheckerView::Reconcile() {
    if (_isPopulating || _checkers.empty()) return;
    const Board board = GetBoard(C().gameplay());
    const auto isRight = [&](int i) {
        const Stack& stack = _stacks[i];
        const auto owner = board[i] > 0 ? GameplayPlayerType::Player : GameplayPlayerType::Opponent;
        return static_cast<int>(stack.size()) == std::abs(board[i]) &&
               std::ranges::all_of(stack, [owner](const Checker* checker) { return checker->owner == owner; });
    };
    std::vector<int> places{Board::AllyOutIndex, Board::EnemyOutIndex};
    for (int i = Board::AllyBarIndex; i <= Board::EnemyBarIndex; ++i) places.push_back(i);
    if (std::ranges::all_of(places, isRight)) return;
    Clear();
    for (const int i : places) {
        for (int count = std::abs(board[i]); count > 0; --count)
            Add(board[i] > 0 ? GameplayPlayerType::Player : GameplayPlayerType::Opponent, i);
        for (Checker* checker : _stacks[i]) checker->object->transform().position(PlaceOf(*checker));
    }
}

AnimatedCheckerView::Checker* AnimatedCheckerView::Take(int point, GameplayPlayerType owner) {
    Stack& stack = _stacks[point];
    const auto found = std::ranges::find(stack.rbegin(), stack.rend(), owner, &Checker::owner);
    if (found == stack.rend()) return nullptr;
    Checker* checker = *found;
    stack.erase(std::next(found).base());
    Settle(point);
    return checker;
}

void AnimatedCheckerView::Fly(Checker& checker, int point, float delay, std::function<void()> landed) {
    checker.point = point;
    _stacks[point].push_back(&checker);
    engine::SceneObject& object = *checker.object;
    object.siblingIndex(this->object().childCount() - 1);
    if (&checker == _dragged) _dragged = nullptr;
    if (!BoardGeometry::IsTray(point)) Land(checker);

    const Vector3 from = object.transform().position(), to = PlaceOf(checker);
    const float time = delay > 0 ? HitTime : FlightTime(std::hypot(to.x - from.x, to.y - from.y));
    const auto start = [this, &object, &checker, to, time, landed] {
        CancelTweens(C().tween(), object);
        Tween(C().tween(), TweenType::MoveChecker)
            .SetInitialValues(object, time)
            .SetMove(to)
            .SetScale({LiftedScale, LiftedScale, 1}, true)
            .SetEasing(TweenEasing::OutCubic)
            .SetOnComplete([this, &checker, landed] {
                Land(checker);
                ReportRectangle(checker.point);
                if (landed) landed();
            });
    };
    engine::CancelTweens(object);
    delay > 0 ? void(engine::StartTween(object, {{delay, {}}}, start)) : start();
}

void AnimatedCheckerView::SendToBar(int point, GameplayPlayerType owner, float delay) {
    Checker* hit = Take(point, owner);
    if (!hit) return;
    Fly(*hit, BarOf(owner), delay,
        [this, owner] { PlaySound(owner == GameplayPlayerType::Player ? "captured_player" : "captured_opponent"); });
}

void AnimatedCheckerView::Play(const PassComponent& pass) {
    if (_isPopulating) return;
    const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
    Checker* checker = Take(pass.From, mover);
    if (!checker) return;
    const bool isOut = BoardGeometry::IsTray(pass.To);
    Fly(*checker, pass.To, 0, [this, isOut] {
        if (isOut) PlaySound("move_checker_out");
    });
    for (const int blot : pass.BlotIndexes) SendToBar(blot, Other(mover), FlightTime(0) * .8f);
}

void AnimatedCheckerView::Undo(const PassComponent& pass) {
    const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
    if (Checker* checker = Take(pass.To, mover)) Fly(*checker, pass.From);
    for (const int blot : pass.BlotIndexes)
        if (Checker* hit = Take(BarOf(Other(mover)), Other(mover))) Fly(*hit, blot);
}

/// Those that stay move together or apart.
void AnimatedCheckerView::Settle(int point) {
    for (Checker* checker : _stacks[point]) {
        engine::SceneObject& object = *checker->object;
        const Vector3 from = object.transform().position(), to = PlaceOf(*checker);
        if (std::hypot(to.x - from.x, to.y - from.y) < .5f || !GetAnimations(C().tween(), object).empty()) continue;
        engine::CancelTweens(object);
        engine::StartTween(
            object,
            {{.16f, [&object, from, to](float share) { object.transform().position(from + (to - from) * share); },
              engine::Ease::Out}});
    }
    ReportRectangle(point);
}

void AnimatedCheckerView::UpdateRings() {
    GameplayContext& gameplay = C().gameplay();
    const bool showsTargets = gameplay.hasPointHover() && gameplay.pointHover().IsHover;
    const GameplayEntity* hovered = showsTargets ? FindPoint(gameplay, gameplay.pointHover().Index) : nullptr;
    for (auto& [index, stack] : _stacks) {
        if (stack.empty()) continue;
        const GameplayEntity* point = FindPoint(gameplay, index);
        const bool canGo = point && point->isPointHighlighted() && stack.back()->owner == GameplayPlayerType::Player &&
                           (!hovered || !hovered->isPointHighlighted() || hovered == point);
        for (Checker* checker : stack) checker->ring->SetActive(canGo && checker == stack.back());
    }
}

/// The checker follows the finger, and goes back unless a pass takes it somewhere else.
void AnimatedCheckerView::Drag() {
    GameplayContext& gameplay = C().gameplay();
    if (!gameplay.hasPointDrag()) {
        if (Checker* checker = std::exchange(_dragged, nullptr)) Settle(checker->point);
        return;
    }
    const PointDragComponent& drag = gameplay.pointDrag();
    const Stack& stack = _stacks[drag.PointId];
    if (!_dragged && !stack.empty()) {
        _dragged = stack.back();
        engine::CancelTweens(*_dragged->object);
        _dragged->object->siblingIndex(object().childCount() - 1);
    }
    if (!_dragged) return;
    const engine::Vector2 finger = engine::Screen::current().ToWorld(drag.DragPosition);
    _dragged->object->transform().position({finger.x, finger.y, 0});
}

void AnimatedCheckerView::Shake(int point, GameplayPlayerType owner, bool all) {
    const Stack& stack = _stacks[point];
    if (stack.empty() || stack.back()->owner != owner) return;
    for (Checker* checker : stack) {
        if (!all && checker != stack.back()) continue;
        engine::Transform& body = checker->body->transform();
        engine::StartTween(body.object(), {{.35f, [&body](float share) {
                                                body.anchoredPosition({7 * std::sin(share * 18.85f) * (1 - share), 0});
                                            }}});
    }
    PlaySound(owner == GameplayPlayerType::Player ? "bg_player_no_moves" : "bg_opponent_blocked");
}

/// The die choice opens beside the stack.
void AnimatedCheckerView::ReportRectangle(int point) {
    const Stack& stack = _stacks[point];
    if (stack.empty()) return;
    const Vector3 first = PlaceOf(*stack.front()), last = PlaceOf(*stack.back());
    const float radius = BoardGeometry::CheckerSize / 2;
    const engine::Screen& screen = engine::Screen::current();
    const engine::Vector2 low = screen.ToPixels({first.x - radius, std::min(first.y, last.y) - radius});
    const engine::Vector2 high = screen.ToPixels({first.x + radius, std::max(first.y, last.y) + radius});
    C().input().CreateEntity().AddPointRectUpdated(point, {low.x, low.y, high.x - low.x, high.y - low.y});
}

void AnimatedCheckerView::PlaySound(const std::string& name) {
    C().dI().soundManager()->PlayOnce(name, SoundGroup::SoundEffect);
}

}  // namespace game
