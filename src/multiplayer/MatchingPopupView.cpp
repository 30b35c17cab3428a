#include "multiplayer/MatchingPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "multiplayer/MatchingAnimationController.h"
#include "ui/input/ButtonInput.h"

namespace game {

const engine::ComponentClass MatchingPopupView::type =
    engine::Describe<MatchingPopupView>("MatchingPopupView",
                                        {{"reel", &MatchingPopupView::_reel},
                                         {"player-name", &MatchingPopupView::_playerName},
                                         {"player-level", &MatchingPopupView::_playerLevel},
                                         {"player-portrait", &MatchingPopupView::_playerPortrait},
                                         {"opponent-name", &MatchingPopupView::_opponentName},
                                         {"opponent-level", &MatchingPopupView::_opponentLevel},
                                         {"opponent-level-frame", &MatchingPopupView::_opponentLevelFrame},
                                         {"close", &MatchingPopupView::_closeButton}},
                                        {}, &PopupView::type);

void MatchingPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    PopupView::PopupUpdated(request, popup);
    if (!request.Show) return;
    _opponentName->text("SEARCHING");
    _opponentName->alpha(.5f);
    _opponentLevelFrame->SetActive(false);
    _reel->StartFinding();
    SetCloseButton(true);
    Follow();
}

void MatchingPopupView::Follow() {
    SubscribeEntityWithComponents(
        GameInfoMatcher::PlayerInfo(), [this](GameInfoEntity& entity) { ShowPlayer(entity); },
        ObserveFlags::DisposeOnDisable);
    for (const auto& known : {OpponentDataMatcher::Name(), OpponentDataMatcher::Level()})
        SubscribeEntityWithComponents(
            known, [this](OpponentDataEntity& opponent) { ShowOpponent(opponent); }, ObserveFlags::DisposeOnDisable);
    SubscribeEntityWithComponents(
        InputMatcher::MatchingClose(), [this](InputEntity&) { SetCloseButton(false); }, ObserveFlags::DisposeOnDisable);
    SubscribeEntitiesWithComponents(
        GameInfoMatcher::MatchingCloseButtonEnabled(),
        [this](const auto& group) { _closeButton->object().SetActive(group.count() > 0); },
        ObserveFlags::DisposeOnDisable);
}

void MatchingPopupView::ShowPlayer(const GameInfoEntity& entity) {
    const PlayerInfoComponent& player = entity.playerInfo();
    if (player.Type == GameplayPlayerType::Opponent) {
        if (player.Avatar && player.CounrtyBage) _reel->StopFinding(player.Avatar);
        return;
    }
    _playerName->text(player.Name);
    if (player.Avatar) _playerPortrait->sprite(player.Avatar);
    if (IsPlayerProfileExist(C().playerData()))
        _playerLevel->text(std::to_string(PlayerProfile(C().playerData()).level().Value));
}

void MatchingPopupView::ShowOpponent(const OpponentDataEntity& opponent) {
    if (opponent.hasName()) {
        _opponentName->text(opponent.name().Value);
        _opponentName->alpha(1);
    }
    if (opponent.hasLevel()) {
        _opponentLevel->text(std::to_string(opponent.level().Value));
        _opponentLevelFrame->SetActive(true);
    }
    SetCloseButton(false);
}

void MatchingPopupView::SetCloseButton(bool isInteractable) {
    _closeButton->SetInteractable(isInteractable, isInteractable);
}

HandleMatchingPopupViewInputSystem::HandleMatchingPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::MatchingPopupViewName) {
    OnClick(ViewsLookup::MatchingPopupView::CloseButton,
            [&] { contexts.input().CreateEntity().isMatchingClose(true); });
}

}  // namespace game
