/*
 * Carries out the actions of the store: opening and closing it, buying an item, and switching one
 * on or off. Buying and switching go to the backend, and the answers come back in callbacks that
 * show the item's popup or a failure bubble. Two flags in the game info tie this to the catalogue:
 * one says that an update is under way and blocks the toggle, the other asks for a fresh
 * catalogue, whose answer or failure lowers the first.
 */
#include "economy/virtual_items/store/ItemActions.h"

#include <cmath>

#include "backend/Ask.h"
#include "backend/requests/PurchaseVirtualItemRequest.h"
#include "backend/requests/SelectVirtualItemRequest.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "economy/virtual_items/VirtualItems.h"
#include "gameflow/CanPay.h"
#include "gameflow/GameStates.h"
#include "popups/Bubbles.h"
#include "popups/Decide.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"

namespace game {

void ToggleItemsStore(Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    if (contexts.gameInfo().isVirtualItemsStoreUpdating()) return;
    if (IsShowingNow(popups, EconomyPopup::VirtualItemsStore))
        ClosePopup(popups, EconomyPopup::VirtualItemsStore);
    else if (PopupEntity* popup = OpenPopup(popups, EconomyPopup::VirtualItemsStore))
        popup->AddVirtualItemsStoreType(VirtualItemsStoreEnum::RegularStore);
}

/// The item alone: bought just now, or in use from now on.
static void ShowItem(Contexts& contexts, int id, bool isUsed) {
    const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), id);
    const VirtualStoreItemResourceComponent* icon = FindItemIcon(contexts.gameResources(), id);
    if (!item || !icon) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), EconomyPopup::UseVirtualItem);
    if (!popup) return;
    popup->Put(*icon);
    // Uses left win over the size of a purchase: with 3 left and 10 per purchase the popup shows
    // 3, with 0 left it shows 10.
    popup->AddUseViPopupInfo(id, isUsed, item->IsPermanent, item->UsesLeft > 0 ? item->UsesLeft : item->UsesPerPurchase,
                             item->Name);
}

void BuyItem(Contexts& contexts, int id) {
    const VirtualItemComponent* item = FindVirtualItem(contexts.gameInfo(), id);
    // The price is rounded to whole coins before the check, so 99.6 counts as 100.
    if (!item || !CanPay(contexts, std::llround(item->Price), OutOfCoinsCaseEnum::BuyVirtualItem)) return;
    const auto update = [&contexts] {
        contexts.gameInfo().isVirtualItemsStoreUpdating(true);
        contexts.gameInfo().isVirtualItemsStoreUpdateRequired(true);
    };
    // Takes update by copy, because BuyItem may have returned by the time the answer comes.
    const auto show = [&contexts, id, update](const PurchaseVirtualItemResult& bought) {
        if (bought.Success) return ShowItem(contexts, id, false);
        ShowFailureBubble(contexts.popup());
        update();
    };
    Decide(contexts, PurchaseVirtualItemRequest{.ItemID = id}, show, update);
}

/// The store can't be opened again before it knows what is in use.
static void Select(Contexts& contexts, int id, bool isUsed, std::function<void()> onDone) {
    contexts.gameInfo().isVirtualItemsStoreUpdating(true);
    AskAndWait(contexts, SelectVirtualItemRequest{.Use = isUsed, .ItemID = id}, [=, &contexts](bool isSelected) {
        // Raised after a refusal too. Select has set the updating flag, and it is the catalogue's
        // answer or failure that lowers it; without this the store would stay shut.
        contexts.gameInfo().isVirtualItemsStoreUpdateRequired(true);
        if (!isSelected) return ShowFailureBubble(contexts.popup());
        onDone();
        // The table is told during gameplay only, and not before the backend has agreed.
        if (IsIn(contexts.gameFlow(), GameState::Gameplay))
            TellOfItem(contexts, isUsed ? gameplayhub::Method::UseVirtualItem : gameplayhub::Method::UnuseVirtualItem,
                       id);
    });
}

void UseItem(Contexts& contexts, int id, bool isShown) {
    Select(contexts, id, true, [=, &contexts] {
        if (isShown) ShowItem(contexts, id, true);
    });
}

void PutAwayItem(Contexts& contexts, int id) {
    Select(contexts, id, false, [] {});
}

}  // namespace game
