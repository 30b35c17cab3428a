#pragma once

#include "app/ReactiveViewBase.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

struct PlayerInfoComponent;

/// Who sits on one side of the board, with the pips that are left and the time for the move.
class PlayerProfileView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void UpdatedPlayerInfo(const PlayerInfoComponent& player);

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Text> _nameLabel, _userLevelLabel, _pipCounter;
    engine::Ref<engine::Image> _avatar, _countryBadge, _checkerImage;
    /// Lit while the side is to move.
    engine::Ref<engine::SceneObject> _checkerHighlight;
};

}  // namespace game
