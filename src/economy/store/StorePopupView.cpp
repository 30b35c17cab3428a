/*
 * Draws the coin store popup with its packages and turns clicks into purchases. StorePopupView
 * takes the store and the marked package from the popup entity, hands the sorted packages to a
 * fixed row of item views and picks a pile of coins for each. A feature switch decides between two
 * ways to buy: mark a package and press the big button, or press the button on the package itself.
 * Both end in BuyItem, and the package id travels through the ViewId of the item view.
 */
#include <cmath>

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/store/StorePictures.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/Purchases.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/StorePopupItemView.h"
#include "views/StorePopupView.h"

namespace game {
namespace {

using ImageRef = engine::Ref<engine::Image>;
using ObjectRef = engine::Ref<engine::SceneObject>;
using TextRef = engine::Ref<engine::Text>;

// Splits a number of the form 0xRRGGBB into parts from 0 to 1; bits above the lowest 24 are
// ignored. 0xFF8000 gives 1, about 0.5 and 0.
engine::Color GetColor(int rgb) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255};
}

/// The cents stand smaller and higher.
std::string ToPrice(float amount) {
    // Rounded to whole cents, because a float seldom holds a price exactly: 4.99 is stored
    // slightly lower, and cutting off would give 498 instead of 499. The result then splits into 4
    // and 99, and a lone 5 is written as 05.
    const std::int64_t cents = std::llrint(static_cast<double>(amount) * 100);
    return Format("{0}<size=90%><voffset=0.6em>.{1:D2}</voffset><size=100%>", ToPriceFormat(cents / 100), cents % 100);
}

/// One package of the store; its ViewId is the package's id.
class StorePopupItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void Updated(const StoreComponent& store, const StoreItemComponent& item, const engine::SpritePtr& coins,
                 bool isChecked) {
        // Comes back with each click on this view, where the input handlers below turn it into a
        // number again. It changes as the view is reused for another package.
        ViewId = std::to_string(item.Id);
        _coins->sprite(coins);
        _count->text(ToBalanceFormat(item.Amount));
        _count->color(GetColor(store.CoinsAmountColor));
        for (const TextRef& plus : _pluses) plus->color(GetColor(store.CoinsAmountColor));
        _price->text(ToPrice(GetLocalizedPrice(C().social(), item.Price)));
        _price->color(GetColor(store.PriceColor));
        _currency->text(GetLocalizedCurrency(C().social()));
        _currency->color(GetColor(store.PriceColor));
        // The places follow the package's icons, not the loaded pictures, so a bonus is visible
        // even while its picture is lacking.
        _first->SetActive(item.Icons.size() > 0);
        _second->SetActive(item.Icons.size() > 1);
        const StoreItemResourcesComponent* pictures = FindStoreItemPictures(C().gameResources(), item.Id);
        // Either the pictures as a whole or the single bonus picture may be null; UpdateIcon puts
        // the default in for both cases.
        UpdateIcon(*_firstThing, pictures ? pictures->BonusIcon : nullptr);
        UpdateIcon(*_secondThing, pictures ? pictures->SecondBonusIcon : nullptr);
        // The toggle with its mark and the package's own button exclude each other. The mark stays
        // hidden when packages are sold singly, although the popup still has a selection.
        // StorePopupView hides the big button by the same switch.
        const bool isSoldSingly = IsStoreRectButtonFeatureOn(C().gameInfo());
        _chosen->SetActive(isChecked && !isSoldSingly);
        _toggle->SetActive(!isSoldSingly);
        for (const ObjectRef& part : _buyButton) part->SetActive(isSoldSingly);
    }

private:
    void UpdateIcon(engine::Image& icon, const engine::SpritePtr& picture) {
        icon.sprite(picture ? picture : _defaultBonusIcon);
    }

    TextRef _count, _price, _currency;
    std::vector<TextRef> _pluses;
    ImageRef _coins, _firstThing, _secondThing;
    ObjectRef _first, _second, _chosen, _toggle;
    std::vector<ObjectRef> _buyButton;
    engine::SpritePtr _defaultBonusIcon;
};

/// The packages of coins. One is marked and bought with the big button, or each has a button of its own.
class StorePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::Store; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Packages are redrawn at each update that has a store, since the marked one may have
        // changed.
        if (popup.hasStore()) UpdateItems(popup);
        // Background, lamps and label belong to the store as a whole and are set only by a request
        // to show. OpenStore adds this component after the store, so store() can be read here.
        if (request.Show && popup.hasStorePopup()) {
            _back->sprite(popup.storePopup().PopupBack);
            _lamps->SetActive(popup.store().IsSale);
            _buyButtonLabel->text(popup.store().BtnTitle);
        }
        _buyButton->SetActive(!IsStoreRectButtonFeatureOn(C().gameInfo()));
        PopupView::PopupUpdated(request, popup);
    }

    void UpdateItems(const PopupEntity& popup) {
        const std::vector<StoreItemComponent> items = GetSortedStoreItems(C().gameInfo(), popup);
        // Without a selection this is 0, which marks nothing as long as no package has that id.
        const int marked = popup.hasStorePopupSelection() ? popup.storePopupSelection().SelectedItem : 0;
        // The number of item views is fixed, whatever the server sends. With six views and four
        // packages the last two are hidden; with seven packages the seventh isn't shown.
        for (std::size_t i = 0; i < _items.size(); ++i) {
            _items[i]->object().SetActive(i < items.size());
            if (i < items.size())
                _items[i]->Updated(popup.store(), items[i], CoinsOf(items[i], items), items[i].Id == marked);
        }
    }

    /// The more coins, the larger the pile.
    const engine::SpritePtr& CoinsOf(const StoreItemComponent& item, std::vector<StoreItemComponent> items) const {
        // Sorts its own copy, since the caller still needs the display order. More coins come
        // first; between equal amounts a package with a bonus goes ahead, then the cheaper one,
        // because the price is negated under a descending sort. With 5000 coins at 8 and at 10 and
        // no bonus, the one at 8 goes first. Complete ties keep their display order.
        std::ranges::stable_sort(items, std::greater(), [](const StoreItemComponent& other) {
            return std::tuple(other.Amount, !other.Icons.empty(), -other.Price);
        });
        // Place 0 is the richest package and takes the first picture of the pile.
        const auto rank = std::ranges::find(items, item.Id, &StoreItemComponent::Id) - items.begin();
        return _coins[static_cast<std::size_t>(rank) < _coins.size() ? rank : 0];
    }

    ImageRef _back;
    TextRef _buyButtonLabel;
    ObjectRef _lamps, _buyButton;
    std::vector<engine::Ref<StorePopupItemView>> _items;
    /// The largest first.
    std::vector<engine::SpritePtr> _coins;
};

}  // namespace

const engine::ComponentClass StorePopupItemView::type =
    engine::Describe<StorePopupItemView>("StorePopupItemView",
                                         {{"count", &StorePopupItemView::_count},
                                          {"price", &StorePopupItemView::_price},
                                          {"currency", &StorePopupItemView::_currency},
                                          {"coins", &StorePopupItemView::_coins},
                                          {"first", &StorePopupItemView::_first},
                                          {"first-thing", &StorePopupItemView::_firstThing},
                                          {"second", &StorePopupItemView::_second},
                                          {"second-thing", &StorePopupItemView::_secondThing},
                                          {"pluses", &StorePopupItemView::_pluses},
                                          {"default-thing", &StorePopupItemView::_defaultBonusIcon},
                                          {"chosen", &StorePopupItemView::_chosen},
                                          {"toggle", &StorePopupItemView::_toggle},
                                          {"buy-button", &StorePopupItemView::_buyButton}},
                                         {}, &ViewBase::type);

const engine::ComponentClass StorePopupView::type =
    engine::Describe<StorePopupView>("StorePopupView",
                                     {{"back", &StorePopupView::_back},
                                      {"lamps", &StorePopupView::_lamps},
                                      {"items", &StorePopupView::_items},
                                      {"coins", &StorePopupView::_coins},
                                      {"buy-button", &StorePopupView::_buyButton},
                                      {"buy-label", &StorePopupView::_buyButtonLabel}},
                                     {}, &PopupView::type);

/// The popup stays open for a package that is gone.
static void BuyItem(Contexts& contexts, const PopupEntity& popup, int id) {
    // Searches the packages the game knows now, not those from the time the popup opened, because
    // an update may have replaced them in between.
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::StoreItem()).entities()) {
        if (entity.storeItem().Id != id) continue;
        // The source was remembered when the store was asked for, while the store id comes from
        // the popup's own copy and so names the store the player was looking at.
        const std::string source = contexts.gameInfo().coinsStoreSource().Source;
        Buy(contexts, CoinStorePurchaseRequest(contexts, entity.storeItem(), source, std::to_string(popup.store().Id)));
        // Closing comes last, as the purchase request still reads the store from the popup.
        ClosePopup(contexts.popup(), EconomyPopup::Store);
        return;
    }
    Log().Error("Can't find item with id {0} to buy it!", id);
}

static const ViewInput popupInput(ViewsLookup::StorePopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::StorePopupView::Buy, [&] {
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::Store);
        // The selection is there from the opening on, first as the default package and later as
        // whatever the player marked.
        if (popup) BuyItem(contexts, *popup, popup->storePopupSelection().SelectedItem);
    });
    on.OnClick(ViewsLookup::StorePopupView::Close, [&] { CloseByButton(contexts.popup(), EconomyPopup::Store); });
});

static const ViewInput itemInput(ViewsLookup::StorePopupItemViewName, [](Contexts& contexts,
                                                                         HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::StorePopupItemView::BuyItem, [&](const InputEventComponent& touch) {
        // An empty id has to be turned away first, since std::stoi throws on it. The popup must be
        // showing or pending, because its entity is used below without a null check.
        if (touch.ViewId.empty() || !IsShowingNowOrPending(contexts.popup(), EconomyPopup::Store)) return;
        BuyItem(contexts, *GetPopupEntity(contexts.popup(), EconomyPopup::Store), std::stoi(touch.ViewId));
    });
    on.OnClick(ViewsLookup::StorePopupItemView::Checker, [&](const InputEventComponent& touch) {
        PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::Store);
        if (touch.ViewId.empty() || !popup) return;
        // Only moves the selection and buys nothing. The flag reports the change, and the visible
        // mark follows when UpdateItems next compares the ids.
        popup->ReplaceStorePopupSelection(std::stoi(touch.ViewId));
        popup->isPopupUpdated(true);
    });
});

}  // namespace game
