#include "match_views/PlayerProfileView.h"

#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

const engine::ComponentClass PlayerProfileView::type =
    engine::Describe<PlayerProfileView>("PlayerProfileView",
                                        {{"side", &PlayerProfileView::_side},
                                         {"player-name", &PlayerProfileView::_nameLabel},
                                         {"level", &PlayerProfileView::_userLevelLabel},
                                         {"pips", &PlayerProfileView::_pipCounter},
                                         {"portrait", &PlayerProfileView::_avatar},
                                         {"flag", &PlayerProfileView::_countryBadge},
                                         {"checker", &PlayerProfileView::_checkerImage},
                                         {"turn", &PlayerProfileView::_checkerHighlight}},
                                        {}, &ReactiveViewBase::type);

void PlayerProfileView::ViewEnable() {
    constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
    SubscribeEntityWithComponents(
        GameResourcesMatcher::CheckersResources(),
        [this](GameResourcesEntity& entity) {
            const CheckersResourcesComponent& checkers = entity.checkersResources();
            if (checkers.GameplayPlayerType == _side) _checkerImage->sprite(checkers.CheckerSprite);
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::MoveOrder(),
        [this](GameplayEntity& entity) { _checkerHighlight->SetActive(entity.moveOrder().Player == _side); },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameplayMatcher::PipCounter(),
        [this](GameplayEntity& entity) {
            if (entity.pipCounter().GameplayPlayerType == _side)
                _pipCounter->text("<b>" + std::to_string(entity.pipCounter().CounterValue) + "</b> pips");
        },
        whileEnabled);
    SubscribeEntityWithComponents(
        GameInfoMatcher::PlayerInfo(), [this](GameInfoEntity& entity) { UpdatedPlayerInfo(entity.playerInfo()); },
        whileEnabled);
    const auto showLevel = [this](const auto& profile) {
        _userLevelLabel->text(std::to_string(profile.level().Value));
    };
    if (_side == GameplayPlayerType::Opponent)
        SubscribeEntityWithComponents(OpponentDataMatcher::Level(), showLevel, whileEnabled);
    else
        SubscribeEntityWithComponents(PlayerDataMatcher::Level(), showLevel, whileEnabled);
}

void PlayerProfileView::UpdatedPlayerInfo(const PlayerInfoComponent& player) {
    if (player.Type != _side) return;
    ViewId = std::to_string(player.Id);
    _nameLabel->text(player.Name);
    if (player.Avatar) _avatar->sprite(player.Avatar);
    _countryBadge->object().SetActive(player.CounrtyBage != nullptr);
    if (player.CounrtyBage) _countryBadge->sprite(player.CounrtyBage);
}

}  // namespace game
