/*
 * Fills the popup that offers a package to a player who is short of coins, and answers its two
 * buttons. The view reads the shortage and the package from the popup entity, the balance from the
 * player data and the pictures from the game resources. Buying closes the popup and sends a
 * purchase request for that package. Closing without buying points to a free spin or bonus
 * instead, if one is waiting, and may also close the pregame popup behind it.
 */
#include "contexts/Contexts.h"
#include "contexts/Ftue.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/MegaBonus.h"
#include "contexts/Popup.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/StoreIdsEnum.h"
#include "economy/store/StorePictures.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ftue/FtueItems.h"
#include "gameflow/StartLevelFeature.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/OutOfCoinsPopupView.h"

namespace game {
namespace {

/// How many coins are missing, and the package that helps.
class OutOfCoinsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::OutOfCoins; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // ShowOffer reads both components without asking again, so with either one absent the
        // texts and pictures stay as they were.
        if (popup.hasNotEnoughCoins() && popup.hasStoreItem()) ShowOffer(popup);
        PopupView::PopupUpdated(request, popup);
    }

    void ShowOffer(const PopupEntity& popup) {
        const StoreItemComponent& offer = popup.storeItem();
        // Worked out from the balance at the time of the update: 5000 required and 3200 owned
        // gives 1800. The title takes the number twice, once formatted and once to choose between
        // coin and coins.
        const std::int64_t missing = popup.notEnoughCoins().CoinsRequired - Coins(C().playerData());
        _title->text(Format("{0} {1:coin|coins}", ToBalanceFormat(missing), missing));
        _amount->text(ToBalanceFormat(offer.Amount));
        _button->text(Format("buy | {0}", LocalizedPrice(C().social(), offer.Price)));
        // One icon in the offer shows the first place, two show both; a third would change nothing
        // here.
        _first->SetActive(offer.Icons.size() > 0);
        _second->SetActive(offer.Icons.size() > 1);
        // Null until the package's pictures have been loaded. The texts are set regardless, and
        // the images keep what they had.
        if (const StoreItemResourcesComponent* pictures = FindStoreItemPictures(C().gameResources(), offer.Id)) {
            _coins->sprite(pictures->StoreIcon);
            _firstThing->sprite(pictures->BonusIcon);
            _secondThing->sprite(pictures->SecondBonusIcon);
        }
    }

    engine::Ref<engine::Text> _title, _amount, _button;
    engine::Ref<engine::Image> _coins, _firstThing, _secondThing;
    engine::Ref<engine::SceneObject> _first, _second;
};

}  // namespace

const engine::ComponentClass OutOfCoinsPopupView::type =
    engine::Describe<OutOfCoinsPopupView>("OutOfCoinsPopupView",
                                          {{"missing", &OutOfCoinsPopupView::_title},
                                           {"amount", &OutOfCoinsPopupView::_amount},
                                           {"button", &OutOfCoinsPopupView::_button},
                                           {"coins", &OutOfCoinsPopupView::_coins},
                                           {"first", &OutOfCoinsPopupView::_first},
                                           {"first-thing", &OutOfCoinsPopupView::_firstThing},
                                           {"second", &OutOfCoinsPopupView::_second},
                                           {"second-thing", &OutOfCoinsPopupView::_secondThing}},
                                          {}, &PopupView::type);

/// The friends' table can be had for less than what was chosen there.
static bool IsBoardTooDear(Contexts& contexts) {
    // The start level may be read only once it is known to exist. A level without an entity counts
    // as affordable, and so does a bet equal to the balance: 500 against 500 is false, 500 against
    // 499 is true.
    if (!contexts.gameFlow().hasStartLevel()) return false;
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), contexts.gameFlow().startLevel().LevelKey);
    return board && board->levelInfo().Bet > Coins(contexts.playerData());
}

/// Whoever wants no package is led to coins that wait for nothing, away from the board that is too dear.
static void ShowFreeCoins(Contexts& contexts) {
    // The wheel goes before the bonus when both are ready. With neither, the function ends here
    // and the pregame popup stays open even if its board costs too much.
    const bool isSpin = IsReadyToSpinTheWheel(contexts.gameInfo());
    if (!isSpin && !contexts.megaBonus().isReadyToCollect()) return;
    ShowFtueItemAgain(contexts.ftue(), isSpin ? FtueActionType::SpinWheelWidget : FtueActionType::CollectButton);
    if (IsBoardTooDear(contexts)) CloseByButton(contexts.popup(), GetPregamePopupAlias(contexts));
}

static const ViewInput input(ViewsLookup::OutOfCoinsPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::OutOfCoinsPopupView::CloseButton, [&] {
        // The hint depends on ClosePopup's result, so a click that closed nothing leads nowhere.
        if (ClosePopup(contexts.popup(), EconomyPopup::OutOfCoins)) ShowFreeCoins(contexts);
    });
    on.OnClick(ViewsLookup::OutOfCoinsPopupView::BuyButton, [&] {
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::OutOfCoins);
        // The package is looked at only after a successful close, and a popup without one just
        // closes. The entity was fetched beforehand because the purchase below still needs its
        // package.
        if (!ClosePopup(contexts.popup(), EconomyPopup::OutOfCoins) || !popup->hasStoreItem()) return;
        Buy(contexts, CoinStorePurchaseRequest(contexts, popup->storeItem(), CoinStoreClickSource::OutOfCoinsRegular,
                                               StoreIdsEnum::MissingCoins));
    });
});

}  // namespace game
