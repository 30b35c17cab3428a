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
class Image;
}

namespace game {

class Board;
struct PassComponent;

/// The thirty checkers of a match. What the logic has decided is final: here a checker changes its stack at once, and
/// then goes to its place there, from wherever it is. One that is hit goes to the bar when the hitter lands.
class AnimatedCheckerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    struct Checker {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<engine::Image> body, shadow, liftedShadow;
        engine::Ref<engine::SceneObject> ring;
        GameplayPlayerType owner;
        int point;
        /// Over the board: 1 is in the hand.
        float height = 0;
        bool isMoving = false;
    };
    using Stack = std::vector<Checker*>;

    struct Motion {
        TweenType type = TweenType::None;
        float seconds = 0, height = 0, delay = 0;
        engine::Ease ease = engine::Ease::Out;
    };

    void ViewEnable() override;
    void ViewDisable() override;

    void Play(const PassComponent& pass);
    void Undo(const PassComponent& pass);
    /// Brings every checker to where the logic has it, if that is elsewhere.
    void Reconcile();
    void Clear();
    engine::Routine InitialPopulation();

    Checker& Add(GameplayPlayerType owner, int point);
    /// Null when there is none of that side.
    Checker* Take(int point, GameplayPlayerType owner);
    /// Puts it on top of the stack, and tells when it has landed.
    void Fly(Checker& checker, int point, std::function<void()> landed = {});
    void SendToBar(int point, GameplayPlayerType owner, float delay);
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
    /// Where the dragged checker would land.
    void ShowLanding();
    void Shake(int point, GameplayPlayerType owner, bool all);
    void ReportRectangle(int point);
    const engine::SpritePtr& SpriteOf(const Checker& checker) const;
    void PlaySound(const std::string& name);

    struct Pictures {
        engine::SpritePtr top, side;
    };

    engine::Ref<engine::SceneObject> _template, _landing;
    std::map<GameplayPlayerType, Pictures> _resources;
    std::deque<Checker> _checkers;
    std::map<int, Stack> _stacks;
    Checker *_pressed = nullptr, *_dragged = nullptr;
    std::int64_t _matchId = 0;
    bool _isPopulating = false;
};

}  // namespace game
