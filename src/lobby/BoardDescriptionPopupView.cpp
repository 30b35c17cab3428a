/*
 * Shows the rules of a board on top of what PregamePopupView shows, and handles the clicks on the
 * popup's buttons. The panel for custom positions follows the popup entity, the other texts and
 * panels follow the level info, and the base class does its part in both steps.
 */
#include "lobby/BoardDescriptionPopupView.h"

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/BoardDescriptionPopupView.h"

namespace game {

// Ties each name to the field that it fills. The type of PregamePopupView at the end links this
// description to that of the base class.
const engine::ComponentClass BoardDescriptionPopupView::type =
    engine::Describe<BoardDescriptionPopupView>("BoardDescriptionPopupView",
                                                {{"description", &BoardDescriptionPopupView::_boardDescriptionText},
                                                 {"max-bet", &BoardDescriptionPopupView::_maxBetText},
                                                 {"custom", &BoardDescriptionPopupView::_customPositionPanel},
                                                 {"jacoby", &BoardDescriptionPopupView::_jacobyPanel},
                                                 {"checkers", &BoardDescriptionPopupView::_checkersMultiplierPanel}},
                                                {}, &PregamePopupView::type);

void BoardDescriptionPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    // Set here and not in ShowTerms, because the custom settings are a component of the popup and
    // not part of the level info that ShowTerms gets.
    _customPositionPanel->SetActive(popup.hasLevelInfoCustomSettings());
    PregamePopupView::PopupUpdated(request, popup);
}

void BoardDescriptionPopupView::ShowTerms(const LevelInfoComponent& board) {
    PregamePopupView::ShowTerms(board);
    _boardDescriptionText->text(board.Description);
    // The whole object is switched off for an empty description, and on again when the next board
    // has one.
    _boardDescriptionText->object().SetActive(!board.Description.empty());
    _maxBetText->text(ToBalanceFormat(board.MaxBet));
    _jacobyPanel->SetActive(board.IsJacobyRule);
    // Depends on the feature switch alone, not on the board.
    _checkersMultiplierPanel->SetActive(IsCheckerFeatureOn(C().gameInfo()));
}

// Nothing refers to this object by name: constructing it is what hands over the click handlers, so
// it must stay even though it looks unused.
static const ViewInput input(ViewsLookup::BoardDescriptionPopupViewName, [](Contexts& contexts,
                                                                            HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::BoardDescriptionPopupView::CloseButton,
               [&] { CloseByButton(contexts.popup(), LobbyPopup::BoardDescriptionPopup); });
    on.OnClick(ViewsLookup::BoardDescriptionPopupView::PlayButton, [&] {
        // Asked at the moment of the click, so the same button reports ChallengePregame in a
        // challenge and RegularPregame elsewhere.
        const bool isInChallenge = IsIn(contexts.gameFlow(), GameState::Challenge);
        PlayFromCard(contexts, LobbyPopup::BoardDescriptionPopup,
                     isInChallenge ? OutOfCoinsCaseEnum::ChallengePregame : OutOfCoinsCaseEnum::RegularPregame);
    });
});

}  // namespace game
