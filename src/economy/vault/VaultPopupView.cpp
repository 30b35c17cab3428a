/*
 * Draws the vault popup from the shared data and starts the purchase when its button is clicked.
 * Changes of the vault, its time, the last chance or the info flag all lead to ShowVault, which
 * sets every part anew. A paid vault interrupts this: PopupUpdated starts the opening animation,
 * and ShowVault holds still until VaultPopupStartNewProgress lets the next vault in. Clicks don't
 * touch the view; they change popup requests, flags and purchases, and the view follows those.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/VaultCoinsLevelType.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/vault/Vault.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameinfo/WalletHolds.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/VaultPopupView.h"

namespace game {
namespace {

/// What lies in the vault, how it fills, and what it costs to open it. Then its coins fly to the purse, and the next
/// one stands there.
class VaultPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayerDataEntity, VaultInfoComponent> Vault{*this, &VaultPopupView::ShowVault};
    // For this group and the next two, absence has a meaning as well: no timer, no last chance, no
    // info page. So removal has to redraw the popup too.
    DataGroup<PlayerDataEntity, TimeToVaultExpireComponent> Time{*this, &VaultPopupView::ShowVault, AddedOrRemoved};
    DataGroup<PlayerDataEntity, VaultLastChanceComponent> LastChance{*this, &VaultPopupView::ShowVault, AddedOrRemoved};
    DataGroup<GameFlowEntity, VaultInfoIsShownComponent> Info{*this, &VaultPopupView::ShowVault, AddedOrRemoved};
    DataGroup<GameResourcesEntity, VaultAssetsComponent> Assets{*this, &VaultPopupView::ShowAssets};

    PopupAlias GetPopupAlias() const override { return EconomyPopup::VaultPopup; }

private:
    // Opening lasts from the bought mark until VaultPopupStartNewProgress, WellDone from there
    // until the view is disabled. In between, new data doesn't change the look.
    enum class Look { Usual, Opening, WellDone };

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (!request.Show || !popup.isVaultBoughtPopup()) return;
        // Taken off at once, so that another update of the same popup doesn't start the opening
        // again.
        popup.isVaultBoughtPopup(false);
        _look = Look::Opening;
        // The info page would hide the main part, whose animation is about to play.
        _infoButton->SetActive(false);
        _main->SetTrigger("WellDoneState");
    }

    // The view can be shown again later, so it goes back to the usual look and stops coins that
    // are still flying.
    void ViewDisable() override {
        _look = Look::Usual;
        _coins->Cancel();
    }

    /// While it is opened, the next one has to wait.
    void ShowVault() {
        // The next vault may arrive during the opening. Drawing it now would change the amount and
        // the bar in the middle of the animation.
        if (!Vault || _look == Look::Opening) return;
        const auto& vault = Vault.Get<VaultInfoComponent>();
        const bool isWellDone = _look == Look::WellDone;
        _title->text(isWellDone ? "Well done" : IsFull(vault) ? "Your vault \n is full" : "Your vault \n contains");
        // Only said after an opening, and only if the next vault really has something in it.
        _description->text(isWellDone && vault.Progress > 0 ? "Your next vault contains\nsome coins on the house" : "");
        _amount->text(ToBalanceFormat(vault.Progress));
        // At most two decimals: 1 of 3 reads 33.33%, and 3 of 4 reads 75%.
        _percent->text(Format("{0:0.##}%", VaultFill(vault) * 100));
        const std::string price = LocalizedPrice(C().social(), vault.Price);
        _price->text("OPEN FOR " + price);
        // With 300 of 400 coins the vault can be opened only in the last chance, with 400 of 400
        // at any time. An empty one can't be opened even then.
        const bool canOpen = vault.Progress > 0 && (IsFull(vault) || LastChance);
        _open->SetActive(canOpen);
        _filling->object().SetActive(!canOpen);
        _filling->text(Format("When it is full, you can\nopen it for {0}.", price));
        _bar->value(VaultFill(vault));
        // In the last chance the time is up, so the timer would only read "0s".
        _timer->SetActive(Time && !LastChance);
        if (Time) _timeText->text(VaultTime(Time.Get<TimeToVaultExpireComponent>()));
        _lastChance->SetActive(canOpen && LastChance);
        _main->object().SetActive(!Info);
        _info->SetActive(bool{Info});
        _infoButton->SetActive(!Info);
        // A vault that is ready to be opened stands behind its shut door, and so does the info
        // page. Otherwise the coins can be seen.
        ShowDoor(canOpen || Info);
    }

    // Shows either the door or exactly one picture of the coins. A fill of 0 has no coins,
    // anything up to and including 0.5 has few, and 0.51 has many. It reads the vault, so there
    // must be one.
    void ShowDoor(bool isShut) {
        constexpr float manyCoins = .5f;
        const float fill = VaultFill(Vault.Get<VaultInfoComponent>());
        const auto level = fill == 0          ? VaultCoinsLevelType::NoCoins
                           : fill > manyCoins ? VaultCoinsLevelType::ManyCoins
                                              : VaultCoinsLevelType::FewCoins;
        // The level is used as an index, so the order of the pictures in the scene decides which
        // one appears.
        for (std::size_t i = 0; i < _levels.size(); ++i)
            _levels[i]->object().SetActive(!isShut && i == static_cast<std::size_t>(level));
        _door->SetActive(isShut);
    }

    void ShowAssets() {
        const auto show = [](engine::Image& image, const engine::SpritePtr& picture) {
            // Without a picture from the server, the one that is already there stays.
            if (picture) image.sprite(picture);
        };
        // The background has no such fallback: without a picture it is hidden.
        _back->object().SetActive(bool{Assets->Background});
        show(*_back, Assets->Background);
        show(*_levels[static_cast<std::size_t>(VaultCoinsLevelType::FewCoins)], Assets->CoinsFewIcon);
        show(*_levels[static_cast<std::size_t>(VaultCoinsLevelType::ManyCoins)], Assets->CoinsManyIcon);
    }

    // Called through its name in the description of the type, like the next two methods. A name
    // changed there has to change with its caller.
    void PlayOpenVaultEffects() {
        ShowDoor(false);
        for (const auto& effect : _opened) effect->Play();
        C().dI().soundManager()->PlayOnce("vault_open", SoundGroup::SoundEffect);
    }

    // The coins leave while the bar runs down to 0, which takes 2.5 seconds.
    void VaultPopupCleanProgress() {
        _coins->Spawn();
        MoveBar(0, 2.5f);
    }

    void VaultPopupStartNewProgress() {
        // The look has to change first, or ShowVault would return without drawing the next vault.
        _look = Look::WellDone;
        ShowVault();
        // ShowVault has just set the bar to its new value. That is read back as the goal before
        // the bar starts from 0: a next vault filled to 0.2 grows from 0 to 0.2 in one second.
        const float fill = _bar->value();
        _bar->value(0);
        MoveBar(fill, 1);
    }

    // Moves the bar from where it stands at the call, so a different start has to be set before.
    // From 0.8 to 0, a share of 0.5 gives 0.4.
    void MoveBar(float end, float seconds) {
        const auto move = [bar = _bar, start = _bar->value(), end](float share) {
            bar->value(start + (end - start) * share);
        };
        engine::StartTween(_bar->object(), {{seconds, move, engine::Ease::InOutSine}});
    }

    engine::Ref<engine::Text> _title, _description, _amount, _percent, _price, _filling, _timeText;
    engine::Ref<engine::Slider> _bar;
    engine::Ref<engine::Animator> _main;
    engine::Ref<engine::SceneObject> _info, _infoButton, _open, _timer, _lastChance, _door;
    /// In the order of VaultCoinsLevelType.
    std::vector<engine::Ref<engine::Image>> _levels;
    engine::Ref<engine::Image> _back;
    engine::Ref<ParticlesSpawner> _coins;
    std::vector<engine::Ref<engine::Particles>> _opened;
    Look _look = Look::Usual;
};

// Ties the names used in the scene to the fields, and those of the three steps of the opening to
// their methods. A field that is missing here isn't filled.
const engine::ComponentClass VaultPopupView::type =
    engine::Describe<VaultPopupView>("VaultPopupView",
                                     {{"title", &VaultPopupView::_title},
                                      {"description", &VaultPopupView::_description},
                                      {"amount", &VaultPopupView::_amount},
                                      {"percent", &VaultPopupView::_percent},
                                      {"price", &VaultPopupView::_price},
                                      {"time", &VaultPopupView::_timeText},
                                      {"bar", &VaultPopupView::_bar},
                                      {"main", &VaultPopupView::_main},
                                      {"info", &VaultPopupView::_info},
                                      {"info-button", &VaultPopupView::_infoButton},
                                      {"open", &VaultPopupView::_open},
                                      {"filling", &VaultPopupView::_filling},
                                      {"timer", &VaultPopupView::_timer},
                                      {"last-chance", &VaultPopupView::_lastChance},
                                      {"door", &VaultPopupView::_door},
                                      {"levels", &VaultPopupView::_levels},
                                      {"back", &VaultPopupView::_back},
                                      {"coins", &VaultPopupView::_coins},
                                      {"opened", &VaultPopupView::_opened}},
                                     {{"PlayOpenVaultEffects", &VaultPopupView::PlayOpenVaultEffects},
                                      {"VaultPopupCleanProgress", &VaultPopupView::VaultPopupCleanProgress},
                                      {"VaultPopupStartNewProgress", &VaultPopupView::VaultPopupStartNewProgress}},
                                     &PopupView::type);

/// The coins of the vault don't show in the balance before they have flown there.
void OpenVault(Contexts& contexts) {
    // The flag stops a second click from paying twice while the first purchase is still running.
    if (contexts.purchases().isVaultPurchasing() || !contexts.playerData().hasVaultInfo()) return;
    Buy(contexts, VaultOpenRequest(contexts, contexts.playerData().vaultInfo()));
    contexts.purchases().isVaultPurchasing(true);
    // EndPurchase in the vault's feature lets go of this hold, after a failed payment or when the
    // popup closes.
    HoldWallet(contexts.gameInfo(), WalletHolder::Vault);
}

const ViewInput input(ViewsLookup::VaultPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::VaultPopupView;
    // Closing is only a request. The vault's systems react to it, and in the last chance it can
    // give the vault up.
    on.OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), EconomyPopup::VaultPopup); });
    on.OnClick(InfoButton, [&] { contexts.gameFlow().isVaultInfoIsShown(true); });
    on.OnClick(BackToVaultButton, [&] { contexts.gameFlow().isVaultInfoIsShown(false); });
    on.OnClick(OpenButton, [&] { OpenVault(contexts); });
});

}  // namespace
}  // namespace game
