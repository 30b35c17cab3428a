#include "server/answers/Messages.h"

#include <algorithm>

#include "backend/records/ChatMessageTO.h"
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

static void Show(PracticeServer& server, Player& player) {
    const auto& open = player.Get<practice::Messages>().Open;
    if (!open.empty()) server.hubs.Send(player, "PlayerHub", "UpdateCollectMessages", open);
}

void SendPresent(PracticeServer& server, Player& player, CollectAttachmentData present) {
    auto& messages = player.Get<practice::Messages>();
    present.MessageId = std::to_string(++messages.LastId);
    for (std::size_t i = 0; i < present.Items.size(); ++i) present.Items[i].AttachmentId = std::to_string(i + 1);
    messages.Open.push_back(std::move(present));
    Show(server, player);
}

static const HubAnswer<EmptyObject, void> initialized("PlayerHub", "OnInitialized",
                                                      [](HubClient& client, const EmptyObject&) {
                                                          ShowWallet(client.server, client.player);
                                                          Show(client.server, client.player);
                                                      });

/// What was collected before succeeds again: the client has only missed the answer.
static const Answer<ItemCollectedRequest> collect([](Call& call, const ItemCollectedRequest& request) {
    auto& open = call.player->Get<practice::Messages>().Open;
    const auto message = std::ranges::find(open, request.MessageId, &CollectAttachmentData::MessageId);
    if (message == open.end()) return GenericCollectResponseData{true};
    const auto item = std::ranges::find(message->Items, request.AttachmentId, &CollectRewardItemData::AttachmentId);
    if (item == message->Items.end()) return GenericCollectResponseData{true};
    if (item->Type == ItemType::Coins)
        MoveCoins(*call.player, item->Amount);
    else
        GiveItem(*call.player, item->ItemId, static_cast<int>(item->Amount));
    message->Items.erase(item);
    if (message->Items.empty()) open.erase(message);
    return GenericCollectResponseData{true};
});

static const Command present("present", [](PracticeServer& server, const Command::Words& words) {  // present 500
    CollectAttachmentData present;
    present.MessageType = CollectMessageType::Push;
    present.Title = "From the innkeeper";
    present.Description = "Somebody left this on the counter for you.";
    CollectRewardItemData coins;
    coins.Amount = std::stoll(words.at(0));
    coins.Title = "Coins";
    coins.ImageUrl = server.http.url() + "/art/objects/pouch.png";
    present.Items.push_back(std::move(coins));
    for (Player* player : server.players.All()) SendPresent(server, *player, present);
    server.players.Save();
});

/// Who writes is who is connected, whatever the message says.
static const HubAnswer<ChatMessageTO, void> chat(
    "ChatHub", "SendMessage", [](HubClient& client, const ChatMessageTO& sent) {
        ChatMessageTO message = sent;
        message.SenderId = client.player.id();
        if (const Player* receiver = client.server.players.Find(sent.ReceiverId))
            client.server.hubs.Send(*receiver, "ChatHub", "MessageReceived", message);
    });

}  // namespace game::practice
