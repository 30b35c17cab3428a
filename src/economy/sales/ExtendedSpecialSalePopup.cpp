/*
 * Shows the sale of the week as a popup with several offers, and starts the purchase of the one
 * that is clicked. When the popup is shown, FillViewData draws the frame, removes the old offers
 * and copies a template for each item of the sale; DecoySaleItemView then fills the copy. A click
 * brings back the ViewId set there, and BuyOffer finds the offer by it in the current sale. From
 * that click until the view is disabled the wallet is held, so that the balance doesn't move ahead
 * of the collecting.
 */
#include "app/DataGroup.h"
#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Social.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/WalletHolds.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "progression/UserVIType.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/DecoySaleItemView.h"
#include "views/ExtendedSpecialSalePopupView.h"

namespace game {
namespace {

/// From the smallest to the largest.
constexpr const char* packages[] = {"packages/handful",   "packages/pouch", "packages/purse", "packages/jar",
                                    "packages/strongbox", "packages/chest", "packages/cellar"};

engine::SpritePtr Picture(const std::string& name) { return Contexts::sharedInstance().dI().resources()->Load(name); }

// Ranges must be in ascending order, as the search relies on it. The number of bounds not above
// the coins picks the picture: with {100, 500}, 99 coins give index 0, the handful, 100 give 1,
// the pouch, and 500 give 2, the purse. No ranges at all give the handful, and more bounds than
// pictures end at the cellar.
engine::SpritePtr GetCoinPileSprite(const std::vector<std::int64_t>& ranges, std::int64_t coins) {
    const auto pile = static_cast<std::size_t>(std::ranges::upper_bound(ranges, coins) - ranges.begin());
    return Picture(packages[std::min(pile, std::size(packages) - 1)]);
}

/// Until its picture has come.
engine::SpritePtr DefaultPicture(int kind) {
    // The number comes from the server's item, so a value without a case of its own falls to the
    // dice instead of leaving the place empty.
    switch (static_cast<UserVIType>(kind)) {
        case UserVIType::Blessing: return Picture("blessings/clover");
        case UserVIType::Mascot: return Picture("mascots/snail");
        case UserVIType::Cup: return Picture("cups/leather-store");
        default: return Picture("dice/ivory-store");
    }
}

/// One of several offers.
class DecoySaleItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void FillData(const SpecialSaleItem& offer, const SpecialSaleComponent& sale,
                  const std::vector<std::int64_t>& coinRanges) {
        const bool isRolling = sale.Subtype == SpecialSaleSubtype::Rolling;
        // The click handler gets this text back as event.ViewId and compares it with the template
        // ids of the sale, so both sides must write the number in the same way.
        ViewId = std::to_string(offer.TemplateId);
        _crate->Show(offer.IsMainOffer ? sale.BgBoxHugePackImage : sale.BgBoxSmallPackImage);
        const std::int64_t coins = CoinsOf(offer);
        // The amount has no group around it, so the text's own object is switched. The three below
        // have a separate group, which hides their decoration together with the text.
        Show(*_amount, _amount->object(), ToBalanceFormat(coins), coins > 0);
        Show(*_wasText, *_was, ToBalanceFormat(offer.CrossAmount), offer.CrossAmount > 0);
        // A discount of 25 reads "+25%": it tells how much more the player gets, not how much less
        // they pay.
        Show(*_discountText, *_discount, Format("+{0}%", offer.Discount), offer.Discount > 0);
        Show(*_cutText, *_cut, LocalizedPrice(C().social(), offer.PriceCut), offer.PriceCut > 0);
        _price->text(LocalizedPrice(C().social(), offer.Price));
        _coins->object().SetActive(coins > 0);
        // Set before Show, so that the pile fitting the amount is there while the server's picture
        // is on its way.
        _coins->standIn(GetCoinPileSprite(coinRanges, coins));
        _coins->Show(offer.CoinsImageUrl);
        ShowThings(offer);
        // Only a rolling sale has offers that wait for their turn. In other sales the state in the
        // data is ignored and the offer appears unlocked, which agrees with the check in BuyOffer.
        // A template without an animator is left as it is.
        if (auto* animator = object().GetComponent<engine::Animator>())
            animator->SetInt("ItemState", static_cast<int>(isRolling ? offer.State : SpecialSaleState::Unlocked));
    }

private:
    // Coins are either the offer itself or one item of a package. For a package only the first
    // coin item counts, and one without coins gives 0, as does an offer of another type; 0 hides
    // the amount and the pile.
    static std::int64_t CoinsOf(const SpecialSaleItem& offer) {
        if (offer.Type == SpecialSaleItemType::coins) return offer.Amount;
        const auto coins =
            std::ranges::find(offer.PackageItems, SpecialSalePackageCategory::coins, &PackageItem::Category);
        return offer.Type == SpecialSaleItemType::package && coins != offer.PackageItems.end() ? coins->Amount : 0;
    }

    // The text is set even when hidden, so a copy never keeps the sample text of its template.
    static void Show(engine::Text& text, engine::SceneObject& group, const std::string& value, bool isShown) {
        group.SetActive(isShown);
        text.text(value);
    }

    void ShowThings(const SpecialSaleItem& offer) {
        std::vector<PackageItem> things;
        // A single item is brought into the form of a package item, so that the loop below can
        // draw both kinds of offer. Coins of a package are left out here, as they have their own
        // picture and amount.
        if (offer.Type == SpecialSaleItemType::virtualItem)
            things.push_back(
                {offer.Id, offer.Amount, offer.Image, SpecialSalePackageCategory::virtualitem, offer.ItemType});
        if (offer.Type == SpecialSaleItemType::package)
            std::ranges::copy_if(offer.PackageItems, std::back_inserter(things), [](const PackageItem& item) {
                return item.Category == SpecialSalePackageCategory::virtualitem;
            });
        // The places are fixed in the template. If there are more things than places, none is
        // shown rather than a part that would misstate the offer: four things for three places
        // leave all three empty, and the mismatch goes to the log.
        if (things.size() > _things.size()) {
            Log().Error("Count of items doesn't match to item's preset, count of items: {0} in package id: {1}",
                        offer.PackageItems.size(), offer.Id);
            things.clear();
        }
        // The plus stands between coins and things and needs both; it also disappears when the
        // things were dropped above.
        _plus->SetActive(!things.empty() && CoinsOf(offer) > 0);
        for (std::size_t i = 0; i < _things.size(); ++i) {
            // Runs over the places, not the things, so that spare ones are switched off: with two
            // things and three places, the third is hidden and skipped before things[2] could be
            // read.
            _things[i]->SetActive(i < things.size());
            if (i >= things.size()) continue;
            auto* picture = _things[i]->GetComponentInChildren<UrlImage>(true);
            picture->standIn(DefaultPicture(things[i].ItemType));
            picture->Show(things[i].Image);
            _things[i]->GetComponentInChildren<engine::Text>(true)->text(std::to_string(things[i].Amount));
        }
    }

    std::vector<engine::Ref<engine::SceneObject>> _things;
    engine::Ref<UrlImage> _coins, _crate;
    engine::Ref<engine::Text> _amount, _wasText, _discountText, _cutText, _price;
    engine::Ref<engine::SceneObject> _was, _discount, _cut, _plus;
};

/// Several offers side by side. It always shows the sale of the week as that is now.
class ExtendedSpecialSalePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    // Ties the player's wallet to the handler below, which writes the balance into the popup.
    DataGroup<PlayerDataEntity, WalletComponent> Wallet{*this, &ExtendedSpecialSalePopupView::UpdatedPlayerWallet};

    PopupAlias GetPopupAlias() const override { return EconomyPopup::ExtendedSpecialSale; }

private:
    /// What was bought and isn't there yet comes without this popup.
    void ViewDisable() override { ReleaseWallet(C().gameInfo(), WalletHolder::DecoySale); }

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // A request to close changes nothing in the content. The sale may also have ended by the
        // time the popup is shown, so its presence is checked before it is read.
        if (request.Show && C().gameInfo().hasSpecialSale()) FillViewData(C().gameInfo().specialSale());
    }

    void FillViewData(const SpecialSaleComponent& sale) {
        _title->SetActive(!sale.Title.empty());
        _titleText->text(sale.Title);
        _logo->Show(sale.BackgroundLogo);
        _leftTop->Show(sale.BgLeftTopImage);
        _leftBottom->Show(sale.BgLeftBottomImage);
        _rightTop->Show(sale.BgRightTopImage);
        _rightBottom->Show(sale.BgRightBottomImage);
        // Without loaded resources the background keeps the sprite it has.
        if (C().gameResources().hasSpecialSalePopupResources())
            _background->sprite(C().gameResources().specialSalePopupResources().Back);
        // The copies of the last showing hang under the same parent; left there, a second showing
        // would have the offers twice.
        for (engine::SceneObject* offer : _offers->children()) offer->DestroyNow();
        // Without a mapping the list is empty, and GetCoinPileSprite then gives the smallest pile
        // for any amount.
        const std::vector<std::int64_t> ranges = C().gameInfo().hasCoinIconsMapping()
                                                     ? C().gameInfo().coinIconsMapping().CoinsRanges
                                                     : std::vector<std::int64_t>();
        for (const SpecialSaleItem& offer : sale.Items) {
            // Main and ordinary offers differ only in the template. Both must carry a
            // DecoySaleItemView, as the result of GetComponent is used unchecked. The copies keep
            // the order of the sale's items.
            engine::SceneObject& object =
                (offer.IsMainOffer ? _mainOfferTemplate : _offerTemplate)->Copy(_offers.get());
            object.GetComponent<DecoySaleItemView>()->FillData(offer, sale, ranges);
        }
    }

    void UpdatedPlayerWallet() {
        // The group may have no wallet yet, and it must not be dereferenced then.
        if (Wallet) _wallet->text(ToBalanceFormat(Wallet->Coins));
    }

    engine::Ref<engine::SceneObject> _offers, _offerTemplate, _mainOfferTemplate, _title;
    engine::Ref<engine::Text> _titleText, _wallet;
    engine::Ref<engine::Image> _background;
    /// Those of the server; there are none of the game's own.
    engine::Ref<UrlImage> _logo, _leftTop, _leftBottom, _rightTop, _rightBottom;
};

// Ties the names used in the scene to the private fields. A new Ref needs an entry here as well,
// and a changed name must be changed on both sides.
const engine::ComponentClass DecoySaleItemView::type =
    engine::Describe<DecoySaleItemView>("DecoySaleItemView",
                                        {{"plus", &DecoySaleItemView::_plus},
                                         {"things", &DecoySaleItemView::_things},
                                         {"coins", &DecoySaleItemView::_coins},
                                         {"crate", &DecoySaleItemView::_crate},
                                         {"amount", &DecoySaleItemView::_amount},
                                         {"was", &DecoySaleItemView::_was},
                                         {"was-text", &DecoySaleItemView::_wasText},
                                         {"discount", &DecoySaleItemView::_discount},
                                         {"discount-text", &DecoySaleItemView::_discountText},
                                         {"cut", &DecoySaleItemView::_cut},
                                         {"cut-text", &DecoySaleItemView::_cutText},
                                         {"price", &DecoySaleItemView::_price}},
                                        {}, &ViewBase::type);
const engine::ComponentClass ExtendedSpecialSalePopupView::type =
    engine::Describe<ExtendedSpecialSalePopupView>("ExtendedSpecialSalePopupView",
                                                   {{"offers", &ExtendedSpecialSalePopupView::_offers},
                                                    {"offer", &ExtendedSpecialSalePopupView::_offerTemplate},
                                                    {"main-offer", &ExtendedSpecialSalePopupView::_mainOfferTemplate},
                                                    {"title", &ExtendedSpecialSalePopupView::_title},
                                                    {"title-text", &ExtendedSpecialSalePopupView::_titleText},
                                                    {"wallet", &ExtendedSpecialSalePopupView::_wallet},
                                                    {"background", &ExtendedSpecialSalePopupView::_background},
                                                    {"logo", &ExtendedSpecialSalePopupView::_logo},
                                                    {"left-top", &ExtendedSpecialSalePopupView::_leftTop},
                                                    {"left-bottom", &ExtendedSpecialSalePopupView::_leftBottom},
                                                    {"right-top", &ExtendedSpecialSalePopupView::_rightTop},
                                                    {"right-bottom", &ExtendedSpecialSalePopupView::_rightBottom}},
                                                   {}, &PopupView::type);

/// The balance moves when the player collects what was bought.
void BuyOffer(Contexts& contexts, const std::string& templateId) {
    if (!contexts.gameInfo().hasSpecialSale()) return;
    // A copy, so that the offer found in it stays valid until the return even if the calls below
    // change the game info.
    const SpecialSaleComponent sale = contexts.gameInfo().specialSale();
    for (const SpecialSaleItem& offer : sale.Items) {
        // With no match the loop runs out and nothing is bought, as when the sale has been
        // replaced since the offers were drawn.
        if (std::to_string(offer.TemplateId) != templateId) continue;
        // The animator only shows that an offer is locked; the click still arrives, so the order
        // of a rolling sale is kept here.
        if (sale.Subtype == SpecialSaleSubtype::Rolling && offer.State != SpecialSaleState::Unlocked) return;
        // Comes after the checks, so that a refused click holds nothing, and before Buy, so that
        // the hold is in place when the coins arrive. ViewDisable releases it when the popup goes
        // away.
        HoldWallet(contexts.gameInfo(), WalletHolder::DecoySale);
        return Buy(contexts, SpecialSalePurchaseRequest(contexts, offer), true);
    }
}

// One handler serves all the offers, since the event carries the ViewId of the one that was
// clicked.
const ViewInput offerInput(ViewsLookup::DecoySaleItemViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::DecoySaleItemView::Buy,
               [&](const InputEventComponent& event) { BuyOffer(contexts, event.ViewId); });
});
const ViewInput input(ViewsLookup::ExtendedSpecialSalePopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ExtendedSpecialSalePopupView::CloseButton,
               [&] { ClosePopup(contexts.popup(), EconomyPopup::ExtendedSpecialSale); });
});

}  // namespace
}  // namespace game
