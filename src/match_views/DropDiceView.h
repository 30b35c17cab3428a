#pragma once

#include <array>

#include "app/ReactiveViewBase.h"
#include "engine/Math.h"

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
    /// While the server rolls.
    engine::Routine ShakeCup();
    engine::Routine Roll(std::array<Throw, 2> throws);
    /// The other side is to move: they can still be read for a moment.
    engine::Routine Leave();
    void Hide();
    void ShowCup(bool isTipped);
    /// Lights the dice that can still be played.
    void Mark();
    /// A die without moves is dark.
    void Light(int number, int lights, int moves);

    engine::SceneObject& Die(int number) const { return number == 0 ? *_firstDie : *_secondDie; }

    engine::Ref<engine::SceneObject> _dice, _firstDie, _secondDie, _standingCup, _tippedCup;
    std::array<int, 2> _values{};
};

}  // namespace game
