/*
 * Fills the search popup: the player's side as data arrives, the opponent's side first with
 * placeholders and then with whatever is known. PopupUpdated resets the opponent's side and
 * UpdatedOpponent writes the found data over it, so the first ends by calling the second. A click
 * on the close button becomes a MatchingClose input entity, to which the view itself reacts by
 * locking the button.
 */
#include "multiplayer/MatchingPopupView.h"

#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "multiplayer/MatchingAnimationController.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/MatchingPopupView.h"

namespace game {

const engine::ComponentClass MatchingPopupView::type = engine::Describe<MatchingPopupView>(
    "MatchingPopupView",
    {{"reel", &MatchingPopupView::_reel},
     {"player-name", &MatchingPopupView::_playerName},
     {"player-level", &MatchingPopupView::_playerLevel},
     {"player-portrait", &MatchingPopupView::_playerPortrait},
     {"opponent-name", &MatchingPopupView::_opponentName},
     {"opponent-level", &MatchingPopupView::_opponentLevel},
     {"opponent-level-frame", &MatchingPopupView::_opponentLevelFrame, engine::Optional},
     {"close", &MatchingPopupView::_closeButton}},
    {}, &PopupView::type);

/// The player can close it until somebody is found.
void MatchingPopupView::ViewEnable() {
    SubscribeEntityWithComponents(
        InputMatcher::MatchingClose(), [this](InputEntity&) { SetCloseButton(false); }, ObserveFlags::DisposeOnDisable);
}

void MatchingPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    PopupView::PopupUpdated(request, popup);
    if (!request.Show) return;
    _opponentName->text("SEARCHING");
    _opponentName->isVerbatim = false;
    _opponentName->alpha(.5f);
    _opponentLevel->text("?");
    if (_opponentLevelFrame) _opponentLevelFrame->SetActive(false);
    _reel->StartFinding();
    SetCloseButton(true);
    // Must come last: the opponent may be known before the popup is updated, and the placeholders
    // above would then hide the name and leave the button open.
    UpdatedOpponent();
}

void MatchingPopupView::UpdatedPlayer() {
    _playerName->text(Player->Name);
    if (Player->Avatar) _playerPortrait->sprite(Player->Avatar);
    if (IsPlayerProfileExist(C().playerData()))
        _playerLevel->text(std::to_string(PlayerProfile(C().playerData()).level().Value));
}

// Runs on removal too, but then resets nothing: the last name and level stay until PopupUpdated
// puts the placeholders back.
void MatchingPopupView::UpdatedOpponent() {
    if (OpponentName) {
        _opponentName->text(OpponentName->Value);
        _opponentName->isVerbatim = true;
        _opponentName->alpha(1);
    }
    if (OpponentLevel) {
        _opponentLevel->text(std::to_string(OpponentLevel->Value));
        if (_opponentLevelFrame) _opponentLevelFrame->SetActive(true);
    }
    if (OpponentName || OpponentLevel) SetCloseButton(false);
    // Name and level may show while the reel still turns: it stops once both Avatar and
    // CounrtyBage are set.
    if (Opponent && Opponent->Avatar && Opponent->CounrtyBage) _reel->StopFinding(Opponent->Avatar);
}

// The component's presence shows or hides the whole button; SetCloseButton only decides whether it
// can be pressed.
void MatchingPopupView::UpdatedCloseButtonEnabled() { _closeButton->object().SetActive(bool{CloseButtonEnabled}); }

void MatchingPopupView::SetCloseButton(bool isInteractable) {
    _closeButton->SetInteractable(isInteractable, isInteractable);
}

static const ViewInput input(ViewsLookup::MatchingPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::MatchingPopupView::CloseButton,
               [&] { contexts.input().CreateEntity().isMatchingClose(true); });
});

}  // namespace game
