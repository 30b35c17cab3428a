/*
 * Keeps one VaultInfo in the player data and lets the rest react to it. The config, the server's
 * answers and the progress of a match all write that component, and each write starts the picture
 * load and the countdown. The countdown writes TimeToVaultExpire, from which the two last-chance
 * flags follow. A purchase is tracked by flags in the purchases context, and a marker entity
 * carries a paid vault over to the moment when the result popup closes. Popup requests tie it
 * together: closing the vault popup ends the purchase and may give the vault up.
 */
#include "app/BuildSettings.h"
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/RecordValues.h"
#include "backend/records/VaultData.h"
#include "backend/records/VaultProgressUpdate.h"
#include "backend/requests/GetCurrentVaultRequest.h"
#include "backend/requests/SetVaultLastChanceCanceled.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/purchases/PurchaseSource.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Purchases.h"
#include "gameinfo/WalletHolds.h"
#include "popups/AfterPopups.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "progression/achievements/Ladder.h"
#include "resources/Downloads.h"
#include "util/Logger.h"

namespace game {

// Overwrites the whole VaultInfo, so nothing of the vault before stays. The duration becomes a
// point on the game clock here: at game time 1000, a duration of 3600 gives a TargetTime of 4600.
// From then on the time left follows from the clock alone.
static void TakeOver(Contexts& contexts, const VaultData& vault) {
    contexts.playerData().Put(VaultInfoComponent{
        .Key = vault.Key,
        .Progress = vault.Progress,
        .Capacity = vault.Capacity,
        .ShowTimer = vault.ShowTimer,
        .TargetTime = contexts.gameFlow().gameTime().Time + vault.Duration,
        .Price = vault.Price,
        .ItemId = ItemId(vault, BuildSettings::CurrentPlatform()),
        .ShowOnStart = vault.ShowOnStart,
        .Percentage = vault.Percentage,
        .ItemGuid = vault.ItemGuid,
        .ItemProductId = vault.ItemProductId,
        .Deleted = vault.Deleted,
        .BackgroundUrl = vault.Background,
        .IconFewUrl = vault.IconFew,
        .IconManyUrl = vault.IconMany,
        .VaultWidgetParticle = vault.AttractionParticlesColour,
    });
}

/// Those of the server take the place of the game's own.
static engine::Subscription LoadPictures(Contexts& contexts, const VaultInfoComponent& vault) {
    // Without a single URL nothing is loaded, and the empty subscription takes the place of the
    // one kept before.
    if (vault.BackgroundUrl.empty() && vault.IconFewUrl.empty() && vault.IconManyUrl.empty()) return {};
    const auto onLoaded = [&resources = contexts.gameResources()](const auto& pictures) {
        std::apply([&](const auto&... each) { resources.ReplaceVaultAssets(each...); }, pictures);
    };
    const auto onFailure = [](std::exception_ptr failure) {
        Log().Error("VaultAssetsLoadSystem.LoadVaultAssets error {0}", engine::WhatOf(failure));
    };
    // Zip waits for all three, so the pictures are replaced together. If one load fails, it is
    // logged and none of them is replaced.
    return engine::rx::Zip(LoadPicture(contexts, vault.BackgroundUrl), LoadPicture(contexts, vault.IconFewUrl),
                           LoadPicture(contexts, vault.IconManyUrl))(onLoaded, onFailure);
}

static void VaultDataFeature(ecs::Feature& data, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    // Kept by the feature, so that a load outlives the call that starts it. There is one slot,
    // which the latest load takes.
    auto& pictures = data.Keep<engine::Subscription>();

    OnConfig(data, "VaultInitSystem", contexts, [&](const ConfigSignature& config) {
        // With the feature switched off, the vault of the config isn't even read.
        if (IsVaultFeatureOn(contexts.gameInfo())) TakeOver(contexts, *config.VaultData);
    });
    data.On("VaultUpdateSystem", player, {PlayerDataMatcher::MakeVaultUpdate()}, [&] {
        // Taken off before the question goes out, so that a wish for another update during the
        // wait counts as a new one.
        player.RemoveMakeVaultUpdate();
        Ask(contexts, GetCurrentVaultRequest(), [&](const VaultData& vault) { TakeOver(contexts, vault); });
    });
    // Runs on writes of VaultInfo, also on those that change only the progress.
    data.On("VaultAssetsLoadSystem", player, {PlayerDataMatcher::VaultInfo()},
            [&](const PlayerDataEntity& vault) { pictures = LoadPictures(contexts, vault.vaultInfo()); });
}

/// What a match has brought.
static void VaultProgressFeature(ecs::Feature& progress, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();

    OnMessage<VaultProgressUpdate>(progress, contexts, "UpdateVaultProgress", [&](const VaultProgressUpdate& vault) {
        // The message only becomes an input entity here. Whether it concerns this player is
        // decided in the next system.
        contexts.input().CreateEntity().Put(SrVaultProgressUpdateComponent{.UserId = vault.UserId,
                                                                           .CurrentValue = vault.CurrentValue,
                                                                           .PreviousValue = vault.PreviousValue,
                                                                           .MaxValue = vault.MaxValue,
                                                                           .SessionId = vault.SessionId});
    });
    progress.On("VaultProgressUpdateSystem", contexts.input(), {InputMatcher::SrVaultProgressUpdate()},
                [&](const InputEntity& entity) {
                    const auto& update = entity.srVaultProgressUpdate();
                    const GameInfoEntity* own = PlayerEntity(contexts.gameInfo());
                    // Progress of other players is dropped, and so is all progress while there is
                    // no player entity to compare with.
                    if (own && own->playerInfo().Id == update.UserId)
                        player.ReplaceVaultProgress(update.CurrentValue, update.PreviousValue, update.MaxValue);
                });
    progress.On("VaultUpdateInfoProgressSystem", player, {PlayerDataMatcher::VaultProgress()},
                [&](const PlayerDataEntity& entity) {
                    const auto& [current, previous, capacity] = entity.vaultProgress();
                    // A full one may have got an end, or a price.
                    if (current >= capacity) player.ReplaceMakeVaultUpdate(false);
                    // The update is already asked for at this point, so a full vault reaches the
                    // server even when there is no VaultInfo yet.
                    if (!player.hasVaultInfo()) return;
                    // A copy is changed and put back, so that the systems on VaultInfo run. Price,
                    // target time and pictures stay as they were: going from 80 to 100 of 100
                    // changes only Progress here, and the rest comes with the update.
                    VaultInfoComponent vault = player.vaultInfo();
                    vault.Progress = current;
                    vault.Capacity = capacity;
                    player.Put(vault);
                });
    progress.On("VaultProgressPopupShowSystem", player, {PlayerDataMatcher::VaultProgress()}, [&] {
        if (!IsScoreWaiting(contexts)) OpenPopup(contexts.popup(), EconomyPopup::VaultProgress);
    });
}

// Writes the time left, but at least 0. With a TargetTime of 4600 it gives 3000 at game time 1600,
// and 0 at 5000. The last-chance check compares with exactly 0 and relies on this floor. There
// must be a VaultInfo.
static void CountDown(Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    const std::int64_t left = player.vaultInfo().TargetTime - contexts.gameFlow().gameTime().Time;
    player.ReplaceTimeToVaultExpire(std::max<std::int64_t>(left, 0), {});
}

// The answer to the cancelling already holds the next vault, so no second request is needed to get
// it.
static void AskForNext(Contexts& contexts) {
    Ask(contexts, SetVaultLastChanceCanceled(), [&](const VaultData& next) { TakeOver(contexts, next); });
}

// Serves both the featured queue and the quiet lobby. They share the pending flag, so whichever
// comes first takes it and the other finds nothing to show.
static FeaturedStepStart ShowLastChance(Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    if (!player.isHasPendingVaultLastChance()) return FeaturedStepStart::NothingToShow;
    player.isHasPendingVaultLastChance(false);
    if (player.vaultInfo().Progress == 0) {
        // A request goes out, yet no popup opens, so the queue is told that it has nothing to wait
        // for.
        AskForNext(contexts);
        return FeaturedStepStart::NothingToShow;
    }
    OpenPopup(contexts.popup(), EconomyPopup::VaultPopup);
    return FeaturedStepStart::Shown;
}

// Names the popup along with the step, so that the queue can tell which closing ends it.
static const FeaturedStep lastChance({.Alias = FeaturedQueueStepAlias::VaultLastChance,
                                      .Show = ShowLastChance,
                                      .EndsWhenAskedToClose = {EconomyPopup::VaultPopup}});

/// When its time is up, the player may open the vault once more. Who doesn't gets the next one, and so does who has
/// nothing in it.
static void VaultLastChanceFeature(ecs::Feature& time, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    PopupContext& popups = contexts.popup();

    time.On("VaultExpireTimerStarterSystem", player, {PlayerDataMatcher::VaultInfo()},
            [&](const PlayerDataEntity& vault) {
                // A vault without a timer has to remove the time of the one before. Otherwise the
                // old countdown would run on against the new TargetTime.
                if (vault.vaultInfo().ShowTimer)
                    CountDown(contexts);
                else if (player.hasTimeToVaultExpire())
                    player.RemoveTimeToVaultExpire();
            });
    time.On("VaultExpireTimerUpdateSystem", contexts.gameFlow(), {GameFlowMatcher::GameTime()}, [&] {
        // Stops at 0, so the last-chance check below doesn't start again with every tick. A new
        // vault gets the count going again through the system above.
        if (player.hasTimeToVaultExpire() && player.timeToVaultExpire().TimeLeft > 0) CountDown(contexts);
    });
    // Removal counts too, because a new vault without a timer has to end the last chance of the
    // old one.
    time.On("VaultCheckForLastChanceSystem", player, {AddedOrRemoved(PlayerDataMatcher::TimeToVaultExpire())}, [&] {
        const bool isOver = player.hasTimeToVaultExpire() && player.timeToVaultExpire().TimeLeft == 0;
        player.isVaultLastChance(isOver);
        // A popup that is already open follows the last chance by itself. Only a closed one has to
        // be opened later.
        player.isHasPendingVaultLastChance(isOver && !IsShowingNow(popups, EconomyPopup::VaultPopup));
    });
    time.On("VaultPopupSetToDefautsSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        const auto& [alias, isShown] = popup.popupRequest();
        // A popup that isn't up yet starts on its main page. A repeated request leaves the page of
        // an open one alone.
        if (isShown && alias == EconomyPopup::VaultPopup && !IsShowingNow(popups, alias))
            contexts.gameFlow().isVaultInfoIsShown(false);
    });
    // The info page hides the main one, and the offer with it, so an open popup goes back when the
    // last chance begins.
    time.On("VaultPopupForceSetToDefaultOnLastChanceAtInfoSystem", player, {PlayerDataMatcher::VaultLastChance()},
            [&] { contexts.gameFlow().isVaultInfoIsShown(false); });
    InQuietLobby(
        time, "VaultOpenLastChanceInLobbySystem", contexts, [&] { return player.isHasPendingVaultLastChance(); },
        [&] { ShowLastChance(contexts); });
    // Closing the popup in the last chance means giving the vault up. Before that, closing it
    // costs nothing and the vault stays.
    time.On("VaultCancelLastChanceSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        const auto& [alias, isShown] = popup.popupRequest();
        if (isShown || alias != EconomyPopup::VaultPopup) return;
        // The player has seen the offer, so neither the queue nor the lobby may bring it back.
        player.isHasPendingVaultLastChance(false);
        // Whoever may have paid for it doesn't give it up.
        PurchasesContext& purchases = contexts.purchases();
        if (player.isVaultLastChance() && !purchases.isVaultPurchasing() && !purchases.isVaultPaymentPending())
            AskForNext(contexts);
    });
}

// Undoes the flag and the wallet hold that OpenVault sets. It also runs when the popup closes with
// nothing bought, so it has to work without a hold.
static void EndPurchase(Contexts& contexts) {
    contexts.purchases().isVaultPurchasing(false);
    ReleaseWallet(contexts.gameInfo(), WalletHolder::Vault);
}

/// The server says what comes next. Until it does, at least nobody pays for an empty vault.
static void LeaveOpened(Contexts& contexts) {
    // This handler also runs without an answer, with an empty value, which is what makes the
    // fallback below possible.
    AskAndWait(contexts, GetCurrentVaultRequest(), [&](const auto& next) {
        if (next) return TakeOver(contexts, *next);
        if (!contexts.playerData().hasVaultInfo()) return;
        VaultInfoComponent opened = contexts.playerData().vaultInfo();
        // The popup offers the opening only when Progress is above 0, and ShowLastChance passes
        // over a vault with 0. So this one value is enough to take the offer away.
        opened.Progress = 0;
        contexts.playerData().Put(opened);
    });
}

/// The popup shows how the vault is opened when the player has read that it is paid for. Where there is no popup any
/// more, nothing is left to show.
static void VaultPurchaseFeature(ecs::Feature& purchase, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    PopupContext& popups = contexts.popup();

    purchase.On("VaultMobilePurchaseResultHandlerSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
                [&](const PurchasesEntity& entity) {
                    const PurchasedProductComponent& product = entity.purchasedProduct();
                    const auto* bought = GetPurchaseInProgress(contexts.gameInfo(), product.Id);
                    // Results of other purchases come by here too. Without a purchase in progress
                    // for this id, or with another source, the vault stays untouched.
                    if (!bought || bought->Source != PurchaseSource::Vault) return;
                    // Written for each result of the vault, so a later success or plain failure
                    // clears it. EndPurchase leaves it alone: the player can close the popup in
                    // the last chance and still keep a vault whose payment is on its way.
                    contexts.purchases().isVaultPaymentPending(
                        !product.IsSuccessful && product.FailureReason == StoreFailureReason::ExistingPurchasePending);
                    if (!product.IsSuccessful) {
                        EndPurchase(contexts);
                        // While money is on its way, the vault may have more time.
                        player.ReplaceMakeVaultUpdate(false);
                    } else if (contexts.purchases().isVaultPurchasing()) {
                        // This marker waits until the purchase result popup is closed. The next
                        // system picks it up.
                        player.CreateEntity().isVaultPurchased(true);
                    } else {
                        // The flag is already off if the vault popup was closed in the meantime.
                        // Then no opening is shown and only the data moves on.
                        LeaveOpened(contexts);
                    }
                });
    purchase.On("VaultOpenWellDoneInLobbySystem", popups, {PopupMatcher::PopupRequest()},
                [&](const PopupEntity& closed) {
                    const auto& [alias, isShown] = closed.popupRequest();
                    const auto purchased = player.GetGroup(PlayerDataMatcher::VaultPurchased()).entities();
                    // Purchases from elsewhere close the same result popup. The marker tells that
                    // this one was for the vault.
                    if (isShown || alias != EconomyPopup::PurchaseResult || purchased.size() == 0) return;
                    // Used up here, or the next result popup to close would open the vault again.
                    for (PlayerDataEntity& each : purchased) each.Destroy();
                    LeaveOpened(contexts);
                    // Only the flag goes. The wallet stays held while the coins fly, until closing
                    // the vault popup calls EndPurchase.
                    contexts.purchases().isVaultPurchasing(false);
                    if (PopupEntity* vault = GetPopupShowingEntity(popups, EconomyPopup::VaultPopup)) {
                        // Marked before the update is asked for, because the view's PopupUpdated
                        // reads the mark and takes it off.
                        vault->isVaultBoughtPopup(true);
                        vault->isPopupUpdated(true);
                    }
                });
    purchase.On("VaultPopupClosedSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& closed) {
        if (!closed.popupRequest().Show && closed.popupRequest().Alias == EconomyPopup::VaultPopup)
            EndPurchase(contexts);
    });
}

/// A pot of coins that each match adds to. The server owns it; the game keeps a copy and counts the time that is left.
void VaultFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {VaultDataFeature, VaultProgressFeature, VaultLastChanceFeature, VaultPurchaseFeature});
}

}  // namespace game
