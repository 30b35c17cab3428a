#pragma once

#include <array>

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/VirtualItems.h"

namespace engine {
class Image;
}

namespace game {

class DiceView;

/// Throws the dice of the side that moves: the player's from the cup onto the right half of the board, the opponent's
/// onto the left one. When they lie still, the match goes on. The inn lends its cup to a player who has none.
class DropDiceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void ViewDisable() override;
    void UpdatedBundle();
    void UpdatedOwnCup();
    void ThrowDice();
    engine::Routine ShakeCup(float seconds);
    /// What the roller throws from.
    engine::Routine ShowCup(CupsAnimationComponent cup);
    engine::Routine TipCup();
    engine::Routine Roll(bool isPlayers, bool isFromCup);
    void Hide();
    void PlaceCup(bool isTipped);
    /// Between two rolls the player's own cup stands there.
    void RestCup();
    /// Null is the inn's.
    void SetCup(const engine::AssetBundlePtr& design);
    /// Lights the dice that can still be played.
    void Mark();

    DataGroup<VirtualItemsEntity, VirtualItemAssetBundleComponent> Bundles{*this, &DropDiceView::UpdatedBundle};
    DataGroup<GameInfoEntity, VirtualItemComponent> Items{*this, &DropDiceView::UpdatedOwnCup};

    engine::Ref<DiceView> _dice;
    engine::Ref<engine::SceneObject> _standingCup, _tippedCup;
    /// The cup from outside and inside, as it stands and tipped.
    std::vector<engine::Ref<engine::Image>> _cupParts;
    std::array<int, 2> _values{};
};

}  // namespace game
