/*
 * Declares the view for one side of the board. Two instances with a different _side can share the
 * same contexts, because the filters leave each with the data of its own side. Every group names
 * the handler that brings its component to the widgets.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "match/GameplayPlayerType.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace game {

class CounterComponent;
class Light;

/// Who sits on one side of the board, with the pips that are left and the time for the move.
class PlayerProfileView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // The filter holds this and reads _side when it runs, not when the group is made.
    DataGroup<GameResourcesEntity, CheckersResourcesComponent> Checkers{
        *this, &PlayerProfileView::UpdatedCheckers, ecs::GroupEvent::Added,
        [this](const GameResourcesEntity& entity) { return entity.checkersResources().GameplayPlayerType == _side; }};
    // Unfiltered, because the component names the side to move and both sides need to hear of each
    // change.
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &PlayerProfileView::UpdatedMoveOrder};
    // Calls on removal too, so UpdatedPipCounter must test the group before it reads the value.
    DataGroup<GameplayEntity, PipCounterComponent> PipCounter{
        *this, &PlayerProfileView::UpdatedPipCounter, ecs::GroupEvent::AddedOrRemoved,
        [this](const GameplayEntity& entity) { return entity.pipCounter().GameplayPlayerType == _side; }};
    DataGroup<GameInfoEntity, PlayerInfoComponent> PlayerInfo{
        *this, &PlayerProfileView::UpdatedPlayerInfo, ecs::GroupEvent::Added,
        [this](const GameInfoEntity& entity) { return entity.playerInfo().Type == _side; }};
    // Accepts an entity only on the player's side. Together with the opposite filter of
    // OpponentLevel, this lets both groups share UpdatedLevel without mixing the two levels.
    DataGroup<PlayerDataEntity, entitybased::LevelComponent> PlayerLevel{
        *this, &PlayerProfileView::UpdatedLevel, ecs::GroupEvent::Added,
        [this](const PlayerDataEntity&) { return _side == GameplayPlayerType::Player; }};
    DataGroup<OpponentDataEntity, entitybased::LevelComponent> OpponentLevel{
        *this, &PlayerProfileView::UpdatedLevel, ecs::GroupEvent::Added,
        [this](const OpponentDataEntity&) { return _side == GameplayPlayerType::Opponent; }};

    // Follows the configuration, so UpdatedConfig can react when it changes during a match.
    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &PlayerProfileView::UpdatedConfig};

private:
    void UpdatedCheckers();
    void UpdatedMoveOrder();
    void UpdatedPipCounter();
    void UpdatedPlayerInfo();
    void UpdatedLevel();
    void UpdatedConfig();

    // Decides which entities the filters accept; an instance that isn't told otherwise shows the
    // player.
    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Text> _nameLabel, _userLevelLabel;
    engine::Ref<CounterComponent> _pipCounter;
    engine::Ref<engine::Image> _avatar, _countryBadge, _checkerImage;
    /// The portrait of whoever has none.
    engine::SpritePtr _stranger;
    /// While the side is to move.
    engine::Ref<Light> _checkerHighlight;
    /// Opens what the side has achieved.
    engine::Ref<engine::SceneObject> _statistics;
};

}  // namespace game
