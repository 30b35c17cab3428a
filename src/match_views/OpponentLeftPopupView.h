/*
 * Declares the popup for an opponent who has gone, which sets itself up in ViewEnable and takes
 * the portrait from the opponent's player info.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "match/GameplayPlayerType.h"
#include "popups/views/PopupView.h"

namespace engine {
class Image;
}

namespace game {

/// The opponent has gone before there was a result.
class OpponentLeftPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::OpponentLeftPopup; }

    // The filter passes over the player's own entity, so UpdatedOpponentData runs for the opponent
    // alone.
    DataGroup<GameInfoEntity, PlayerInfoComponent> OpponentData{
        *this, &OpponentLeftPopupView::UpdatedOpponentData, ecs::GroupEvent::Added,
        [](const GameInfoEntity& entity) { return entity.playerInfo().Type == GameplayPlayerType::Opponent; }};

private:
    void ViewEnable() override;
    void UpdatedOpponentData();

    engine::Ref<engine::Image> _avatar;
    engine::Ref<engine::SceneObject> _findNewOpponentButton, _backToLobbyButton;
};

}  // namespace game
