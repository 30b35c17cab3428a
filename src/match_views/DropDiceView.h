#pragma once

#include "app/ReactiveViewBase.h"
#include "engine/Math.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
}

namespace game {

/// Throws the dice of the side that moves: the player's from the cup onto the right half of the board, the opponent's
/// onto the left one. When they lie still, the match goes on.
class DropDiceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    struct Throw {
        engine::Vector2 from, to;
        float angle;
    };

    void ViewEnable() override;
    void ViewDisable() override;
    void ThrowDice();
    engine::Routine Roll(std::array<Throw, 2> throws);
    void Hide();
    void ShowCup(bool isTipped);
    /// Lights the dice that can still be played.
    void Mark();

    engine::SceneObject& Die(int number) const { return number == 0 ? *_firstDie : *_secondDie; }

    engine::Ref<engine::SceneObject> _dice, _firstDie, _secondDie, _standingCup, _tippedCup;
    std::array<int, 2> _values{};
};

}  // namespace game
