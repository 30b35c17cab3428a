/*
 * Shows how a purchase ended and handles the buttons of that popup. PopupUpdated takes the result
 * from the popup entity, chooses the texts and sets two animator flags; the animation later calls
 * SpawnCoins and PlayCelebrationSound. Clicks are handled apart from the view, by functions that
 * work on the contexts alone. Both sides ask IsLoggedOut, which keeps the "LOG IN" caption and the
 * action behind it in step.
 */
#include "app/BuildSettings.h"
#include "contexts/DI.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "platform/ContactUs.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "views/PurchaseResultPopupView.h"

namespace game {
namespace {

/// The player may have to sign in to the shop first.
bool IsLoggedOut(const PurchaseResultPopupComponent& result) {
    // On other platforms the same failure reason gets the plain text that asks the player to try
    // again.
    return !result.Success && result.FailureReason == StoreFailureReason::PurchasingUnavailable &&
           BuildSettings::CurrentPlatform() == BuildPlatform::Android;
}

/// What was open before the purchase comes back. Whether there was anything to close.
bool Close(PopupContext& popups) {
    // When there was nothing to close, nothing is reopened either, so a second click has no
    // further effect.
    if (!ClosePopup(popups, EconomyPopup::PurchaseResult)) return false;
    if (popups.hasPrevPopup()) popups.CreateEntity().AddReopenPopup(popups.prevPopup().PopupAlias);
    return true;
}

/// Coins on the counter, or a till that stays shut.
class PurchaseResultPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return EconomyPopup::PurchaseResult; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // A popup that is being hidden, or has no result, keeps its texts and flags.
        if (!request.Show || !popup.hasPurchaseResultPopup()) return;
        const PurchaseResultPopupComponent& result = popup.purchaseResultPopup();
        auto& animator = *object().GetComponent<engine::Animator>();
        // The animator knows the flag by this exact string, so its spelling may change only
        // together with the animator's.
        animator.SetBool("Successfull", result.Success);
        // The coins of a vault fly out of it.
        animator.SetBool("coinsFly", C().playerData().GetGroup(PlayerDataMatcher::VaultPurchased()).count() == 0);
        // Every failure offers the contact, a pending payment included.
        _contactUs->SetActive(!result.Success);
        if (result.Success) {
            _title->text("PURCHASE SUCCESSFUL");
            _description->text("Thank you for your purchase!\nNow, let's win some backgammon games!");
            _buttonText->text("LET'S GO");
        } else if (result.FailureReason == StoreFailureReason::ExistingPurchasePending) {
            // Who tried again would pay twice.
            _title->text("PAYMENT PENDING");
            _description->text("Your payment is still on its way.\nWhat you have bought arrives with it.");
            _buttonText->text("OK");
        } else {
            _title->text("PURCHASE UNSUCCESSFUL");
            _description->text(IsLoggedOut(result)
                                   ? "It appears you are logged out of your Google Account. To perform a "
                                     "purchase, please log in Google Play Market."
                                   : "Please try again.");
            // The caption needs the same test as the click on OkButton, which opens the store page
            // only for a player who is logged out.
            _buttonText->text(IsLoggedOut(result) ? "LOG IN" : "OK");
        }
    }

    // Called by its animation.
    void SpawnCoins() {
        // Reads back the flag that PopupUpdated has set, so the callback needs no state of its
        // own. After a vault purchase it is false and no coins appear.
        if (object().GetComponent<engine::Animator>()->GetBool("coinsFly")) _coins->Spawn();
    }

    void PlayCelebrationSound() { C().dI().soundManager()->PlayOnce(SoundsEnum::CollectItem, SoundGroup::SoundEffect); }

    engine::Ref<engine::Text> _title, _description, _buttonText;
    engine::Ref<engine::SceneObject> _contactUs;
    engine::Ref<ParticlesSpawner> _coins;
};

// Ties names to the fields and to the two callbacks. The strings are independent of the member
// names, so renaming a member doesn't call for a new string.
const engine::ComponentClass PurchaseResultPopupView::type = engine::Describe<PurchaseResultPopupView>(
    "PurchaseResultPopupView",
    {{"title", &PurchaseResultPopupView::_title},
     {"description", &PurchaseResultPopupView::_description},
     {"button-text", &PurchaseResultPopupView::_buttonText},
     {"contact-us", &PurchaseResultPopupView::_contactUs},
     {"coins", &PurchaseResultPopupView::_coins}},
    {{"SpawnCoins", &PurchaseResultPopupView::SpawnCoins},
     {"PlayCelebrationSound", &PurchaseResultPopupView::PlayCelebrationSound}},
    &PopupView::type);

const ViewInput input(ViewsLookup::PurchaseResultPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::PurchaseResultPopupView;
    on.OnClick(CloseButton, [&] { Close(contexts.popup()); });
    on.OnClick(OkButton, [&] {
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::PurchaseResult);
        // Worked out before Close and kept as a plain value, so nothing below has to read the
        // popup entity once it is closed.
        const bool isLoggedOut = popup && popup->hasPurchaseResultPopup() && IsLoggedOut(popup->purchaseResultPopup());
        // Close stands first in the condition and so runs for every result; only a logged out
        // player gets past this line.
        if (!Close(contexts.popup()) || !isLoggedOut) return;
        contexts.input().CreateEntity().AddApplicationOpenUrl("https://play.google.com/store/account");
        // ReInitStoreAfterPauseSystem turns this into a new start of the shop when the player
        // comes back, so that the shop can notice the login.
        contexts.purchases().isNeedReInitStoreAfterPause(true);
    });
    on.On(InputEventType::PointerDown, ContactButton, [&] { ContactUs(contexts); });
});

}  // namespace
}  // namespace game
