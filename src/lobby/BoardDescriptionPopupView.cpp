#include "lobby/BoardDescriptionPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/CanPay.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Profiles.h"
#include "lobby/BoardDescription.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "util/OutOfCoinsCaseEnum.h"

namespace game {

const engine::ComponentClass BoardDescriptionPopupView::type =
    engine::Describe<BoardDescriptionPopupView>("BoardDescriptionPopupView",
                                                {{"board", &BoardDescriptionPopupView::_boardView},
                                                 {"title", &BoardDescriptionPopupView::_boardNameText},
                                                 {"description", &BoardDescriptionPopupView::_boardDescriptionText},
                                                 {"min-bet", &BoardDescriptionPopupView::_minBetText},
                                                 {"max-bet", &BoardDescriptionPopupView::_maxBetText},
                                                 {"price", &BoardDescriptionPopupView::_priceText},
                                                 {"time-title", &BoardDescriptionPopupView::_secPerMoveTitleText},
                                                 {"time", &BoardDescriptionPopupView::_secPerMoveText},
                                                 {"vault-gain", &BoardDescriptionPopupView::_vaultGainText},
                                                 {"custom", &BoardDescriptionPopupView::_customPositionPanel},
                                                 {"jacoby", &BoardDescriptionPopupView::_jacobyPanel},
                                                 {"checkers", &BoardDescriptionPopupView::_checkersMultiplierPanel},
                                                 {"vault", &BoardDescriptionPopupView::_vaultPanel}},
                                                {}, &PopupView::type);

void BoardDescriptionPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    if (!popup.hasDescriptionPopupBoardPosition()) return;
    if (request.Show) {
        ShowBoard(*_boardView, popup);
        _customPositionPanel->SetActive(popup.hasLevelInfoCustomSettings());
        if (popup.hasLevelInfo()) ShowTerms(popup.levelInfo());
    }
    PopupView::PopupUpdated(request, popup);
}

void BoardDescriptionPopupView::ShowTerms(const LevelInfoComponent& board) {
    _boardNameText->text(board.Name);
    _boardDescriptionText->text(board.Description);
    _boardDescriptionText->object().SetActive(!board.Description.empty());
    _minBetText->text(ToBalanceFormat(board.Bet));
    _priceText->text(ToBalanceFormat(board.Bet));
    _maxBetText->text(ToBalanceFormat(board.MaxBet));
    _secPerMoveTitleText->text(board.AgainstTheClock ? "sec. per match" : "sec. per move");
    const auto secondsPerMove = static_cast<int>(board.TimeForMove.totalSeconds());
    _secPerMoveText->text(std::to_string(board.AgainstTheClock ? board.SecondsPerMatch : secondsPerMove));
    _jacobyPanel->SetActive(board.IsJacobyRule);
    _checkersMultiplierPanel->SetActive(IsCheckerFeatureOn(C().gameInfo()));

    const std::int64_t gain = VaultGain(C(), board, board.Bet);
    _vaultPanel->SetActive(gain > 0);
    _vaultGainText->text(ToBalanceFormat(gain));
}

static void Play(Contexts& contexts) {
    if (!IsShowingNow(contexts.popup(), PopupAlias::BoardDescriptionPopup)) return;
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), PopupAlias::BoardDescriptionPopup);
    if (!popup->hasLevelInfo()) return Log().Error("No level info");
    const char* situation = IsIn(contexts.gameFlow(), GameState::Challenge) ? OutOfCoinsCaseEnum::ChallengePregame
                                                                            : OutOfCoinsCaseEnum::RegularPregame;
    if (!CanPay(contexts, popup->levelInfo().Bet, situation)) return;
    InitiateMatchingFlow(contexts.matching());
    ClosePopup(contexts.popup(), PopupAlias::BoardDescriptionPopup);
}

static const ViewInput input(ViewsLookup::BoardDescriptionPopupViewName, [](Contexts& contexts,
                                                                            HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::BoardDescriptionPopupView::CloseButton,
               [&] { ClosePopup(contexts.popup(), PopupAlias::BoardDescriptionPopup, {}, true); });
    on.OnClick(ViewsLookup::BoardDescriptionPopupView::PlayButton, [&] { Play(contexts); });
});

}  // namespace game
