#include "match_views/AnimatedCheckerView.h"

#include <cmath>
#include <numbers>

#include "contexts/Cleanup.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"
#include "resources/ISoundManager.h"
#include "ui/tween/TweenFeature.h"
#include "util/SoundsEnum.h"

namespace game {

using engine::Ease, engine::Vector2, engine::Vector3;

const engine::ComponentClass AnimatedCheckerView::type = engine::Describe<AnimatedCheckerView>(
    "AnimatedCheckerView", {{"checker", &AnimatedCheckerView::_template}, {"landing", &AnimatedCheckerView::_landing}},
    {}, &ReactiveViewBase::type);

constexpr float HitTime = .32f, SettleTime = .16f, WaveTime = .09f;

/// Seconds of a flight, by its length in pixels of the board.
static float FlightTime(float way) { return std::min(.42f, .26f + way / BoardGeometry::PointWidth * .012f); }

static GameplayPlayerType OwnerOf(int count) {
    return count > 0 ? GameplayPlayerType::Player : GameplayPlayerType::Opponent;
}

static GameplayPlayerType Other(GameplayPlayerType side) { return OwnerOf(-Side(side).Sign()); }

static int BarOf(GameplayPlayerType owner) { return Side(owner).Index(0); }

static std::vector<int> Places() {
    std::vector<int> places{Board::AllyOutIndex, Board::EnemyOutIndex};
    for (int i = Board::AllyBarIndex; i <= Board::EnemyBarIndex; ++i) places.push_back(i);
    return places;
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
            for (Checker& checker : _checkers) ShowBody(checker);
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Match(),
        [this](GameplayEntity& entity) {
            if (entity.match().Status != MatchStatus::Started || entity.match().Id == _matchId) return;
            _matchId = entity.match().Id;
            StopRoutines();
            StartRoutine(InitialPopulation());
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::Pass(), [this](GameplayEntity& step) { Play(step.pass()); }, whileEnabled);
    SubscribeEntityWithComponents(
        CleanupMatcher::Pass(), [this](CleanupEntity& undone) { Undo(undone.pass()); }, whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(), [this](GameplayEntity&) { Reconcile(); }, whileEnabled);
    for (const auto& watched : {GameplayMatcher::PointHighlighted(), GameplayMatcher::PointHover()})
        SubscribeEntitiesWithComponents(
            watched,
            [this](const auto&) {
                UpdateRings();
                ShowLanding();
            },
            whileEnabled);
    SubscribeEntitiesWithComponents(
        GameplayMatcher::PointPotentialDrag(), [this](const auto&) { Press(); }, whileEnabled);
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
    _matchId = 0;
}

void AnimatedCheckerView::Clear() {
    for (Checker& checker : _checkers) {
        if (!checker.object) continue;
        engine::CancelTweens(*checker.object);
        checker.object->Destroy();
    }
    _checkers.clear();
    _stacks.clear();
    _pressed = _dragged = nullptr;
    ShowLanding();
}

const engine::SpritePtr& AnimatedCheckerView::SpriteOf(const Checker& checker) const {
    static const engine::SpritePtr none;
    const auto pictures = _resources.find(checker.owner);
    if (pictures == _resources.end()) return none;
    return BoardGeometry::IsTray(checker.point) ? pictures->second.side : pictures->second.top;
}

AnimatedCheckerView::Checker& AnimatedCheckerView::Add(GameplayPlayerType owner, int point) {
    engine::SceneObject& object = _template->Copy(&this->object());
    const auto image = [&object](const char* name) { return object.Find(name)->GetComponent<engine::Image>(); };
    Checker& checker = _checkers.emplace_back(
        Checker{&object, image("Body"), image("Shadow"), image("LiftedShadow"), object.Find("Ring"), owner, point});
    _stacks[point].push_back(&checker);
    object.SetActive(true);
    ShowBody(checker);
    Lift(checker, 0);
    return checker;
}

Vector3 AnimatedCheckerView::PlaceOf(const Checker& checker) const {
    const Stack& stack = _stacks.at(checker.point);
    const int height = static_cast<int>(std::ranges::find(stack, &checker) - stack.begin());
    const Vector2 place = BoardGeometry::PlaceOf(checker.point, height, static_cast<int>(stack.size()));
    return transform().localToWorld().Point({place.x, place.y, 0});
}

/// A checker shows its side in the tray.
void AnimatedCheckerView::ShowBody(Checker& checker) {
    checker.body->sprite(SpriteOf(checker));
    checker.body->SetNativeSize();
}

/// Higher up a checker looks larger, and its shadow falls farther away.
void AnimatedCheckerView::Lift(Checker& checker, float height) {
    checker.height = height;
    checker.body->transform().localScale(Vector3{1, 1, 1} * (1 + .1f * height));
    const bool isLying = BoardGeometry::IsTray(checker.point) && height == 0;
    checker.shadow->alpha(isLying ? 0 : 1 - height);
    checker.liftedShadow->alpha(height);
    checker.liftedShadow->transform().anchoredPosition(Vector2(3, -5) + Vector2(11, -19) * height);
}

void AnimatedCheckerView::Raise(Checker& checker) { checker.object->siblingIndex(object().childCount() - 1); }

void AnimatedCheckerView::Move(Checker& checker, const Motion& motion, std::function<void()> landed) {
    engine::SceneObject& object = *checker.object;
    engine::CancelTweens(object);
    checker.isMoving = true;
    const Vector3 from = object.transform().position();
    const float held = checker.height;
    const auto fly = [=, this, &object, &checker](float share) {
        // Its place moves while others come and go.
        object.transform().position(from + (PlaceOf(checker) - from) * share);
        Lift(checker, std::max(held * (1 - share), motion.height * std::sin(std::numbers::pi_v<float> * share)));
    };
    const auto land = [this, &checker, landed = std::move(landed)] {
        checker.isMoving = false;
        ShowBody(checker);
        Lift(checker, 0);
        if (landed) landed();
    };
    StartTween(C().tween(), motion.type, object, {{motion.delay, {}}, {motion.seconds, fly, motion.ease}}, land);
}

engine::Routine AnimatedCheckerView::InitialPopulation() {
    Clear();
    _isPopulating = true;
    co_await engine::Seconds(.4);
    const Board board = GetBoard(C().gameplay());
    bool isAny = true;
    for (int height = 0; isAny; ++height) {
        isAny = false;
        for (const int place : Places()) {
            if (std::abs(board[place]) <= height) continue;
            isAny = true;
            Checker& checker = Add(OwnerOf(board[place]), place);
            checker.object->transform().position(PlaceOf(checker) + Vector3{0, 30, 0});
            Lift(checker, 1);
            Settle(place);
        }
        if (isAny) co_await engine::Seconds(WaveTime);
    }
    _isPopulating = false;
    Reconcile();
}

void AnimatedCheckerView::Reconcile() {
    if (_isPopulating || _checkers.empty()) return;
    const Board board = GetBoard(C().gameplay());
    for (const GameplayPlayerType owner : {GameplayPlayerType::Player, GameplayPlayerType::Opponent}) {
        const auto missing = [&](int place) {
            return std::max(board[place] * Side(owner).Sign(), 0) -
                   static_cast<int>(std::ranges::count(_stacks[place], owner, &Checker::owner));
        };
        Stack astray;
        for (const int place : Places())
            while (missing(place) < 0) astray.push_back(Take(place, owner));
        for (const int place : Places())
            while (missing(place) > 0 && !astray.empty()) {
                Fly(*astray.back(), place);
                astray.pop_back();
            }
    }
    UpdateRings();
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

void AnimatedCheckerView::Fly(Checker& checker, int point, std::function<void()> landed) {
    checker.point = point;
    _stacks[point].push_back(&checker);
    Raise(checker);
    if (&checker == _dragged) _dragged = nullptr;
    if (!BoardGeometry::IsTray(point)) ShowBody(checker);
    const Vector3 way = PlaceOf(checker) - checker.object->transform().position();
    const float length = std::hypot(way.x, way.y), height = std::min(length / BoardGeometry::PointWidth, 1.f);
    Move(checker, {TweenType::MoveChecker, FlightTime(length), height, 0, Ease::Checker}, std::move(landed));
    Settle(point);
}

void AnimatedCheckerView::SendToBar(int point, GameplayPlayerType owner, float delay) {
    Checker* hit = Take(point, owner);
    if (!hit) return;
    hit->point = BarOf(owner);
    _stacks[hit->point].push_back(hit);
    Raise(*hit);
    Move(*hit, {TweenType::MoveChecker, HitTime, .6f, delay},
         [this, owner] { PlaySound(owner == GameplayPlayerType::Player ? "captured_player" : "captured_opponent"); });
    Settle(hit->point);
}

void AnimatedCheckerView::Play(const PassComponent& pass) {
    if (_isPopulating) return;
    const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
    Checker* checker = Take(pass.From, mover);
    if (!checker) return;
    // A checker that was dropped there has hit already.
    const Vector2 way = BoardGeometry::PlaceOf(pass.To, 0, 1) - checker->object->transform().localPosition().xy();
    const float untilHit = std::hypot(way.x, way.y) < BoardGeometry::PointWidth ? 0 : FlightTime(0) * .8f;
    for (const int blot : pass.BlotIndexes) SendToBar(blot, Other(mover), untilHit);
    const bool isOut = BoardGeometry::IsTray(pass.To);
    Fly(*checker, pass.To, [this, isOut] {
        if (isOut) PlaySound("move_checker_out");
    });
    UpdateRings();
}

void AnimatedCheckerView::Undo(const PassComponent& pass) {
    const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
    if (Checker* checker = Take(pass.To, mover)) Fly(*checker, pass.From);
    for (const int blot : pass.BlotIndexes)
        if (Checker* hit = Take(BarOf(Other(mover)), Other(mover))) Fly(*hit, blot);
    UpdateRings();
}

void AnimatedCheckerView::Settle(int point) {
    for (Checker* checker : _stacks[point]) {
        if (checker == _dragged || checker->isMoving) continue;
        const Vector3 way = PlaceOf(*checker) - checker->object->transform().position();
        if (std::hypot(way.x, way.y) > .5f || checker->height > 0) Move(*checker, {.seconds = SettleTime});
    }
}

/// Round those that may move. The finger on one of them leaves only that.
void AnimatedCheckerView::UpdateRings() {
    GameplayContext& gameplay = C().gameplay();
    const bool showsTargets = gameplay.hasPointHover() && gameplay.pointHover().IsHover;
    const GameplayEntity* hovered = showsTargets ? FindPoint(gameplay, gameplay.pointHover().Index) : nullptr;
    for (auto& [index, stack] : _stacks) {
        if (stack.empty()) continue;
        const GameplayEntity* point = FindPoint(gameplay, index);
        const bool canGo = point && point->isPointHighlighted() && !gameplay.hasPointDrag() &&
                           stack.back()->owner == GameplayPlayerType::Player &&
                           (!hovered || !hovered->isPointHighlighted() || hovered == point);
        for (Checker* checker : stack) checker->ring->SetActive(canGo && checker == stack.back());
    }
}

/// What the finger is on comes up at once, and the die choice learns where it may open.
void AnimatedCheckerView::Press() {
    if (Checker* checker = std::exchange(_pressed, nullptr)) Settle(checker->point);
    for (const GameplayEntity& point : C().gameplay().GetGroup(GameplayMatcher::PointPotentialDrag()).entities()) {
        const Stack& stack = _stacks[point.index().Value];
        if (stack.empty()) continue;
        ReportRectangle(point.index().Value);
        _pressed = stack.back();
        Lift(*_pressed, .8f);
    }
}

/// The checker follows the finger, and goes back unless a pass takes it somewhere else.
void AnimatedCheckerView::Drag() {
    GameplayContext& gameplay = C().gameplay();
    if (gameplay.hasPointDrag()) {
        const PointDragComponent& drag = gameplay.pointDrag();
        const Stack& stack = _stacks[drag.PointId];
        if (!_dragged && !stack.empty()) {
            _dragged = stack.back();
            engine::CancelTweens(*_dragged->object);
            _dragged->isMoving = false;
            Raise(*_dragged);
            Lift(*_dragged, 1);
        }
        const Vector2 finger = engine::Screen::current().ToWorld(drag.DragPosition);
        if (_dragged) _dragged->object->transform().position({finger.x, finger.y, 0});
    } else if (Checker* checker = std::exchange(_dragged, nullptr)) {
        Settle(checker->point);
    }
    UpdateRings();
    ShowLanding();
}

void AnimatedCheckerView::ShowLanding() {
    GameplayContext& gameplay = C().gameplay();
    const GameplayEntity* target =
        _dragged && gameplay.hasPointHover() ? FindPoint(gameplay, gameplay.pointHover().Index) : nullptr;
    const bool isShown = target && gameplay.pointHover().IsHover && target->isPointGlowed() && !target->isOut();
    _landing->SetActive(isShown);
    if (!isShown) return;
    const int index = target->index().Value;
    const auto own = static_cast<int>(std::ranges::count(_stacks[index], _dragged->owner, &Checker::owner));
    _landing->transform().anchoredPosition(BoardGeometry::PlaceOf(index, own, own + 1));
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
    PlaySound(owner == GameplayPlayerType::Player ? SoundsEnum::PlayerNoMoves : SoundsEnum::OpponentBlocked);
}

void AnimatedCheckerView::ReportRectangle(int point) {
    const Stack& stack = _stacks[point];
    const Vector3 first = PlaceOf(*stack.front()), last = PlaceOf(*stack.back());
    const float radius = BoardGeometry::CheckerSize / 2;
    const engine::Screen& screen = engine::Screen::current();
    const Vector2 low = screen.ToPixels({first.x - radius, std::min(first.y, last.y) - radius});
    const Vector2 high = screen.ToPixels({first.x + radius, std::max(first.y, last.y) + radius});
    C().input().CreateEntity().AddPointRectUpdated(point, {low.x, low.y, high.x - low.x, high.y - low.y});
}

void AnimatedCheckerView::PlaySound(const std::string& name) {
    C().dI().soundManager()->PlayOnce(name, SoundGroup::SoundEffect);
}

}  // namespace game
