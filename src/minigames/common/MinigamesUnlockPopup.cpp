/*
 * Offers the mini-games for money to a player who hasn't reached their level. The view takes price
 * and level from the config and watches the unlocked component; the buy button starts the purchase
 * but leaves the popup open. Once the component appears, the animator gets its flag, and the end
 * of the animation closes the popup.
 */
#include "app/DataGroup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "contexts/GameInfo.h"
#include "contexts/Social.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "views/MinigamesUnlockPopupView.h"

namespace game {
namespace {

/// From which level on the mini-games are open, and what they cost before.
class MinigamesUnlockPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::MinigamesUnlock; }

    // Reached by its name through the table in the type's description, so the two must stay in
    // step.
    void UnlockMinigamesAnimationCompleted() { ClosePopup(C().popup(), MinigamesPopup::MinigamesUnlock, *this); }

private:
    void UpdatedOffer() {
        const std::shared_ptr<MiniGamesPopupConfig>& offer = Config->Config->MiniGamesPopup;
        // The config may come without this offer; the texts then keep what they had.
        if (!offer) return;
        _price->text(LocalizedPrice(C().social(), static_cast<float>(offer->Price)));
        _description->text(Format("Reach level {0} to unlock the Mini Games!", offer->UnlockLevel));
    }
    // The flag follows the presence of the component. Since the group also listens for removal, it
    // goes back to false when the component is taken away.
    void UpdatedIsMinigamesUnlockedData() { _case->SetBool("Bought", bool{Unlocked}); }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &MinigamesUnlockPopupView::UpdatedOffer};
    DataGroup<GameInfoEntity, MiniGamesUnlockedComponent> Unlocked{
        *this, &MinigamesUnlockPopupView::UpdatedIsMinigamesUnlockedData, AddedOrRemoved};

    engine::Ref<engine::Animator> _case;
    engine::Ref<engine::Text> _description, _price;
};

const engine::ComponentClass MinigamesUnlockPopupView::type = engine::Describe<MinigamesUnlockPopupView>(
    "MinigamesUnlockPopupView",
    {{"case", &MinigamesUnlockPopupView::_case},
     {"description", &MinigamesUnlockPopupView::_description},
     {"price", &MinigamesUnlockPopupView::_price}},
    {{"UnlockMinigamesAnimationCompleted", &MinigamesUnlockPopupView::UnlockMinigamesAnimationCompleted}},
    &PopupView::type);

}  // namespace

/// Nobody pays twice, not even while the lock falls.
static void BuyGames(Contexts& contexts) {
    // The first check covers a purchase under way, the second the time after it, when the popup is
    // still open for the animation.
    if (IsPurchasing(contexts) || contexts.gameInfo().isMiniGamesUnlocked()) return;
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // The offer is read at the click and not from the view, and without it there is no price to
    // ask, so nothing is bought.
    if (!config || !config->MiniGamesPopup)
        return Log().Error("HandleMinigamesUnlockPopupViewInputSystem.OnBuyButtonPointerClick: no popup config!");
    Buy(contexts, PurchaseMinigamesUnlock(contexts, *config->MiniGamesPopup), true);
}

static const ViewInput input(ViewsLookup::MinigamesUnlockPopupViewName, [](Contexts& contexts,
                                                                           HandleViewInputSystem& on) {
    using namespace ViewsLookup::MinigamesUnlockPopupView;
    on.OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), MinigamesPopup::MinigamesUnlock); });
    on.OnClick(BuyButton, [&] { BuyGames(contexts); });
});

}  // namespace game
