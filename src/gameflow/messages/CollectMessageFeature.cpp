/*
 * Keeps a queue of the rewards that arrive in server messages and walks the player through it. A
 * delivery is stored as a component and read once the moment suits; each of its items then becomes
 * a reward entity, and each message gets a progress entity that counts its items. A
 * ShowNextCollectReward entity removes the reward that was on show and marks the next one, which
 * opens the matching popup. CollectShownReward starts the flight and either reports to the server
 * or adds the coins locally, but the reward itself stays in the queue until the next one is asked
 * for.
 */
#include <algorithm>
#include <utility>

#include "backend/http/IRequestManager.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/CollectAttachmentData.h"
#include "backend/records/CollectMessageData.h"
#include "backend/requests/ItemCollectedRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/messages/CollectMessages.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("CollectMessageFeature");

static auto Rewards(GameFlowContext& gameFlow) {
    return gameFlow.GetGroup(GameFlowMatcher::CollectReward()).entities();
}

static GameFlowEntity* ShownReward(GameFlowContext& gameFlow) {
    for (GameFlowEntity& reward : Rewards(gameFlow))
        if (reward.isCurrentlyShownReward()) return &reward;
    return nullptr;
}

static GameFlowEntity* ProgressOf(GameFlowContext& gameFlow, const std::string& message) {
    for (GameFlowEntity& entity : gameFlow.GetGroup(GameFlowMatcher::CollectMessageProgress()).entities())
        if (entity.collectMessageProgress().MessageId == message) return &entity;
    return nullptr;
}

// Turns one message into one entity per item, plus one for its progress. Three items get the item
// orders 0, 1 and 2, and the progress starts with 3 items, of which 0 are collected. MessageOrder
// is the same for all of them, which keeps the message together in the queue.
static void AddRewards(GameFlowContext& gameFlow, const CollectAttachmentData& message, int messageOrder) {
    int itemOrder = 0;
    for (const CollectRewardItemData& item : message.Items) {
        logger.Debug("Collect message with collect type: {0} and title {1}: ", item.Type, item.Title);
        gameFlow.CreateEntity().Put(CollectRewardComponent{.Type = message.MessageType,
                                                           .CollectType = message.CollectType,
                                                           .CollectBehavior = message.CollectBehavior,
                                                           .MessageTitle = message.Title,
                                                           .Description = message.Description,
                                                           .MessageId = message.MessageId,
                                                           .MessageOrder = messageOrder,
                                                           .AttachmentId = item.AttachmentId,
                                                           .RewardType = item.Type,
                                                           .ItemId = item.ItemId,
                                                           .ItemOrder = itemOrder++,
                                                           .Title = item.Title,
                                                           .Amount = item.Amount,
                                                           .ImageUrl = item.ImageUrl,
                                                           .IsPermanent = item.IsPermanent,
                                                           .Attributes = message.Attributes});
    }
    gameFlow.CreateEntity().AddCollectMessageProgress(message.MessageId, itemOrder, 0);
}

/// The server tells of everything that is still to be collected, also of what waits here already.
static void TakeDelivery(GameFlowContext& gameFlow, const CollectMessageData& delivery) {
    // New messages queue up behind those that wait: if the highest order still present is 2, the
    // next new message gets 3. With an empty queue the numbering starts again at 1.
    int order = 0;
    for (const GameFlowEntity& reward : Rewards(gameFlow)) order = std::max(order, reward.collectReward().MessageOrder);
    for (const CollectAttachmentData& message : delivery.Attachments) {
        // A message counts as known while at least one of its rewards is left, even if others were
        // collected already. Without this check a repeated delivery would queue the same items
        // twice.
        const bool isKnown = std::ranges::any_of(Rewards(gameFlow), [&](const GameFlowEntity& reward) {
            return reward.collectReward().MessageId == message.MessageId;
        });
        if (isKnown) continue;
        if (message.Items.empty())
            logger.Error("Collect message: {0} with id: {1} items are null or empty", message.MessageType,
                         message.MessageId);
        else
            AddRewards(gameFlow, message, ++order);
    }
}

/// Message by message, and in each as the server has ordered them.
static GameFlowEntity* NextReward(GameFlowContext& gameFlow) {
    // Pairs compare by message first and by item second, so (1, 2) comes before (2, 0).
    const auto place = [](const GameFlowEntity& reward) {
        return std::pair(reward.collectReward().MessageOrder, reward.collectReward().ItemOrder);
    };
    GameFlowEntity* next = nullptr;
    for (GameFlowEntity& reward : Rewards(gameFlow))
        if (!next || place(reward) < place(*next)) next = &reward;
    return next;
}

// Ends the reward on show, if there is one. The progress entity goes with the last item:
// ShowNextReward counts an item as soon as it is shown, so for a message of three the count
// reaches 3 while the third is on the screen, and the message is done when that one is removed.
// The message is looked up before the reward is destroyed, because its id comes from the reward.
static void RemoveShownReward(GameFlowContext& gameFlow) {
    GameFlowEntity* shown = ShownReward(gameFlow);
    if (!shown) return;
    GameFlowEntity* message = ProgressOf(gameFlow, shown->collectReward().MessageId);
    shown->Destroy();
    if (message &&
        message->collectMessageProgress().AlreadyCollectedItems == message->collectMessageProgress().MessageItemsCount)
        message->Destroy();
}

static PopupAlias PopupOf(const GameFlowEntity& reward) {
    return reward.collectReward().Type == CollectMessageType::Ads ? LobbyPopup::AdsCollectRewardPopup
                                                                  : LobbyPopup::CollectRewardPopup;
}

static void ShowNextReward(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    GameFlowEntity* next = NextReward(gameFlow);
    // Closes whichever popup doesn't suit the next reward. One that suits it stays open and only
    // changes its content; with nothing left, both close.
    for (const PopupAlias popup : {LobbyPopup::CollectRewardPopup, LobbyPopup::AdsCollectRewardPopup})
        if (!next || PopupOf(*next) != popup) ClosePopup(contexts.popup(), popup);
    if (!next) return;
    if (GameFlowEntity* message = ProgressOf(gameFlow, next->collectReward().MessageId)) {
        // Copied, not referenced, because the replacement writes to the same component. The count
        // is raised before the reward is marked as shown, so a popup that reacts to the mark
        // already reads "item 1/3" for the first of three. The minimum keeps the count from
        // passing the number of items.
        const auto [id, count, collected] = message->collectMessageProgress();
        message->ReplaceCollectMessageProgress(id, count, std::min(collected + 1, count));
    }
    next->isCurrentlyShownReward(true);
}

/// Whoever can't be reached now offers it again later.
static void Report(Contexts& contexts, const CollectRewardComponent& reward) {
    const auto onFailure = [&contexts](std::exception_ptr failure) {
        engine::LogFailure(failure);
        ShowInfoBubble(contexts.popup(), "No answer came. Your reward is kept for you.");
    };
    // The hold is placed before the request leaves, so it is there whenever the answer comes. Only
    // coins touch the wallet.
    if (reward.RewardType == ItemType::Coins) HoldWallet(contexts.gameInfo(), WalletHolder::CollectReward);
    ItemCollectedRequest request;
    request.MessageId = reward.MessageId;
    request.AttachmentId = reward.AttachmentId;
    contexts.dI().requestManager()->Send(std::move(request))([](const auto&) {}, onFailure).Forget();
}

/// The server knows nothing of it: the client counts it by itself, when the first coins arrive.
static void AddToWallet(Contexts& contexts, std::int64_t coins) {
    constexpr double flight = .8;
    // Runs after the delay, so it looks the profile up afresh: the player may have no profile by
    // then, and the coins must be added to the balance of that moment, not to the one at the
    // click.
    const auto add = [&contexts, coins] {
        if (!IsPlayerProfileExist(contexts.playerData())) return;
        PlayerDataEntity& player = PlayerProfile(contexts.playerData());
        player.ReplaceWallet(player.wallet().Coins + coins);
    };
    engine::Stage::current().After(flight, add).Forget();
}

void CollectShownReward(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const GameFlowEntity* shown = ShownReward(gameFlow);
    // The trigger entity lives from the click until the next reward is asked for. While it exists,
    // further clicks do nothing, so one reward can't be reported or paid twice.
    const bool isFlying = gameFlow.GetGroup(GameFlowMatcher::CollectPopupCoinsTrigger()).count() > 0;
    if (!shown || isFlying) return;
    // A copy, so that the steps below don't depend on the entity while new ones are created.
    const CollectRewardComponent reward = shown->collectReward();
    const bool areCoins = reward.RewardType == ItemType::Coins;
    gameFlow.CreateEntity().AddCollectPopupCoinsTrigger(areCoins);
    // Just one side does the counting. An instant reward is never reported; if it is coins, the
    // client adds them, and for other items there is only the flight.
    if (reward.CollectType != CollectType::Instant)
        Report(contexts, reward);
    else if (areCoins)
        AddToWallet(contexts, reward.Amount);
}

/// Only the welcome comes at the table: the first match waits for it.
static bool IsBadMoment(GameFlowContext& gameFlow, const CollectMessageData& delivery) {
    // One welcome bonus is enough to let the whole delivery through at the table or during launch.
    // In the preloader even that has to wait.
    const bool isWelcome = std::ranges::count(delivery.Attachments, CollectMessageType::WelcomeBonus,
                                              &CollectAttachmentData::MessageType) > 0;
    return IsIn(gameFlow, GameState::Preloader) ||
           ((HasSatDown(gameFlow) || gameFlow.isAppLaunchInProgress()) && !isWelcome);
}

static void ReadDelivery(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (!gameFlow.hasUpdateCollectMessageData()) return;
    const std::shared_ptr<CollectMessageData> delivery = gameFlow.updateCollectMessageData().UpdateCollectMessage;
    // The component stays in place, so the next frame tries again. A newer delivery replaces the
    // waiting one, which loses nothing as long as the server lists all that is still to be
    // collected.
    if (delivery && IsBadMoment(gameFlow, *delivery)) return;
    gameFlow.RemoveUpdateCollectMessageData();
    if (!delivery || delivery->Attachments.empty()) return;
    TakeDelivery(gameFlow, *delivery);
    // An open or pending popup means that the chain is already running and will reach the new
    // rewards by itself. Asking here as well would remove the reward on show before the player has
    // collected it.
    if (!IsShowingNowOrPending(contexts.popup(), LobbyPopup::CollectRewardPopup) &&
        !IsShowingNowOrPending(contexts.popup(), LobbyPopup::AdsCollectRewardPopup))
        gameFlow.CreateEntity().isShowNextCollectReward(true);
}

/// Rewards that the server has sent in messages. The player sees and collects them one after another; the end of each
/// one's flight asks for the next.
void CollectMessageFeature(ecs::Feature& collect, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    OnMessage<std::vector<CollectAttachmentData>>(
        collect, contexts, "UpdateCollectMessages", [&](const auto& messages) {
            gameFlow.ReplaceUpdateCollectMessageData(std::make_shared<CollectMessageData>(messages));
        });
    collect.EachFrame("UpdateCollectMessageDataSystem", [&] { ReadDelivery(contexts); });
    collect.On("UpdateCurrentCollectRewardSystem", gameFlow, {GameFlowMatcher::ShowNextCollectReward()}, [&] {
        // Both kinds of trigger go first: a coins trigger left behind would block the click on the
        // next reward. The old reward must also be gone before the next is chosen, since it has
        // the lowest place in the queue and would be picked again.
        for (const auto& done : {GameFlowMatcher::ShowNextCollectReward(), GameFlowMatcher::CollectPopupCoinsTrigger()})
            for (GameFlowEntity& entity : gameFlow.GetGroup(done).entities()) entity.Destroy();
        RemoveShownReward(gameFlow);
        ShowNextReward(contexts);
    });
    collect.On("OpenCollectPopupSystem", gameFlow, {GameFlowMatcher::CurrentlyShownReward()},
               [&](const GameFlowEntity& reward) {
                   if (reward.hasCollectReward()) OpenPopup(contexts.popup(), PopupOf(reward));
               });
}

}  // namespace game
