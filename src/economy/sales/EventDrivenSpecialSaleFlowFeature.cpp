/*
 * Decides when a special sale is shown between other popups, and what follows once it is bought or
 * closed. Two featured steps let the queue of the lobby show the timed sale and the pending ones.
 * Outside the queue, the closing of certain popups gives a pending sale its chance, provided
 * MayOffer agrees. The open sale is kept as eventDrivenSpecialSale in the game info: it must
 * outlive its popup while a purchase runs, since GoOnAfterPurchase needs it to open the sale again
 * after a failure.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/purchases/PurchaseSource.h"
#include "economy/sales/SpecialSales.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/EconomyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static const FeaturedStep ofTheWeek({.Alias = FeaturedQueueStepAlias::SpecialSale,
                                     .Show =
                                         [](Contexts& contexts) {
                                             // While the pictures are loading the step must not
                                             // report NothingToShow, or the queue would pass over
                                             // a sale that is about to be ready.
                                             if (contexts.gameFlow().isSpecialSaleResourcesLoadingInProgress())
                                                 return FeaturedStepStart::NotYet;
                                             return ShowTimedSpecialSale(contexts) ? FeaturedStepStart::Shown
                                                                                   : FeaturedStepStart::NothingToShow;
                                         },
                                     .EndsWhenAskedToClose = {
                                         EconomyPopup::SpecialSale, EconomyPopup::DynamicSpecialSale,
                                         EconomyPopup::ExtendedSpecialSale, EconomyPopup::PurchaseResult}});

// PurchaseResult is missing from the closing popups, unlike in the step above: after a result
// GoOnAfterPurchase decides whether another sale follows within this step or the step is finished.
static const FeaturedStep afterEvents({.Alias = FeaturedQueueStepAlias::EventDrivenSpecialSale,
                                       .Show =
                                           [](Contexts& contexts) {
                                               return ShowPendingSpecialSale(contexts)
                                                          ? FeaturedStepStart::Shown
                                                          : FeaturedStepStart::NothingToShow;
                                           },
                                       .EndsWhenAskedToClose = {EconomyPopup::SpecialSale,
                                                                EconomyPopup::DynamicSpecialSale,
                                                                EconomyPopup::ExtendedSpecialSale}});

static bool IsItsStep(Contexts& contexts) {
    return GetCurrentStepAlias(contexts.featured()) == FeaturedQueueStepAlias::EventDrivenSpecialSale;
}

/// In the lobby and its like, while nothing else leads through popups and no board is chosen.
static bool MayOffer(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // The way back to a challenge blocks offers except in two states: when it has ended, and when
    // it has reached its own place for a special sale.
    const bool isReturning = gameFlow.hasBackToChallengeFlow() && IsNotIn(gameFlow, BackToChallengeState::Ended) &&
                             IsNotIn(gameFlow, BackToChallengeState::SpecialSale);
    return IsInLobbyExtended(gameFlow) && !gameFlow.isAppLaunchInProgress() && !gameFlow.isBackToLobbyInProgress() &&
           !gameFlow.hasStartLevel() && !isReturning;
}

/// A purchase that has failed leaves its sale open; after one that is paid for the next has its turn.
static void GoOnAfterPurchase(Contexts& contexts, const PurchaseResultPopupComponent& result) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (result.Source == PurchaseSource::CoinsStore || result.Source == PurchaseSource::Vault) return;
    // A pending purchase counts as paid here, so the same sale isn't offered a second time while
    // the shop still works on it.
    const bool isPaid = result.Success || result.FailureReason == StoreFailureReason::ExistingPurchasePending;
    if (!isPaid && gameInfo.hasEventDrivenSpecialSale())
        return contexts.gameFlow().ReplaceOpenSpecialSaleAction(gameInfo.eventDrivenSpecialSale().Data);
    // Removed before the next sale is shown, so that the removal can't hit the new one.
    if (isPaid && gameInfo.hasEventDrivenSpecialSale()) gameInfo.RemoveEventDrivenSpecialSale();
    // ShowPendingSpecialSale runs only after a paid purchase. If it shows a sale, the step goes on
    // with that; if nothing is left, or a failed purchase has no sale to return to, the step ends
    // here. Outside the step there is nothing to finish.
    if ((!isPaid || !ShowPendingSpecialSale(contexts)) && IsItsStep(contexts)) FinishFeaturedStep(contexts.featured());
}

/// What the server offers after a win, a new level or a lost purse waits until a popup closes in the lobby.
void EventDrivenSpecialSaleFlowFeature(ecs::Feature& flow, Contexts& contexts) {
    PopupContext& popups = contexts.popup();

    flow.On("ShowEventDrivenSpecialSaleSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        const auto& [alias, isShown] = popup.popupRequest();
        if (isShown || !MayOffer(contexts)) return;
        // The store and the vault also close on the way into a purchase. An offer then would get
        // between the player and the result, so these two count only when nothing is being bought.
        if (alias == MatchPopup::LevelUp || (alias == EconomyPopup::Store && !IsPurchasing(contexts)) ||
            (alias == EconomyPopup::VaultPopup && !contexts.purchases().isVaultPurchasing()))
            ShowPendingSpecialSale(contexts);
    });
    flow.On("ShowEventDrivenSpecialSaleAfterPurchaseResultSystem", popups, {PopupMatcher::PopupRequest()},
            [&](const PopupEntity& popup) {
                if (popup.popupRequest().Show || popup.popupRequest().Alias != EconomyPopup::PurchaseResult ||
                    !popup.hasPurchaseResultPopup() || contexts.purchases().isVaultPurchasing())
                    return;
                // In its own step the flow must go on even where MayOffer refuses, or the step
                // would stay unfinished after the result.
                if (MayOffer(contexts) || IsItsStep(contexts)) GoOnAfterPurchase(contexts, popup.purchaseResultPopup());
            });
    flow.On("CloseEventDrivenSpecialSaleSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        // When a sale closes because its offer is being bought, the data stays for
        // GoOnAfterPurchase. Only a sale closed without a purchase is forgotten at once.
        if (popup.popupRequest().Show || !IsSpecialSale(popup.popupRequest().Alias) || IsPurchasing(contexts)) return;
        if (contexts.gameInfo().hasEventDrivenSpecialSale()) contexts.gameInfo().RemoveEventDrivenSpecialSale();
    });
}

}  // namespace game
