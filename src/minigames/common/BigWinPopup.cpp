/*
 * Fills the big win popup from the BigWinInfo on its popup entity and closes it on a click. When a
 * request shows the popup, the view sets header and amount and leaves one of two buttons active:
 * collect, or continue at a blackjack table of the challenge. Each button goes through Close, and
 * continue also raises a flag in the blackjack casino context once the popup has really been
 * closed.
 */
#include "contexts/BlackjackCasino.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "minigames/casino/CasinoTable.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/BigWinPopupView.h"

namespace game {
namespace {

const char* HeaderOf(BigWinType type) {
    switch (type) {
        case BigWinType::Blackjack:
        case BigWinType::BlackjackCasino: return "Blackjack";
        case BigWinType::BlackJack21Points: return "Win by 21";
        case BigWinType::Straight: return "Right on the number";
        case BigWinType::BigWin: break;
    }
    // Serves BigWin, and also a value that none of the cases names, so the header is never null.
    return "Big win";
}

/// A great win at any of the small games, or in the Card Room.
class BigWinPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::BigWin; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Without the info, header, amount and buttons stay as they were. HolRound, for one, adds
        // it only after OpenPopup has returned the entity.
        if (request.Show && popup.hasBigWinInfo()) {
            _popupHeader->text(HeaderOf(popup.bigWinInfo().Type));
            _amount->text(ToBalanceFormat(popup.bigWinInfo().Amount));
            // From a table of the challenge the player goes on along its road.
            const bool goesOn = IsIn(C().gameFlow(), GameState::BlackJack) && IsInChallengeLocation(C());
            _collectButton->SetActive(!goesOn);
            _continueButton->SetActive(goesOn);
        }
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Text> _popupHeader, _amount;
    engine::Ref<engine::SceneObject> _collectButton, _continueButton;
};

const engine::ComponentClass BigWinPopupView::type =
    engine::Describe<BigWinPopupView>("BigWinPopupView",
                                      {{"header", &BigWinPopupView::_popupHeader},
                                       {"amount", &BigWinPopupView::_amount},
                                       {"collect", &BigWinPopupView::_collectButton},
                                       {"continue", &BigWinPopupView::_continueButton}},
                                      {}, &PopupView::type);

}  // namespace

static bool Close(Contexts& contexts) {
    // The popup is asked to close only while it is showing. A click that comes after that yields
    // false, and so the continue button can't raise its flag without a popup that it closed.
    return IsShowingNow(contexts.popup(), MinigamesPopup::BigWin) &&
           ClosePopup(contexts.popup(), MinigamesPopup::BigWin);
}

static const ViewInput input(ViewsLookup::BigWinPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BigWinPopupView;
    on.OnClick(CloseButton, [&] { Close(contexts); });
    on.OnClick(CollectButton, [&] { Close(contexts); });
    on.OnClick(ContinueButton, [&] {
        if (Close(contexts)) contexts.blackjackCasino().isReadyToExitBlackjackChallenge(true);
    });
});

}  // namespace game
