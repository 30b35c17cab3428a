#pragma once

#include "app/ReactiveViewBase.h"
#include "engine/Math.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
}

namespace game {

/// Throws the dice of the side that moves from its cup: the player's onto the right half of the board, the opponent's
/// onto the left one. When they lie still, the match goes on.
class DropDiceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void Throw();
    engine::Routine Roll(engine::Vector2 from, engine::Vector2 to);
    void Hide();
    /// Lights the dice that can still be played: a double twice each.
    void Mark();

    engine::Ref<engine::SceneObject> _dice;
    engine::Ref<engine::Image> _firstDie, _secondDie;
    int _first = 0, _second = 0;
};

}  // namespace game
