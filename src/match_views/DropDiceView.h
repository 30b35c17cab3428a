#pragma once

#include <array>

#include "app/ReactiveViewBase.h"

namespace game {

class DiceView;

/// Throws the dice of the side that moves: the player's from the cup onto the right half of the board, the opponent's
/// onto the left one. When they lie still, the match goes on.
class DropDiceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void ThrowDice();
    /// While the server rolls.
    engine::Routine ShakeCup();
    engine::Routine TipCup();
    engine::Routine Roll(bool isPlayers);
    void Hide();
    void ShowCup(bool isTipped);
    /// Lights the dice that can still be played.
    void Mark();

    engine::Ref<DiceView> _dice;
    engine::Ref<engine::SceneObject> _standingCup, _tippedCup;
    std::array<int, 2> _values{};
};

}  // namespace game
