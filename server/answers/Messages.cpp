#include "server/answers/Messages.h"

#include <algorithm>

#include "backend/records/ChatMessageTO.h"
#include "backend/records/EmptyObject.h"
#include "backend/records/GenericCollectResponseData.h"
#include "backend/requests/ItemCollectedRequest.h"
#include "engine/text/Characters.h"
#include "practice/Messages.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "server/answers/Wallet.h"

namespace game::practice {

static void Show(PracticeServer& server, Player& player) {
    const auto& open = player.Get<practice::Messages>().Open;
    if (!open.empty()) server.hubs.Send(player, "PlayerHub", "UpdateCollectMessages", open);
}

void SendCoins(PracticeServer& server, Player& player, std::int64_t coins, CollectMessageType reason,
               const std::string& title) {
    auto& messages = player.Get<practice::Messages>();
    CollectRewardItemData item;
    item.AttachmentId = "1";
    item.Amount = coins;
    item.Title = "Coins";
    item.ImageUrl = server.http.url() + "/art/objects/pouch.png";
    CollectAttachmentData present;
    present.MessageId = std::to_string(++messages.LastId);
    present.MessageType = reason;
    present.Title = title;
    present.Items.push_back(std::move(item));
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
    if (std::stoi(request.MessageId) > call.player->Get<practice::Messages>().LastId) throw Refusal(404);
    auto& open = call.player->Get<practice::Messages>().Open;
    const auto message = std::ranges::find(open, request.MessageId, &CollectAttachmentData::MessageId);
    if (message == open.end()) return GenericCollectResponseData{true};
    const auto item = std::ranges::find(message->Items, request.AttachmentId, &CollectRewardItemData::AttachmentId);
    if (item == message->Items.end()) return GenericCollectResponseData{true};
    MoveCoins(*call.player, item->Amount);
    message->Items.erase(item);
    if (message->Items.empty()) open.erase(message);
    return GenericCollectResponseData{true};
});

static const Command present("present", [](PracticeServer& server, const Command::Words& words) {  // present 500
    for (Player* player : server.players.All())
        SendCoins(server, *player, std::stoll(words.at(0)), CollectMessageType::Push, "From the innkeeper");
    server.players.Save();
});

/// Who writes is who is connected, and who reads sits on the other side of the table, whatever the message says.
static const HubAnswer<ChatMessageTO, void> chat(
    "ChatHub", "SendMessage", [](HubClient& client, const ChatMessageTO& sent) {
        Room* room = client.server.rooms.Find(client.player);
        if (!room || engine::ToCharacters(sent.Message).size() > longestMessage) throw Refusal(403);
        const Seat& reader = room->Other(*room->SeatOf(client.player));
        ChatMessageTO message = sent;
        message.SenderId = client.player.id();
        message.ReceiverId = reader.id;
        if (reader.player) client.server.hubs.Send(*reader.player, "ChatHub", "MessageReceived", message);
    });

}  // namespace game::practice
