#pragma once

#include <deque>
#include <map>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "engine/animation/Ease.h"
#include "engine/ui/Graphic.h"
#include "match/GameplayPlayerType.h"
#include "ui/TweenType.h"

namespace engine {
class ClipPlayer;
class Image;
}  // namespace engine

namespace game {

class Board;
class Light;
struct PassComponent;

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
        int point;
        /// Over the board: 1 is in the hand.
        float height = 0;
        bool isMoving = false;
        /// Those that it hits when it lands.
        std::vector<Checker*> hits{};
    };
    using Stack = std::vector<Checker*>;

    struct Motion {
        TweenType type = TweenType::None;
        float seconds = 0, height = 0;
        engine::Ease ease = engine::Ease::Out;
        /// Away from the straight line.
        engine::Vector3 bend{};
        /// It comes up first, and stays there for a moment.
        bool rises = false;
    };

    void ViewEnable() override;
    void ViewDisable() override;

    void Play(const PassComponent& pass);
    void Undo(const PassComponent& pass);
    /// Brings every checker to where the logic has it, if that is elsewhere.
    void Reconcile();
    void Clear();
    engine::Routine InitialPopulation();
    /// The next one of the stack that isn't there yet, and what it does then. False when all are.
    bool Drop(int point, const std::string& clip);

    Checker& Add(GameplayPlayerType owner, int point);
    /// Null when there is none of that side.
    Checker* Take(int point, GameplayPlayerType owner);
    /// Puts it on top of the stack. What is taken back goes twice as fast.
    void Fly(Checker& checker, int point, bool isTakenBack = false);
    void Land(Checker& checker);
    /// Sends those to the bar that it hits.
    void Hit(Checker& checker);
    /// Those that stay move together or apart.
    void Settle(int point);
    /// To its place in its stack.
    void Move(Checker& checker, const Motion& motion, std::function<void()> landed = {});
    void Lift(Checker& checker, float height);
    /// Before all others.
    void Raise(Checker& checker);
    void ShowBody(Checker& checker);
    engine::Vector3 PlaceOf(const Checker& checker) const;

    void UpdateRings();
    void Press();
    void Drag();
    /// Where it was taken from.
    void PutBack();
    /// Where the dragged checker would land.
    void ShowLanding();
    void Shake(int point, GameplayPlayerType owner, bool all);
    void ReportRectangle(int point);
    const engine::SpritePtr& SpriteOf(const Checker& checker) const;
    void PlaySound(const std::string& name);

    struct Pictures {
        engine::SpritePtr top, side;
    };

    engine::Ref<engine::SceneObject> _template;
    engine::Ref<Light> _landing;
    /// What a hit does to the felt, and the light of the trays.
    engine::Ref<engine::ClipPlayer> _wave, _playerTray, _opponentTray;
    std::map<GameplayPlayerType, Pictures> _resources;
    std::deque<Checker> _checkers;
    std::map<int, Stack> _stacks;
    Checker *_pressed = nullptr, *_dragged = nullptr;
    /// The dragged checker has been let go, and perhaps a pass will come of it.
    engine::Subscription _letGo;
    std::int64_t _matchId = 0;
};

}  // namespace game
