/*
 * Shows one side of the board: name, portrait, flag, level, pips, checker and turn. The same class
 * serves both sides; the field _side tells them apart, and the filters of the groups use it to let
 * in only the data of that side. Each group calls its own small handler, which copies the
 * component into the widgets, so the parts update independently and in any order. Only the two
 * level groups share a handler.
 */
#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/GameplayPlayerType.h"
#include "ui/widgets/Light.h"
#include "util/CounterComponent.h"

namespace game {
namespace {

/// Who sits on one side of the board, with the pips that are left and the time for the move.
class PlayerProfileView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, CheckersResourcesComponent> Checkers{
        *this, &PlayerProfileView::UpdatedCheckers, ecs::GroupEvent::Added,
        [this](const GameResourcesEntity& entity) { return entity.checkersResources().GameplayPlayerType == _side; }};
    // Has no filter, since one component tells the turn for both sides; the handler compares it
    // with _side.
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &PlayerProfileView::UpdatedMoveOrder};
    // Removal counts here as well, so the handler also runs when the counter has gone.
    DataGroup<GameplayEntity, PipCounterComponent> PipCounter{
        *this, &PlayerProfileView::UpdatedPipCounter, AddedOrRemoved,
        [this](const GameplayEntity& entity) { return entity.pipCounter().GameplayPlayerType == _side; }};
    DataGroup<GameInfoEntity, PlayerInfoComponent> PlayerInfo{
        *this, &PlayerProfileView::UpdatedPlayerInfo, ecs::GroupEvent::Added,
        [this](const GameInfoEntity& entity) { return entity.playerInfo().Type == _side; }};
    // The filter looks at the side alone and not at the entity: on the opponent's side this group
    // stays empty, and OpponentLevel supplies the level.
    DataGroup<PlayerDataEntity, entitybased::LevelComponent> PlayerLevel{
        *this, &PlayerProfileView::UpdatedLevel, ecs::GroupEvent::Added,
        [this](const PlayerDataEntity&) { return _side == GameplayPlayerType::Player; }};
    DataGroup<OpponentDataEntity, entitybased::LevelComponent> OpponentLevel{
        *this, &PlayerProfileView::UpdatedLevel, ecs::GroupEvent::Added,
        [this](const OpponentDataEntity&) { return _side == GameplayPlayerType::Opponent; }};

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &PlayerProfileView::UpdatedConfig};

private:
    void UpdatedCheckers() { _checkerImage->sprite(Checkers->CheckerSprite); }

    void UpdatedMoveOrder() { _checkerHighlight->Shine(MoveOrder->Player == _side); }

    void UpdatedPipCounter() {
        // The group may be empty after a removal, so it is tested before it is read. The label
        // then goes to 0 and is hidden, and no old count is left for the next match.
        _pipCounter->SetNewValue(PipCounter ? PipCounter->CounterValue : 0);
        _pipCounter->object().SetActive(bool(PipCounter));
    }

    void UpdatedPlayerInfo() {
        ViewId = std::to_string(PlayerInfo->Id);
        _nameLabel->text(PlayerInfo->Name);
        // Keeps the sprite that was there before the first portrait replaced it, and does so only
        // once. Without it, a player who has no avatar would appear with the face of the one
        // before.
        if (!_stranger) _stranger = _avatar->sprite();
        _avatar->sprite(PlayerInfo->Avatar ? PlayerInfo->Avatar : _stranger);
        // A player without a badge gets the image hidden, so that the flag of an earlier one
        // doesn't stay.
        _countryBadge->object().SetActive(PlayerInfo->CounrtyBage != nullptr);
        if (PlayerInfo->CounrtyBage) _countryBadge->sprite(PlayerInfo->CounrtyBage);
    }

    void UpdatedLevel() {
        // The filters let at most one of the two groups fill, depending on the side. As the
        // handler runs when one of them has gained an entity, the other can be read if PlayerLevel
        // is empty.
        const int level = PlayerLevel ? PlayerLevel->Value : OpponentLevel->Value;
        _userLevelLabel->text(std::to_string(level));
    }

    void UpdatedConfig() {
        const bool isPlayer = _side == GameplayPlayerType::Player;
        // Picks one of two feature checks by side and calls it, so each side's statistics can be
        // switched on separately.
        _statistics->SetActive(
            (isPlayer ? IsPlayerGameStatsFeatureEnabled : IsOpponentGameStatsFeatureEnabled)(C().gameInfo()));
    }

    // The scene sets it under "side". The filters above depend on it, so it has to be set before
    // they run; changing it later wouldn't by itself sort the entities anew.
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

const engine::ComponentClass PlayerProfileView::type =
    engine::Describe<PlayerProfileView>("PlayerProfileView",
                                        {{"side", &PlayerProfileView::_side},
                                         {"player-name", &PlayerProfileView::_nameLabel},
                                         {"level", &PlayerProfileView::_userLevelLabel},
                                         {"pips", &PlayerProfileView::_pipCounter},
                                         {"portrait", &PlayerProfileView::_avatar},
                                         {"flag", &PlayerProfileView::_countryBadge},
                                         {"checker", &PlayerProfileView::_checkerImage},
                                         {"turn", &PlayerProfileView::_checkerHighlight},
                                         {"statistics", &PlayerProfileView::_statistics}},
                                        {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
