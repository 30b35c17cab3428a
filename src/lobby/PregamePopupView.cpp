/*
 * Fills a board's card from its popup entity and, once the player agrees to play, moves on from
 * the card to matching. PopupUpdated draws the board and hands the level info to ShowTerms, which
 * derived cards can override, before the base class handles the request. PlayFromCard stands apart
 * from the view and reads the level info from the popup entity again, so the bet it checks is the
 * one that the card holds.
 */
#include "lobby/PregamePopupView.h"

#include "contexts/Contexts.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/CanPay.h"
#include "gameflow/MatchingFlow.h"
#include "lobby/BoardDescription.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass PregamePopupView::type =
    engine::Describe<PregamePopupView>("PregamePopupView",
                                       {{"board", &PregamePopupView::_boardView},
                                        {"title", &PregamePopupView::_boardNameText},
                                        {"min-bet", &PregamePopupView::_minBetText},
                                        {"price", &PregamePopupView::_priceText},
                                        {"time-title", &PregamePopupView::_secPerMoveTitleText},
                                        {"time", &PregamePopupView::_secPerMoveText},
                                        {"vault-gain", &PregamePopupView::_vaultGainText},
                                        {"vault", &PregamePopupView::_vaultPanel}},
                                       {}, &PopupView::type);

void PregamePopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    // Returning here skips the base class as well, so without a board position this call handles
    // neither showing nor hiding.
    if (!popup.hasDescriptionPopupBoardPosition()) return;
    if (request.Show) {
        ShowBoard(*_boardView, popup);
        if (popup.hasLevelInfo()) ShowTerms(popup.levelInfo());
    }
    // The base class comes last, so the card is already filled when it acts on the request.
    PopupView::PopupUpdated(request, popup);
}

void PregamePopupView::ShowTerms(const LevelInfoComponent& board) {
    _boardNameText->text(board.Name);
    _minBetText->text(ToBalanceFormat(board.Bet));
    _priceText->text(ToBalanceFormat(board.Bet));
    _secPerMoveTitleText->text(board.AgainstTheClock ? "sec. per match" : "sec. per move");
    // The cast drops a fraction of a second: 20.9 becomes 20.
    const auto secondsPerMove = static_cast<int>(board.TimeForMove.totalSeconds());
    _secPerMoveText->text(std::to_string(board.AgainstTheClock ? board.SecondsPerMatch : secondsPerMove));

    const std::int64_t gain = VaultGain(C(), board, board.Bet);
    // A gain of zero or less hides the whole panel, so the text set below doesn't show then.
    _vaultPanel->SetActive(gain > 0);
    _vaultGainText->text(ToBalanceFormat(gain));
}

void PlayFromCard(Contexts& contexts, PopupAlias card, const char* situation) {
    // Only a card on show has an entity to rely on: the pointer below is used without a null
    // check.
    if (!IsShowingNow(contexts.popup(), card)) return;
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), card);
    if (!popup->hasLevelInfo()) return Log().Error("No level info");
    if (!CanPay(contexts, popup->levelInfo().Bet, situation)) return;
    InitiateMatchingFlow(contexts.matching());
    ClosePopup(contexts.popup(), card);
}

}  // namespace game
