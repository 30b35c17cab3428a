/*
 * Fills the popups that announce a jackpot win. When a popup is updated, the base view looks for
 * the winner data on the popup entity and passes it to a virtual Show, so the derived view can run
 * the base's Show and then add the winner's name and portrait.
 */
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "contexts/private/JackpotWinnerPopupResources.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "popups/LobbyPopup.h"
#include "popups/views/PopupView.h"
#include "util/Numbers.h"

/// Who has won a jackpot. They go by themselves.
namespace game {
namespace {

class YouWonJackpotPopupView : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::YouWonJackpotPopup; }

protected:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The texts are set before PopupView handles the request. A popup entity without winner
        // data leaves them as they were.
        if (const auto* win = popup.Find<JackpotWinnerPopupResourcesComponent>()) Show(*win);
        PopupView::PopupUpdated(request, popup);
    }
    virtual void Show(const JackpotWinnerPopupResourcesComponent& win) {
        _amount->text(ToBalanceFormat(win.Amount));
        _boardName->text("On " + win.BoardName);
    }

private:
    engine::Ref<engine::Text> _amount, _boardName;
};

class JackpotWinnerPopupView final : public YouWonJackpotPopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::JackpotWinnerPopup; }

private:
    void Show(const JackpotWinnerPopupResourcesComponent& win) override {
        YouWonJackpotPopupView::Show(win);
        _name->text(win.WinnerName + " won");
        // A winner without an avatar gets the mouse portrait, so the icon doesn't keep the picture
        // of an earlier winner.
        _icon->sprite(win.Avatar ? win.Avatar : engine::Sprite::Find("portraits/mouse"));
    }

    engine::Ref<engine::Text> _name;
    engine::Ref<engine::Image> _icon;
};

}  // namespace

const engine::ComponentClass YouWonJackpotPopupView::type = engine::Describe<YouWonJackpotPopupView>(
    "YouWonJackpotPopupView",
    {{"amount", &YouWonJackpotPopupView::_amount}, {"board-name", &YouWonJackpotPopupView::_boardName}}, {},
    &PopupView::type);
// The amount and the board name are private to the base and bound in its own description, so only
// the two added fields stand here.
const engine::ComponentClass JackpotWinnerPopupView::type = engine::Describe<JackpotWinnerPopupView>(
    "JackpotWinnerPopupView",
    {{"player-name", &JackpotWinnerPopupView::_name}, {"icon", &JackpotWinnerPopupView::_icon}}, {},
    &YouWonJackpotPopupView::type);

}  // namespace game
