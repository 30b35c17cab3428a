#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/Custom.h"
#include "backend/records/CustomInitInfo.h"
#include "backend/records/ExtraSpin.h"
#include "backend/records/PendingSpinWheelResponse.h"
#include "backend/records/SpinWheelConfigSignature.h"
#include "backend/requests/GetPendingSpinWheelRequest.h"
#include "backend/requests/GetSpinWheelConfigRequest.h"
#include "contexts/Featured.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseSource.h"
#include "economy/spin_wheel/SpinWheel.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Purchases.h"
#include "popups/AfterPopups.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

static SpinWheelConfig ToWheel(const ExtraSpin& extra) {
    return {.ExtraId = extra.Id,
            .ExtraProductId = extra.ProductId,
            .ExtraPrizes = ConvertPrizes(extra.Prizes),
            .ExtraSpinAgainText = extra.SpinAgainTxt,
            .ExtraSpinAgainPrice = extra.SpinPrice,
            .ExtraMultiplier = extra.Multiplier,
            .ExtraItemProductId = extra.ItemProductId,
            .ExtraItemGuid = extra.ItemGuid};
}

static SpinWheelConfig ToWheel(const SpinWheelConfigSignature& config) {
    SpinWheelConfig wheel = config.ExtraSpin ? ToWheel(*config.ExtraSpin) : SpinWheelConfig();
    wheel.Id = config.Id;
    wheel.IsDailySpin = config.IsDailySpin;
    wheel.Prizes = ConvertPrizes(config.Prizes);
    return wheel;
}

static void TakeOver(GameInfoContext& gameInfo, const SpinWheelConfig& wheel) {
    const auto known = gameInfo.GetGroup(GameInfoMatcher::SpinWheelConfig()).entities();
    (known.size() > 0 ? known[0] : gameInfo.CreateEntity()).Put(wheel);
}

/// What was known of the wheel is past. Until the server tells anew, nothing invites to it.
static void Forget(GameInfoContext& gameInfo) {
    for (GameInfoEntity& wheel : gameInfo.GetGroup(GameInfoMatcher::SpinWheelConfig()).entities()) wheel.Destroy();
    if (!gameInfo.hasCustomInitInfo() || !gameInfo.customInitInfo().Info->Custom) return;
    const auto info = gameInfo.customInitInfo().Info;
    info->Custom->OpenWheel = false;
    gameInfo.ReplaceCustomInitInfo(info);
}

/// Who has gone on to a board meanwhile waits for no answer. Who looks at something else finds the wheel afterwards.
static bool IsAwaited(Contexts& contexts, FeaturedQueueStepAlias step) {
    if (GetCurrentStepAlias(contexts.featured()) != step) return false;
    if (IsMomentForFeaturedStep(contexts)) return true;
    RepeatFeaturedStep(contexts.featured());
    return false;
}

/// A spin that was paid for and never made, if there is one.
static bool OpenPendingSpin(Contexts& contexts, const PendingSpinWheelResponse& pending) {
    const auto& extra = pending.ExtraSpin;
    PopupEntity* popup = extra && extra->Id > 0 ? OpenSpinWheel(contexts, ToWheel(*extra), true) : nullptr;
    if (popup) popup->isPendingExtraSpinWheel(true);
    return popup;
}

static FeaturedStepStart ShowPendingSpin(Contexts& contexts) {
    const auto show = [&](const PendingSpinWheelResponse& pending) {
        if (IsAwaited(contexts, FeaturedQueueStepAlias::PendingSpinWheel) && !OpenPendingSpin(contexts, pending))
            FinishFeaturedStep(contexts.featured());
    };
    const auto onAnswer = [=](const Request<GetPendingSpinWheelRequest>& answered) { show(answered.Response); };
    const auto onFailure = [=](std::exception_ptr failure) {
        Log().Error("[RequestPendingSpinWheelSystem.GetPendingSpinWheelRequest] Error: {0}", engine::WhatOf(failure));
        show({});
    };
    contexts.dI().requestManager()->Send(GetPendingSpinWheelRequest())(onAnswer, onFailure).Forget();
    return FeaturedStepStart::Shown;
}

/// For lobbies that have no place for the wheel.
static FeaturedStepStart ShowDailySpin(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (!IsSpinWheelFeatureOn(gameInfo) || IsSpinWheelWidgetFeatureOn(gameInfo) || !IsWheelOpenedByServer(gameInfo))
        return FeaturedStepStart::NothingToShow;
    AskAndWait(contexts, GetSpinWheelConfigRequest(), [&](const SpinWheelConfigSignature* config) {
        if (!IsAwaited(contexts, FeaturedQueueStepAlias::SpinWheel)) return;
        // Who has spun today has seen the news, too.
        if (config && !config->IsDailySpin) return ForceFinishQueue(contexts.featured());
        if (!config || !OpenSpinWheel(contexts, ToWheel(*config), false)) FinishFeaturedStep(contexts.featured());
    });
    return FeaturedStepStart::Shown;
}

static const FeaturedStep pendingSpin({.Alias = FeaturedQueueStepAlias::PendingSpinWheel, .Show = ShowPendingSpin});
static const FeaturedStep dailySpin({.Alias = FeaturedQueueStepAlias::SpinWheel,
                                     .Show = ShowDailySpin,
                                     .EndsWhenAskedToClose = {EconomyPopup::SpinWheel}});

/// Whether the wheel that is open has waited for it.
static bool BeginPaidSpin(Contexts& contexts) {
    PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), EconomyPopup::SpinWheel);
    if (!popup || !popup->isSpinWheelWaitingForPurchase()) return false;
    popup->isSpinWheelWaitingForPurchase(false);
    PassSpinWheelEvent(*popup, "SpinAgainEvent");
    return true;
}

/// The money may come late: after the wheel was closed, or even after another start. Then the spin waits until the
/// player does nothing else.
static void PaidSpinFeature(ecs::Feature& paid, Contexts& contexts) {
    auto& isDue = paid.Keep<bool>();
    auto& question = paid.Keep<engine::Subscription>();

    paid.On("HandleSpinWheelMobilePurchaseSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
            [&](const PurchasesEntity& entity) {
                const PurchasedProductComponent& product = entity.purchasedProduct();
                const auto* bought = GetPurchaseInProgress(contexts.gameInfo(), product.Id);
                if (!product.IsSuccessful || (bought && bought->Source != PurchaseSource::SpinWheel)) return;
                if (!bought || !BeginPaidSpin(contexts)) isDue = true;
            });
    InQuietLobby(
        paid, "OpenPaidSpinSystem", contexts, [&] { return isDue; },
        [&] {
            isDue = false;
            question =
                AskPatiently(contexts, GetPendingSpinWheelRequest(), [&](const PendingSpinWheelResponse& pending) {
                    isDue = !IsLobbyQuiet(contexts.gameFlow()) || IsPlayerAsked(contexts.popup());
                    if (!isDue) OpenPendingSpin(contexts, pending);
                });
        });
}

/// The wheel of the day: what it holds, and the spins that are bought for it.
void SpinWheelFeature(ecs::Feature& wheel, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameFlowContext& gameFlow = contexts.gameFlow();
    PopupContext& popups = contexts.popup();

    const auto askForWheel = [&] {
        if (IsSpinWheelFeatureOn(gameInfo) && IsSpinWheelWidgetFeatureOn(gameInfo))
            gameFlow.CreateEntity().isUpdateSpinWheel(true);
    };
    OnConfig(wheel, "GetSpinWheelConfigSystem", contexts, [=](const ConfigSignature&) { askForWheel(); });
    // Whoever comes back to the lobby or to the server gets what was lost on the way, and the free spin of a new day.
    wheel.On("RefreshMissingSpinWheelSystem", contexts.gameResources(), {GameResourcesMatcher::RefreshAssets()},
             [=, &gameInfo] {
                 const auto known = gameInfo.GetGroup(GameInfoMatcher::SpinWheelConfig()).entities();
                 if (known.size() == 0 || !known[0].spinWheelConfig().IsDailySpin) askForWheel();
             });
    wheel.On("CleanupSpinWheelConfigSystem", popups, {PopupMatcher::SpinWheelSpinResult()}, [&] {
        Forget(gameInfo);
        gameFlow.CreateEntity().isUpdateSpinWheel(true);
    });
    wheel.On("UpdateSpinWheelConfigSystem", gameFlow, {GameFlowMatcher::UpdateSpinWheel()}, [&] {
        for (GameFlowEntity& request : gameFlow.GetGroup(GameFlowMatcher::UpdateSpinWheel()).entities())
            request.Destroy();
        Ask(contexts, GetSpinWheelConfigRequest(),
            [&](const SpinWheelConfigSignature& config) { TakeOver(gameInfo, ToWheel(config)); });
    });
    // The wheel of the day, which the player may have opened meanwhile, doesn't end the step.
    wheel.On("PendingSpinWheelClosedSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        if (popup.isPendingExtraSpinWheel() && !popup.popupRequest().Show &&
            GetCurrentStepAlias(contexts.featured()) == FeaturedQueueStepAlias::PendingSpinWheel)
            FinishFeaturedStep(contexts.featured());
    });
    PaidSpinFeature(wheel, contexts);
}

}  // namespace game
