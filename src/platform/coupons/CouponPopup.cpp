/*
 * Shows one coupon in a popup and cashes it in. The view holds back until the popup entity carries
 * both the coupon's data and its pictures, then fills in its texts and images. A tap on either
 * button ends in Leave, which decides from the coupon's state whether to collect it or just to
 * close. Collecting asks the server, closes the popup whatever the outcome, and may take the
 * player straight to a board.
 */
#include "backend/http/IRequestManager.h"
#include "backend/requests/CouponCollectRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "popups/Bubbles.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/CouponPopupView.h"

namespace game {
namespace {

class CouponPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::Coupon; }

private:
    /// There is nothing to see before the pictures have come.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Returning early skips the base class too, so a popup that lacks its data or pictures
        // isn't shown half filled. A request to hide goes to the base class without these checks.
        if (request.Show) {
            if (!popup.hasCouponInfo() || !popup.hasCouponResource()) return;
            Show(popup.couponInfo(), popup.couponResource());
        }
        PopupView::PopupUpdated(request, popup);
    }

    void Show(const CouponInfoComponent& coupon, const CouponResourceComponent& pictures) {
        // Without a background of its own the coupon keeps the picture that the view already has.
        if (pictures.BackgroundSprite) _background->sprite(pictures.BackgroundSprite);
        _title->text(coupon.TitleText);
        _description->text(coupon.DescriptionText);
        _button->text(coupon.ButtonText);
        _itemText->text(coupon.ItemText);
        _amount->text(std::to_string(coupon.Amount));
        _item->sprite(pictures.ItemSprite);
        // The prize is shown in one way at most. A new coupon with a picture shows the picture; a
        // new one without, say with an Amount of 500, shows the item text and "500"; one that
        // isn't new shows neither, and _oops appears instead.
        _item->object().SetActive(coupon.IsNew && pictures.ItemSprite);
        _itemText->object().SetActive(coupon.IsNew && !pictures.ItemSprite);
        _amount->object().SetActive(coupon.IsNew && !pictures.ItemSprite);
        _oops->SetActive(!coupon.IsNew);
    }

    engine::Ref<engine::Image> _background, _item;
    engine::Ref<engine::Text> _title, _description, _button, _itemText, _amount;
    engine::Ref<engine::SceneObject> _oops;
};

const engine::ComponentClass CouponPopupView::type =
    engine::Describe<CouponPopupView>("CouponPopupView",
                                      {{"background", &CouponPopupView::_background},
                                       {"item", &CouponPopupView::_item},
                                       {"title", &CouponPopupView::_title},
                                       {"description", &CouponPopupView::_description},
                                       {"button", &CouponPopupView::_button},
                                       {"item-text", &CouponPopupView::_itemText},
                                       {"amount", &CouponPopupView::_amount},
                                       {"oops", &CouponPopupView::_oops}},
                                      {}, &PopupView::type);

/// One for a place leads there at once.
void Collect(Contexts& contexts, const std::string& coupon) {
    // The id is copied, because Leave passes a string that lives in the popup entity, and the
    // popup is closed here before the id is used.
    const auto onAnswer = [&contexts, coupon](const Request<CouponCollectRequest>& answered) {
        ShowWaiting(contexts.popup(), false);
        ClosePopup(contexts.popup(), PlatformPopup::Coupon);
        if (answered.isRefused()) return ShowInfoBubble(contexts.popup(), "This coupon isn't valid.");
        // For text that is empty or no number atoi gives 0, which counts as no place: the popup is
        // closed and nothing more happens. With "12" the game is sent to board 12 along with the
        // coupon's id, and the featured queue is ended.
        const int board = std::atoi(answered.Response.LocationIndex.c_str());
        if (!board) return;
        contexts.gameFlow().ReplacePlayBoardAction(board, false, coupon);
        ForceFinishQueue(contexts.featured());
    };
    const auto onFailure = [&contexts](std::exception_ptr) {
        ShowWaiting(contexts.popup(), false);
        ClosePopup(contexts.popup(), PlatformPopup::Coupon);
        // The server may have taken the coupon all the same.
        ShowInfoBubble(contexts.popup(), "No answer yet. Please look again in a minute.");
    };
    // Comes before the request, since both callbacks begin by taking it down.
    ShowWaiting(contexts.popup(), true);
    CouponCollectRequest request;
    request.CpnId = coupon;
    contexts.dI().requestManager()->Send(std::move(request)).Timeout(SecondsToWait)(onAnswer, onFailure).Forget();
}

/// Nobody loses coins by closing the popup.
void Leave(Contexts& contexts, bool byCloseButton) {
    const PopupEntity* popup = GetPopupEntity(contexts.popup(), PlatformPopup::Coupon);
    if (!popup) return;
    const bool isNew = popup->hasCouponInfo() && popup->couponInfo().IsNew;
    // For a new coupon the action button collects, whatever the type. The close button collects a
    // CoinsItem, but leaves a new Location coupon uncollected, so closing doesn't drag the player
    // to a board. A coupon that isn't new, or whose data are missing, is closed by either button.
    if (isNew && (!byCloseButton || popup->couponInfo().Type == CouponType::CoinsItem))
        Collect(contexts, popup->couponInfo().Id);
    else
        ClosePopup(contexts.popup(), PlatformPopup::Coupon);
}

// The flag is all that tells the two buttons apart in Leave.
const ViewInput input(ViewsLookup::CouponPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::CouponPopupView::ActionButton, [&] { Leave(contexts, false); });
    on.OnClick(ViewsLookup::CouponPopupView::CloseButton, [&] { Leave(contexts, true); });
});

}  // namespace
}  // namespace game
