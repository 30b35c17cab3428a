/*
 * Draws the checkers of a match and animates them as the gameplay components change. Subscriptions
 * turn passes, undone passes, drags and new turns into changes of _stacks, and tweens then bring
 * each object to the place that its stack gives it. A pass runs through Take, Fly, Move and Land,
 * with Hit sending struck checkers to the bar; Reconcile compares the stacks with the logic's
 * board when MoveOrder changes. Stacks, hits, _pressed and _dragged are bare pointers into
 * _checkers, so Clear stops routines and tweens and then empties them all together.
 */
#include <cmath>
#include <deque>
#include <map>
#include <numbers>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "contexts/Cleanup.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Tween.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayPlayerType.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "match_views/BoardGeometry.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/TweenType.h"
#include "ui/tween/TweenFeature.h"
#include "ui/widgets/Light.h"

namespace game {
namespace {

using engine::Ease, engine::Vector2, engine::Vector3;

/// Seconds of a flight within a half of the board, from one half to the other, and out of the hand.
constexpr float NearTime = .15f, FarTime = .2f, DropTime = .08f;
constexpr float RiseTime = .15f, HoldTime = .1f, HitTime = .18f, SettleTime = .16f;
/// Seconds between two checkers: while they are made, then while they drop onto points, bar and tray.
constexpr float CarveTime = .5f / 30, WaveTime = .15f, BarTime = .25f, TrayTime = .1f;

// The board counts the player's checkers as positive and the opponent's as negative. Zero would
// come out as the opponent, so callers ask only about places that hold something.
GameplayPlayerType OwnerOf(int count) { return count > 0 ? GameplayPlayerType::Player : GameplayPlayerType::Opponent; }

// Turns the side's sign round and reads it as a count, so it depends on Side and OwnerOf using the
// same signs.
GameplayPlayerType Other(GameplayPlayerType side) { return OwnerOf(-Side(side).Sign()); }

std::string HitSound(GameplayPlayerType owner) {
    return owner == GameplayPlayerType::Player ? "captured_player" : "captured_opponent";
}

// Trays first, then everything from one bar to the other. InitialPopulation and Reconcile both
// walk this list, so a place that isn't in it would never be filled or put right.
std::vector<int> Places() {
    std::vector<int> places{Board::AllyOutIndex, Board::EnemyOutIndex};
    for (int i = Board::AllyBarIndex; i <= Board::EnemyBarIndex; ++i) places.push_back(i);
    return places;
}

/// The thirty checkers of a match. What the logic has decided is final: here a checker changes its stack at once, and
/// then goes to its place there, from wherever it is. One that is hit goes to the bar when the hitter lands, or moves
/// on. How a checker wobbles, hops and glows is told by animators/checker.xml.
class AnimatedCheckerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    struct Checker {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<engine::Image> body, shadow, liftedShadow;
        engine::Ref<Light> ring, threat;
        engine::Ref<engine::ClipPlayer> clips;
        GameplayPlayerType owner;
        // The stack it belongs to, which changes before the object gets there. Pictures, shadows
        // and places go by this and not by where the object is.
        int point;
        /// Over the board: 1 is in the hand.
        float height = 0;
        // Set from the start of a move until its landing, and for a hit checker already while it
        // waits for the hitter. Settle leaves such checkers alone.
        bool isMoving = false;
        /// Those that it hits when it lands.
        std::vector<Checker*> hits{};
    };
    using Stack = std::vector<Checker*>;

    // The defaults make a plain slide: Settle gives only the seconds, and gets a straight way
    // without any lift.
    struct Motion {
        TweenType type = TweenType::None;
        float seconds = 0, height = 0;
        engine::Ease ease = engine::Ease::Out;
        /// Away from the straight line.
        engine::Vector3 bend{};
        /// It comes up first, and stays there for a moment.
        bool rises = false;
    };

    void ViewEnable() override {
        constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
        SubscribeEntityWithComponents(
            GameResourcesMatcher::CheckersResources(),
            [this](GameResourcesEntity& entity) {
                const CheckersResourcesComponent& checkers = entity.checkersResources();
                const bool isPlayer = checkers.GameplayPlayerType == GameplayPlayerType::Player;
                _resources[checkers.GameplayPlayerType] = {
                    checkers.CheckerSprite, isPlayer ? checkers.CheckerTopSprite : checkers.CheckerBottomSprite};
                // The pictures may come after the checkers have been made, so those already there
                // get theirs now.
                for (Checker& checker : _checkers) ShowBody(checker);
            },
            whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::Match(),
            [this](GameplayEntity& entity) {
                // The same match can be reported again, and its checkers must then stay as they
                // are; only another id builds the board anew.
                if (entity.match().Status != MatchStatus::Started || entity.match().Id == _matchId) return;
                Clear();
                // After Clear, which sets the id back to 0.
                _matchId = entity.match().Id;
                StartRoutine(InitialPopulation());
            },
            whileEnabled);
        // One that is taken up again is gone for a moment, and goes on with its checkers.
        SubscribeEntitiesWithComponents(
            GameplayMatcher::Match(),
            [this](const auto&) {
                // Looks again a frame later instead of clearing at once. If a match is there by
                // then, nothing is cleared, and the handler above knows it by its id.
                _ending = engine::rx::Frames(1)([this](engine::Unit) {
                    if (!C().gameplay().hasMatch()) Clear();
                });
            },
            whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::Pass(), [this](GameplayEntity& step) { Play(step.pass()); }, whileEnabled);
        SubscribeEntityWithComponents(
            CleanupMatcher::Pass(), [this](CleanupEntity& undone) { Undo(undone.pass()); }, whileEnabled);
        // A new turn is the moment to put right whatever the passes shown so far haven't brought
        // to its place.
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
        // Also has to hear when PointDrag goes away, since Drag takes its absence as the finger
        // letting go.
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
                // Shakes every checker that the mover has on the bar, while a point without passes
                // shakes only its top one.
                const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
                Shake(BarIndex(mover), mover, true);
            },
            whileEnabled);
    }

    void ViewDisable() override {
        _ending.End();
        Clear();
    }

    void Play(const PassComponent& pass) {
        // The side comes from MoveOrder, so a pass must be shown while the turn it was played in
        // is still the current one.
        const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
        Checker* checker = Take(pass.From, mover);
        // With no such checker at From nothing is shown, not even the hits; Reconcile moves what
        // differs at the next MoveOrder.
        if (!checker) return;
        Stack hits;
        for (const int blot : pass.BlotIndexes)
            if (Checker* hit = Take(blot, Other(mover))) {
                hit->point = BarIndex(hit->owner);
                // It belongs to the bar from now on but still lies on its point. Counting it as
                // moving keeps Settle from drawing it to the bar before the hitter lands.
                hit->isMoving = true;
                Raise(*hit);
                _stacks[hit->point].push_back(hit);
                hits.push_back(hit);
            }
        Fly(*checker, pass.To);
        // Only after Fly: Move begins by carrying out the hits that the checker still has, so
        // setting them earlier would send the blots off at the start of the flight.
        checker->hits = hits;
        UpdateRings();
    }

    void Undo(const PassComponent& pass) {
        const GameplayPlayerType mover = GetMoveOrderPlayerType(C().gameplay());
        if (Checker* checker = Take(pass.To, mover)) {
            // The blots come back below. Without this, Move would first send them to the bar.
            checker->hits.clear();
            Fly(*checker, pass.From, true);
        }
        // Fly sees that they start from the bar and gives them no tween type of their own, as they
        // return along with the hitter.
        for (const int blot : pass.BlotIndexes)
            if (Checker* hit = Take(BarIndex(Other(mover)), Other(mover))) Fly(*hit, blot, true);
        UpdateRings();
    }

    /// Brings every checker to where the logic has it, if that is elsewhere.
    void Reconcile() {
        if (_checkers.empty()) return;
        const Board board = GetBoard(C().gameplay());
        for (const GameplayPlayerType owner : {GameplayPlayerType::Player, GameplayPlayerType::Opponent}) {
            // Above zero the stack lacks checkers of this side, below zero it has too many. With
            // -3 on the board and two of the opponent's in the stack, the opponent lacks 3 - 2 =
            // 1, while the player lacks max(-3, 0) - 0 = 0.
            const auto missing = [&](int place) {
                return std::max(board[place] * Side(owner).Sign(), 0) -
                       static_cast<int>(std::ranges::count(_stacks[place], owner, &Checker::owner));
            };
            // All that are too many are gathered before any is handed out, because a place that
            // lacks one may come earlier in the list than the place that has it to spare.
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

    void Clear() {
        // First of all, or a suspended InitialPopulation would go on adding and dropping checkers
        // after the stacks are emptied.
        StopRoutines();
        for (Checker& checker : _checkers) {
            if (!checker.object) continue;
            // The steps of a tween hold references to the checker and its object, so they must end
            // before either goes.
            engine::CancelTweens(*checker.object);
            checker.object->Destroy();
        }
        _checkers.clear();
        _stacks.clear();
        _pressed = _dragged = nullptr;
        _letGo.End();
        // Lets the same match be built again when the view is next enabled.
        _matchId = 0;
        // With _dragged null this only puts the landing light out.
        ShowLanding();
    }

    engine::Routine InitialPopulation() {
        co_await engine::NextFrame();
        const engine::Clock& clock = engine::Stage::current().clock();
        const double start = clock.time();
        // Taken once, while making the checkers is spread over many frames. Passes played
        // meanwhile aren't in it, which is why Reconcile runs before anything drops.
        const Board board = GetBoard(C().gameplay());
        for (const int place : Places())
            for (int i = std::abs(board[place]); i > 0; --i) {
                // After n checkers the loop waits until n times CarveTime has gone by, so thirty
                // take half a second. When frames are longer than CarveTime, several are made in
                // one frame to keep up.
                Add(OwnerOf(board[place]), place);
                // All at once would hold up a frame.
                while (clock.time() < start + CarveTime * static_cast<double>(_checkers.size()))
                    co_await engine::NextFrame();
            }
        Reconcile();

        const auto dropOnField = [this] {
            bool isAny = false;
            // The |= calls Drop for every point, so one wave brings one checker to each that still
            // waits for some; a || would stop at the first. A stack of five needs five waves.
            for (int point = 0; point < Board::EnemyBarIndex; ++point) isAny |= Drop(point, "wobble");
            return isAny;
        };
        while (dropOnField()) {
            // A whole wave sounds like one checker.
            StartTween(C().tween(), TweenType::MoveChecker, object(), {{SettleTime, {}}});
            co_await engine::Seconds(WaveTime);
        }
        // On the bar they come one by one, each with its own sound.
        for (const auto owner : {GameplayPlayerType::Opponent, GameplayPlayerType::Player})
            while (Drop(BarIndex(owner), "put-on-bar")) {
                PlaySound(HitSound(owner));
                co_await engine::Seconds(BarTime);
            }
        const auto dropInTrays = [this] {
            // Called before the ||, so that both trays get a checker in the same round even when
            // the first has one.
            const bool isEnemys = Drop(Board::EnemyOutIndex, "put-in-out");
            return Drop(Board::AllyOutIndex, "put-in-out") || isEnemys;
        };
        while (dropInTrays()) {
            PlaySound("move_checker_out");
            co_await engine::Seconds(TrayTime);
        }
        // Highlights may have come before the checkers were made, so the rings are brought up to
        // date at the end.
        UpdateRings();
    }

    /// The next one of the stack that isn't there yet, and what it does then. False when all are.
    bool Drop(int point, const std::string& clip) {
        for (Checker* checker : _stacks[point]) {
            // An active object has been dropped already. Move makes it active, so the next call
            // goes on to the one above.
            if (checker->object->activeSelf()) continue;
            checker->object->transform().position(PlaceOf(*checker) + Vector3{0, 40, 0});
            // Move starts from the position and height it finds. Setting both here makes the
            // checker come down from 40 above its place, while its height sinks from 2 to 0.
            Lift(*checker, 2);
            Move(*checker, {.seconds = SettleTime, .ease = Ease::InQuad},
                 [checker, clip] { checker->clips->Play(clip); });
            return true;
        }
        return false;
    }

    Checker& Add(GameplayPlayerType owner, int point) {
        // The copy must come out inactive, because that is how Drop knows a checker that hasn't
        // been shown yet.
        engine::SceneObject& object = _template->Copy(&this->object());
        const auto image = [&object](const char* name) { return object.Find(name)->GetComponent<engine::Image>(); };
        const auto light = [&object](const char* name) { return object.Find(name)->GetComponent<Light>(); };
        Checker& checker = _checkers.emplace_back(Checker{&object, image("Body"), image("Shadow"),
                                                          image("LiftedShadow"), light("Ring"), light("Threat"),
                                                          object.GetComponent<engine::ClipPlayer>(), owner, point});
        _stacks[point].push_back(&checker);
        ShowBody(checker);
        // Sets scale and shadows for lying on the board, instead of what the template happens to
        // show.
        Lift(checker, 0);
        return checker;
    }

    /// Null when there is none of that side.
    Checker* Take(int point, GameplayPlayerType owner) {
        Stack& stack = _stacks[point];
        // Searched from the top down, so the uppermost checker of that side is taken even if the
        // other side has one above it.
        const auto found = std::ranges::find(stack.rbegin(), stack.rend(), owner, &Checker::owner);
        if (found == stack.rend()) return nullptr;
        Checker* checker = *found;
        // A reverse iterator's base is one place further on, so it is moved by one first to erase
        // the very element found.
        stack.erase(std::next(found).base());
        // The rest close up at once. The checker keeps its old point, which Fly then reads as the
        // place it comes from.
        Settle(point);
        return checker;
    }

    /// Puts it on top of the stack. What is taken back goes twice as fast.
    void Fly(Checker& checker, int point, bool isTakenBack = false) {
        const int from = std::exchange(checker.point, point);
        const bool isDropped = &checker == _dragged;
        // A pass has claimed the dragged checker. A PutBack that still waits finds nothing in the
        // hand and leaves it alone.
        if (isDropped) _dragged = nullptr;
        // Has to come before PlaceOf, which looks for the checker in its stack.
        _stacks[point].push_back(&checker);
        Raise(checker);
        // On the way to a tray it still shows its top; Move changes the picture on landing.
        if (!BoardGeometry::IsTray(point)) ShowBody(checker);

        const bool isByBar = BoardGeometry::IsBar(from) || BoardGeometry::IsBar(point);
        const bool isAcross = !isByBar && BoardGeometry::IsTop(from) != BoardGeometry::IsTop(point);
        const Vector3 start = checker.object->transform().position(), end = PlaceOf(checker);
        // Its way bends to the right, or to the middle of the board. At the bar it only gathers speed.
        Vector3 by = start;
        if (isAcross)
            by = {std::max(start.x, end.x) + 50, (start.y + end.y) / 2, 0};
        else if (!isByBar)
            by.y += BoardGeometry::IsTop(from) ? -100 : 100;
        // In fly this makes a quadratic curve with by as its control point. From (0, 200) to (100,
        // 200) in the top half, by is (0, 100) and the bend (-50, -100), so halfway the checker is
        // at (25, 150). With by at the start, as for the bar, the way stays straight and half the
        // time covers a quarter of it.
        Motion motion{.type = TweenType::MoveChecker,
                      .seconds = isAcross ? FarTime : NearTime,
                      .height = 1.6f,
                      .ease = Ease::Linear,
                      .bend = by - (start + end) * .5f};
        if (isTakenBack) {
            // Halves whichever time was chosen above: .075 seconds within a half of the board, .1
            // across.
            motion.seconds /= 2;
            // One that was hit comes with the hitter, and sounds with it.
            if (BoardGeometry::IsBar(from)) motion.type = TweenType::None;
        } else if (BoardGeometry::IsBar(from)) {
            motion.height = 2.5f;
            motion.rises = true;
        }
        // It is there already.
        if (isDropped) motion = {.type = TweenType::MoveChecker, .seconds = DropTime};
        Move(checker, motion, [this, &checker] { Land(checker); });
        if (motion.rises) checker.clips->Play("celebrate");
        // After Move, which has marked the checker as moving, so only the others in the stack make
        // room for it here.
        Settle(point);
    }

    void Land(Checker& checker) {
        // Read first, because Hit empties the list.
        const bool hits = !checker.hits.empty();
        Hit(checker);
        if (BoardGeometry::IsTray(checker.point)) {
            checker.clips->Play("put-in-out");
            (checker.point == Board::AllyOutIndex ? _playerTray : _opponentTray)->Play("highlight");
            // Returns before the wobble and the shockwave, which belong to the board's points.
            return PlaySound("move_checker_out");
        }
        checker.clips->Play("wobble");
        if (!hits) return;
        const Vector3 place = checker.object->transform().position();
        _wave->transform().position(place);
        _wave->Play("shockwave");
        for (Checker& other : _checkers) {
            const Vector3 way = other.object->transform().position() - place;
            // Those just hit are in motion by now and left out, so their flight to the bar isn't
            // disturbed by a wobble.
            if (!other.isMoving && std::hypot(way.x, way.y) < 2.5f * BoardGeometry::PointWidth)
                other.clips->Play("wobble");
        }
    }

    /// Sends those to the bar that it hits.
    void Hit(Checker& checker) {
        // The list is emptied before anything moves, so each checker is sent off once, however
        // often Hit is called for the same hitter.
        for (Checker* hit : std::exchange(checker.hits, {})) {
            Move(*hit, {.seconds = HitTime, .height = 1}, [hit] { hit->clips->Play("put-on-bar"); });
            PlaySound(HitSound(hit->owner));
            // One more on the bar can shift the places of those already there.
            Settle(hit->point);
        }
    }

    /// Those that stay move together or apart.
    void Settle(int point) {
        for (Checker* checker : _stacks[point]) {
            // One in the hand follows the finger, a moving one aims at its current place anyway,
            // and an inactive one is still to be dropped.
            if (checker == _dragged || checker->isMoving || !checker->object->activeSelf()) continue;
            const Vector3 way = PlaceOf(*checker) - checker->object->transform().position();
            // Half a unit is near enough to stay. A lifted checker is moved even when it is in
            // place, which is how a pressed one comes down again.
            if (std::hypot(way.x, way.y) > .5f || checker->height > 0) Move(*checker, {.seconds = SettleTime});
        }
    }

    /// To its place in its stack.
    void Move(Checker& checker, const Motion& motion, std::function<void()> landed = {}) {
        // Whoever moves on before landing hits all the same.
        Hit(checker);
        engine::SceneObject& object = *checker.object;
        // Only one tween may steer the object. Since a new move can cut the old one short, the
        // hits are carried out above and not left to the landing.
        engine::CancelTweens(object);
        object.SetActive(true);
        checker.isMoving = true;
        const Vector3 from = object.transform().position();
        // The height goes on from where it is, so a checker caught in flight or under the finger
        // doesn't jump.
        const float low = checker.height, held = motion.rises ? motion.height : low;
        const auto rise = [=, this, &checker](float share) { Lift(checker, low + (held - low) * share); };
        const auto fly = [=, this, &object, &checker](float share) {
            // Its place moves while others come and go.
            object.transform().position(from + (PlaceOf(checker) - from) * share +
                                        motion.bend * (2 * share * (1 - share)));
            // The swing is highest halfway, and the larger of the two heights counts. A checker
            // pressed to .8 that flies with a height of 1.6 starts at .8, is at 1.6 halfway and at
            // 0 on landing. One that has risen just sinks evenly from its full height.
            const float swing = motion.rises ? 0 : motion.height * std::sin(std::numbers::pi_v<float> * share);
            Lift(checker, std::max(held * (1 - share), swing));
        };
        const auto land = [this, &checker, landed = std::move(landed)] {
            // Cleared before landed runs, so that what happens on landing already sees the checker
            // at rest.
            checker.isMoving = false;
            ShowBody(checker);
            Lift(checker, 0);
            if (landed) landed();
        };
        std::vector<engine::TweenStep> steps{{motion.seconds, fly, motion.ease}};
        // Without the two extra steps the flight is the only one, and rise is never used.
        if (motion.rises) steps.insert(steps.begin(), {{RiseTime, rise, Ease::Out}, {HoldTime, {}}});
        StartTween(C().tween(), motion.type, object, std::move(steps), land);
    }

    /// Higher up a checker looks larger, and its shadow falls farther away.
    void Lift(Checker& checker, float height) {
        // At height 1 the scale is 1.1, the near shadow is gone and the lifted one is full, at
        // (14, -24). At .5 both shadows are half visible. At 0 in a tray there is no shadow at
        // all.
        checker.height = height;
        checker.object->transform().localScale(Vector3{1, 1, 1} * (1 + .1f * height));
        const bool isLying = BoardGeometry::IsTray(checker.point) && height == 0;
        checker.shadow->alpha(isLying ? 0 : std::max(1 - height, 0.f));
        checker.liftedShadow->alpha(std::min(height, 1.f));
        checker.liftedShadow->transform().anchoredPosition(Vector2(3, -5) + Vector2(11, -19) * height);
    }

    /// Before all others.
    void Raise(Checker& checker) { checker.object->siblingIndex(object().childCount() - 1); }

    /// A checker shows its side in the tray.
    void ShowBody(Checker& checker) {
        checker.body->sprite(SpriteOf(checker));
        // The size is taken from the new picture, since side and top needn't have the same.
        checker.body->SetNativeSize();
    }

    engine::Vector3 PlaceOf(const Checker& checker) const {
        // Uses at, so the checker's stack must exist already; Add, Fly and Play put the checker
        // into it before its place is asked for.
        const Stack& stack = _stacks.at(checker.point);
        const int height = static_cast<int>(std::ranges::find(stack, &checker) - stack.begin());
        // The place depends on the size of the whole stack as well as on the height within it. One
        // checker more or less can therefore move all the others, and Settle follows such changes.
        const Vector2 place = BoardGeometry::PlaceOf(checker.point, height, static_cast<int>(stack.size()));
        return transform().localToWorld().Point({place.x, place.y, 0});
    }

    /// Round those that may move; the finger on one of them leaves only that. And round a blot that the checker in the
    /// hand may hit.
    void UpdateRings() {
        GameplayContext& gameplay = C().gameplay();
        const bool showsTargets = gameplay.hasPointHover() && gameplay.pointHover().IsHover;
        const GameplayEntity* hovered = showsTargets ? FindPoint(gameplay, gameplay.pointHover().Index) : nullptr;
        for (auto& [index, stack] : _stacks) {
            if (stack.empty()) continue;
            const GameplayEntity* point = FindPoint(gameplay, index);
            // Needs a highlighted point with the player's checker on top and nothing being
            // dragged. A hovered point narrows this down only if it is highlighted itself;
            // otherwise all that may go keep their rings.
            const bool canGo = point && point->isPointHighlighted() && !gameplay.hasPointDrag() &&
                               stack.back()->owner == GameplayPlayerType::Player &&
                               (!hovered || !hovered->isPointHighlighted() || hovered == point);
            // Goes through the whole stack, so that a checker loses its ring when another comes to
            // lie on it.
            for (Checker* checker : stack) checker->ring->Shine(canGo && checker == stack.back());

            const bool isThreatened =
                point && point->isPointGlowed() && stack.size() == 1 && stack[0]->owner == GameplayPlayerType::Opponent;
            for (Checker* checker : stack) {
                // This runs on each drag update, so the clips are played only when the threat
                // changes; otherwise they would be started over and over.
                if (checker->threat->isShining() == isThreatened) continue;
                checker->threat->Shine(isThreatened);
                checker->clips->Play(isThreatened ? "under-siege" : "relieved");
            }
        }
    }

    /// What the finger is on comes up at once, and the die choice learns where it may open.
    void Press() {
        // Lets down the one pressed before. When no point is pressed any more, this is all that
        // happens.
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
    void Drag() {
        GameplayContext& gameplay = C().gameplay();
        if (gameplay.hasPointDrag()) {
            // A new drag came before the wait was over, so the old checker goes back first and
            // leaves the hand free.
            if (_letGo) PutBack();
            const PointDragComponent& drag = gameplay.pointDrag();
            const Stack& stack = _stacks[drag.PointId];
            if (!_dragged && !stack.empty()) {
                _dragged = stack.back();
                // The checker may be caught while still flying. It carries out its hits now, as
                // the cancelled tween won't do it.
                Hit(*_dragged);
                engine::CancelTweens(*_dragged->object);
                // It may also be one that InitialPopulation hasn't dropped yet; being active, it
                // is then passed over by Drop.
                _dragged->object->SetActive(true);
                // No tween will land it any more. While it is in the hand, _dragged is what keeps
                // Settle away.
                _dragged->isMoving = false;
                Raise(*_dragged);
                Lift(*_dragged, 1);
            }
            const Vector2 finger = engine::Screen::current().ToWorld(drag.DragPosition);
            if (_dragged) _dragged->object->transform().position({finger.x, finger.y, 0});
        } else if (_dragged) {
            // The pass gets three frames to arrive. Until then the checker stays where it was let
            // go, and if a pass comes, Fly takes it on from there.
            _letGo = engine::rx::Frames(3)([this](engine::Unit) { PutBack(); });
        }
        UpdateRings();
        ShowLanding();
    }

    /// Where it was taken from.
    void PutBack() {
        _letGo.End();
        // Emptied before Settle, which would otherwise skip the checker as still in the hand. It
        // never left its stack, so its place is still kept there.
        if (Checker* checker = std::exchange(_dragged, nullptr)) Settle(checker->point);
    }

    /// Where the dragged checker would land.
    void ShowLanding() {
        GameplayContext& gameplay = C().gameplay();
        const GameplayEntity* target =
            _dragged && gameplay.hasPointHover() ? FindPoint(gameplay, gameplay.pointHover().Index) : nullptr;
        const bool isShown = target && gameplay.pointHover().IsHover && target->isPointGlowed() && !target->isOut();
        _landing->Shine(isShown);
        if (!isShown) return;
        const int index = target->index().Value;
        // Counts only the dragger's own side, because a blot there will be gone. With two of its
        // own the light is at height 2 in a stack of three; on a blot it is at height 0 in a stack
        // of one.
        const auto own = static_cast<int>(std::ranges::count(_stacks[index], _dragged->owner, &Checker::owner));
        _landing->transform().anchoredPosition(BoardGeometry::PlaceOf(index, own, own + 1));
    }

    void Shake(int point, GameplayPlayerType owner, bool all) {
        const Stack& stack = _stacks[point];
        // The stack may be empty or have the other side on top; then there is neither movement nor
        // sound.
        if (stack.empty() || stack.back()->owner != owner) return;
        for (Checker* checker : stack)
            if (all || checker == stack.back()) checker->clips->Play("no-available-passes");
        PlaySound(owner == GameplayPlayerType::Player ? SoundsEnum::PlayerNoMoves : SoundsEnum::OpponentBlocked);
    }

    void ReportRectangle(int point) {
        // The stack must not be empty, which Press checks before calling.
        const Stack& stack = _stacks[point];
        const Vector3 first = PlaceOf(*stack.front()), last = PlaceOf(*stack.back());
        const float radius = BoardGeometry::CheckerSize / 2;
        const engine::Screen& screen = engine::Screen::current();
        // A stack may grow up or down, so the lower and the higher end are sorted out by min and
        // max. The width comes from the first checker alone, since a stack is taken to be upright.
        const Vector2 low = screen.ToPixels({first.x - radius, std::min(first.y, last.y) - radius});
        const Vector2 high = screen.ToPixels({first.x + radius, std::max(first.y, last.y) + radius});
        C().input().CreateEntity().AddPointRectUpdated(point, {low.x, low.y, high.x - low.x, high.y - low.y});
    }

    const engine::SpritePtr& SpriteOf(const Checker& checker) const {
        // Lives on after the call, so a reference can be returned even before the pictures of that
        // side have come.
        static const engine::SpritePtr none;
        const auto pictures = _resources.find(checker.owner);
        if (pictures == _resources.end()) return none;
        return BoardGeometry::IsTray(checker.point) ? pictures->second.side : pictures->second.top;
    }

    void PlaySound(const std::string& name) { C().dI().soundManager()->PlayOnce(name, SoundGroup::SoundEffect); }

    struct Pictures {
        engine::SpritePtr top, side;
    };

    engine::Ref<engine::SceneObject> _template;
    engine::Ref<Light> _landing;
    /// What a hit does to the felt, and the light of the trays.
    engine::Ref<engine::ClipPlayer> _wave, _playerTray, _opponentTray;
    std::map<GameplayPlayerType, Pictures> _resources;
    // A deque, because growing at the end leaves the elements where they are; with a vector, Add
    // could break every pointer held in stacks and hits.
    std::deque<Checker> _checkers;
    // By place, from the bottom checker to the top one. An entry may be empty, since looking a
    // place up with [] creates it.
    std::map<int, Stack> _stacks;
    // Both still belong to their stacks while they are pressed or dragged; null when there is
    // none.
    Checker *_pressed = nullptr, *_dragged = nullptr;
    /// The dragged checker has been let go, and perhaps a pass will come of it.
    engine::Subscription _letGo, _ending;
    // 0 while no match is shown.
    std::int64_t _matchId = 0;
};

// Ties the references to their names in the scene; nothing in the class assigns them, so a field
// left out here would stay unset.
const engine::ComponentClass AnimatedCheckerView::type =
    engine::Describe<AnimatedCheckerView>("AnimatedCheckerView",
                                          {{"checker", &AnimatedCheckerView::_template},
                                           {"landing", &AnimatedCheckerView::_landing},
                                           {"wave", &AnimatedCheckerView::_wave},
                                           {"player-tray", &AnimatedCheckerView::_playerTray},
                                           {"opponent-tray", &AnimatedCheckerView::_opponentTray}},
                                          {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
