#pragma once

#include <deque>
#include <map>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "engine/ui/Graphic.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
}

namespace game {

class Board;
struct PassComponent;

/// The thirty checkers of a match. What the logic has decided is final: here a checker changes its stack at once, and
/// then flies to its place there, from wherever it is. One that it hits goes to the bar when it lands.
class AnimatedCheckerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    struct Checker {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<engine::Image> body;
        engine::Ref<engine::SceneObject> ring;
        GameplayPlayerType owner;
        int point;
    };
    using Stack = std::vector<Checker*>;

    void ViewEnable() override;
    void ViewDisable() override;

    void Play(const PassComponent& pass);
    void Undo(const PassComponent& pass);
    /// Brings every stack to what the logic has, if it is different.
    void Reconcile();
    void Clear();
    engine::Routine InitialPopulation();

    Checker& Add(GameplayPlayerType owner, int point);
    /// Null when there is none of that side.
    Checker* Take(int point, GameplayPlayerType owner);
    /// Puts it on top of the stack, and tells when it has landed.
    void Fly(Checker& checker, int point, float delay = 0, std::function<void()> landed = {});
    void SendToBar(int point, GameplayPlayerType owner, float delay);
    void Settle(int point);
    void Land(Checker& checker);
    engine::Vector3 PlaceOf(const Checker& checker) const;

    void UpdateRings();
    void Drag();
    void Shake(int point, GameplayPlayerType owner, bool all);
    void ReportRectangle(int point);
    const engine::SpritePtr& SpriteOf(const Checker& checker) const;
    void PlaySound(const std::string& name);

    struct Pictures {
        engine::SpritePtr top, side;
    };

    engine::Ref<engine::SceneObject> _template;
    std::map<GameplayPlayerType, Pictures> _resources;
    std::deque<Checker> _checkers;
    std::map<int, Stack> _stacks;
    Checker* _dragged = nullptr;
    bool _isPopulating = false;
};

}  // namespace game
