/*
 * Keeps rewards in messages until the player collects them. SendReward numbers the items and the
 * message, stores it among the player's open messages and shows these to the client. The client
 * then collects item by item, naming message and attachment, and a message disappears with its
 * last item. When the client reports that it is initialized, it gets the wallet and the open
 * messages again, so nothing uncollected is lost from sight.
 */
#include "server/answers/Messages.h"

#include <algorithm>

#include "backend/records/CollectAttributes.h"
#include "backend/records/EmptyObject.h"
#include "backend/records/GenericCollectResponseData.h"
#include "backend/requests/ItemCollectedRequest.h"
#include "practice/Messages.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "server/answers/Items.h"
#include "server/answers/Wallet.h"

namespace game::practice {

// Sends the whole list of open messages, not just the newest, and sends nothing when the list is
// empty.
static void Show(PracticeServer& server, Player& player) {
    const auto& open = player.Get<practice::Messages>().Open;
    if (!open.empty()) server.hubs.Send(player, "PlayerHub", "UpdateCollectMessages", open);
}

// Coins have no item number, so that is 0, and the sum stands where items have their uses. The
// attachment id stays empty until SendReward fills it in.
CollectRewardItemData CoinsToCollect(const PracticeServer& server, std::int64_t coins) {
    return {{}, 0, coins, ItemType::Coins, "coins", server.http.url() + "/art/objects/pouch.png", false};
}

CollectRewardItemData ItemToCollect(const PracticeServer& server, int item, int uses) {
    const Item& given = ItemWithId(item);
    return {{}, item, uses, ItemType::VirtualItem, given.name, PictureOf(server, given), given.kind == Item::Permanent};
}

void SendReward(PracticeServer& server, Player& player, std::vector<CollectRewardItemData> items,
                CollectMessageType reason, const std::string& title, const std::string& source) {
    auto& messages = player.Get<practice::Messages>();
    // Attachment ids start at "1" in each message, so an item is known only by message and
    // attachment together.
    for (std::size_t i = 0; i < items.size(); ++i) items[i].AttachmentId = std::to_string(i + 1);
    CollectAttachmentData reward;
    // The number goes up and is never given twice, even after messages are gone. The collecting
    // below relies on that to tell old messages from ones that were never sent.
    reward.MessageId = std::to_string(++messages.LastId);
    reward.MessageType = reason;
    reward.Title = title;
    reward.Items = std::move(items);
    reward.Attributes = std::make_shared<CollectAttributes>(CollectAttributes{source, {}});
    messages.Open.push_back(std::move(reward));
    Show(server, player);
}

static const HubAnswer<EmptyObject, void> initialized("PlayerHub", "OnInitialized",
                                                      [](HubClient& client, const EmptyObject&) {
                                                          ShowWallet(client.server, client.player);
                                                          Show(client.server, client.player);
                                                      });

/// What was collected before succeeds again: the client has only missed the answer.
static const Answer<ItemCollectedRequest> collect([](Call& call, const ItemCollectedRequest& request) {
    // With LastId at 3 and just message 3 open, a request for 2 was answered before and succeeds
    // without a reward, while 4 was never sent and is refused.
    if (std::stoi(request.MessageId) > call.player->Get<practice::Messages>().LastId) throw Refusal(404);
    auto& open = call.player->Get<practice::Messages>().Open;
    const auto message = std::ranges::find(open, request.MessageId, &CollectAttachmentData::MessageId);
    if (message == open.end()) return GenericCollectResponseData{true};
    const auto item = std::ranges::find(message->Items, request.AttachmentId, &CollectRewardItemData::AttachmentId);
    if (item == message->Items.end()) return GenericCollectResponseData{true};
    // Amount means uses for an item and a sum for coins; whatever isn't a virtual item is paid out
    // as coins.
    if (item->Type == ItemType::VirtualItem)
        GiveItem(*call.player, item->ItemId, static_cast<int>(item->Amount));
    else
        MoveCoins(*call.player, item->Amount);
    // The item is erased after it was given, since giving still reads from it. Once it is gone,
    // the same request finds nothing and gives nothing a second time.
    message->Items.erase(item);
    if (message->Items.empty()) open.erase(message);
    return GenericCollectResponseData{true};
});

static const Command present("present 500 24", "coins in a message, to be collected, and items by their numbers",
                             [](PracticeServer& server, Player& player, const Command::Words& words) {
                                 // "present 500 24" makes one message with two attachments: 500
                                 // coins, and item 24 with 5 uses.
                                 std::vector rewards{CoinsToCollect(server, std::stoll(words.at(0)))};
                                 for (std::size_t i = 1; i < words.size(); ++i)
                                     rewards.push_back(ItemToCollect(server, std::stoi(words[i]), 5));
                                 SendReward(server, player, std::move(rewards), CollectMessageType::Push,
                                            "From the innkeeper", "innkeeper");
                             });

}  // namespace game::practice
