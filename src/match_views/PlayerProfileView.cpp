#include "match_views/PlayerProfileView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/GameplayPlayerType.h"
#include "ui/widgets/Light.h"
#include "util/CounterComponent.h"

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
                                         {"turn", &PlayerProfileView::_checkerHighlight},
                                         {"statistics", &PlayerProfileView::_statistics}},
                                        {}, &ReactiveViewBase::type);

void PlayerProfileView::UpdatedCheckers() { _checkerImage->sprite(Checkers->CheckerSprite); }

void PlayerProfileView::UpdatedMoveOrder() { _checkerHighlight->Shine(MoveOrder->Player == _side); }

void PlayerProfileView::UpdatedPipCounter() {
    _pipCounter->SetNewValue(PipCounter ? PipCounter->CounterValue : 0);
    _pipCounter->object().SetActive(bool(PipCounter));
}

void PlayerProfileView::UpdatedPlayerInfo() {
    ViewId = std::to_string(PlayerInfo->Id);
    _nameLabel->text(PlayerInfo->Name);
    if (!_stranger) _stranger = _avatar->sprite();
    _avatar->sprite(PlayerInfo->Avatar ? PlayerInfo->Avatar : _stranger);
    _countryBadge->object().SetActive(PlayerInfo->CounrtyBage != nullptr);
    if (PlayerInfo->CounrtyBage) _countryBadge->sprite(PlayerInfo->CounrtyBage);
}

void PlayerProfileView::UpdatedLevel() {
    const int level = PlayerLevel ? PlayerLevel->Value : OpponentLevel->Value;
    _userLevelLabel->text(std::to_string(level));
}

void PlayerProfileView::UpdatedConfig() {
    const bool isPlayer = _side == GameplayPlayerType::Player;
    _statistics->SetActive(
        (isPlayer ? IsPlayerGameStatsFeatureEnabled : IsOpponentGameStatsFeatureEnabled)(C().gameInfo()));
}

}  // namespace game
