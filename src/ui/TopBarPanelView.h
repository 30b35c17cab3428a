/*
 * Declares the view of the top bar: five data groups that listen to contexts, the handlers they
 * call, and the widgets these write to. Each group is bound to its handler where it is declared,
 * so no further registration is seen here. Store and StoreIsReadyToShowData share one handler,
 * because the buttons depend on both together.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "match/GameplayPlayerType.h"

namespace engine {
// Names are enough for the Ref members below; code that uses the widgets has to include their full
// headers.
class Image;
class Text;
}  // namespace engine

namespace game {

class XpProgressBarWithLevel;

/// The player, and the ways to the store and the settings, above every screen but the match.
class TopBarPanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Hears only of added info, and only for the entity whose type is Player.
    DataGroup<GameInfoEntity, PlayerInfoComponent> Player{
        *this, &TopBarPanelView::UpdatedPlayer, ecs::GroupEvent::Added,
        [](const GameInfoEntity& player) { return player.playerInfo().Type == GameplayPlayerType::Player; }};
    DataGroup<GameFlowEntity, LobbyXPTooltipShowedComponent> TooltipShowed{*this,
                                                                           &TopBarPanelView::UpdatedTooltipShowed};
    DataGroup<GameInfoEntity, StoreComponent> Store{*this, &TopBarPanelView::UpdateButtonVisibility};
    // Unlike the groups around it, this one names removal too, since readiness can also be
    // withdrawn.
    DataGroup<GameResourcesEntity, StoreIsReadyToShowComponent> StoreIsReadyToShowData{
        *this, &TopBarPanelView::UpdateButtonVisibility, ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameInfoEntity, PlayerXpDeltaComponent> PlayerXpDeltaData{*this,
                                                                        &TopBarPanelView::UpdatedPlayerXpDeltaData};

private:
    void UpdateButtonVisibility();
    void UpdatedTooltipShowed();
    void UpdatedPlayerXpDeltaData();
    void ShowTooltip(const PlayerXpDeltaComponent& delta);
    void UpdatedPlayer();

    engine::Ref<engine::Image> _playerIcon;
    engine::Ref<engine::Text> _playerName, _toolTipLabel;
    engine::Ref<XpProgressBarWithLevel> _progressBar;
    engine::Ref<engine::SceneObject> _tooltipContainer, _buyCoinsButton, _saleButton, _buyCoinsInactiveButton;
};

}  // namespace game
