/*
 * Carries chat and emoji between the two seats of a table and answers for opponents that no player
 * controls. Messages from clients come in through two hub handlers, which check the table and find
 * the speaker's seat before Pass sends them on or plans a reply. Say picks the way out: ChatHub
 * where the board has an Invite, a table event with an emoji otherwise. The other answers store
 * chat preferences and tell clients the limits and pictures.
 */
#include "server/answers/Chat.h"

#include <algorithm>
#include <map>

#include "backend/records/ChatConfigSection.h"
#include "backend/records/ChatMessageTO.h"
#include "backend/records/ChatSettingTO.h"
#include "backend/records/EmoticonRequest.h"
#include "backend/requests/GetChatConfig.h"
#include "backend/requests/GetChatSettingsRequest.h"
#include "backend/requests/SetChatSoundEffectsSettings.h"
#include "backend/requests/SwitchEmojiChatRequest.h"
#include "engine/scene/Stage.h"
#include "engine/text/Characters.h"
#include "practice/Preferences.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "server/answers/Switches.h"
#include "util/Enum.h"

namespace game::practice {

/// Characters that players may write at once, and that are shown beside a portrait.
constexpr int longestMessage = 196, longestBubble = 34;

static const Answer<SetChatSoundEffectsSettings> sound([](Call& call, const SetChatSoundEffectsSettings& request) {
    call.player->Get<Preferences>().ChatSound = request.Enabled;
});

static const Answer<SwitchEmojiChatRequest> onOff([](Call& call, const SwitchEmojiChatRequest& request) {
    call.player->Get<Preferences>().Chat = request.Enabled;
});

static const Answer<GetChatConfig> config([](Call& call, const GetChatConfig&) {
    // The chat handler below holds senders to longestMessage; longestBubble is just told to the
    // client.
    return ChatConfigSection{longestBubble, call.player->Get<Preferences>().ChatSound, longestMessage};
});

static const Answer<GetChatSettingsRequest> pictures([](Call& call, const GetChatSettingsRequest&) {
    ChatSettingTO settings;
    for (const ChatEmojiType emoji : ValuesOf<ChatEmojiType>()) {
        if (emoji == ChatEmojiType::None) continue;
        std::string name = ToText(emoji);
        // The pictures have names in lower case. The letter is unsigned because tolower is
        // undefined for most negative values.
        std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
        settings.Emojis.push_back({emoji, call.server.http.url() + "/art/emoji/" + name + ".png"});
    }
    settings.Status = "ok";
    return settings;
});

// The emoji travels as its number in text, which Say and ReplyTo read back.
static ChatMessageTO Face(ChatEmojiType emoji) {
    return {.Message = std::to_string(static_cast<int>(emoji)), .Type = MessageType::Emoticon};
}

static ChatMessageTO Words(std::string text) { return {.Message = std::move(text), .Type = MessageType::Message}; }

/// Friends have the chat; at all other tables there are only emoji.
static void Say(PracticeServer& server, Room& room, const Seat& speaker, ChatMessageTO message) {
    const Seat& listener = room.Other(speaker);
    // Without an Invite the text has to be an emoji's number, as Face writes it: stoi throws on
    // words.
    if (!room.game.board.Invite)
        return room.Tell(listener, "UseEmoticon", EmoticonRequest{speaker.id, std::stoi(message.Message)});
    if (!listener.player) return;
    // Set from the seats, so ids that a client wrote into its message are replaced.
    message.SenderId = speaker.id;
    message.ReceiverId = listener.id;
    server.hubs.Send(*listener.player, "ChatHub", "MessageReceived", message);
}

void Comment(PracticeServer& server, Room& room, const Seat& speaker, int lead) {
    // An even match, with a lead of 0, counts as being behind.
    const bool isAhead = lead > 0;
    if (room.game.board.Invite)
        Say(server, room, speaker, Words(isAhead ? "This is my evening!" : "The dice like you tonight."));
    else
        Say(server, room, speaker, Face(isAhead ? ChatEmojiType::Happy : ChatEmojiType::Scared));
}

static ChatMessageTO ReplyTo(const ChatMessageTO& message) {
    using enum ChatEmojiType;
    static const std::string words[] = {"So they say!", "I'll think of that when I roll.",
                                        "You talk well. Do you play as well?", "Another cup of tea, then?"};
    static const std::map<ChatEmojiType, ChatEmojiType> faces{
        {Taunting, Angry},    {WellDone, Happy}, {Happy, WellDone}, {Dollars, Crying},
        {Sleeping, Taunting}, {Angry, Scared},   {Scared, Dollars}, {Crying, WellDone}};
    // The length in bytes picks the sentence, so the same text brings the same reply: "Hello" has
    // 5, and 5 % 4 is 1, which is the second one.
    if (message.Type == MessageType::Message) return Words(words[message.Message.size() % std::size(words)]);
    return Face(faces.at(static_cast<ChatEmojiType>(std::stoi(message.Message))));
}

/// The folk answer what they have heard last, as soon as they have thought of something.
static void Pass(PracticeServer& server, Room& room, const Seat& speaker, const ChatMessageTO& message) {
    Seat& listener = room.Other(speaker);
    if (listener.hasLeft) throw Refusal(404);
    if (listener.player) return Say(server, room, speaker, message);
    // The reply is worked out now, not when it is due, so an emoji that faces doesn't list throws
    // here, before anything is planned. The callback keeps references to the server, the room and
    // the seat, so these must still exist when it runs.
    listener.reply = engine::Stage::current().After(
        2, [&server, &room, &listener, reply = ReplyTo(message)] { Say(server, room, listener, reply); });
}

/// Who writes is who is connected, and who reads sits on the other side of the table, whatever the message says.
static const HubAnswer<ChatMessageTO, void> chat("ChatHub", "SendMessage",
                                                 [](HubClient& client, const ChatMessageTO& sent) {
                                                     Room* room = client.server.rooms.Find(client.player);
                                                     // The length is counted in characters rather than
                                                     // bytes, so letters that take several bytes don't
                                                     // shorten what may be written: 196 pass, 197 are
                                                     // refused.
                                                     if (!room || !room->game.board.Invite ||
                                                         engine::ToCharacters(sent.Message).size() > longestMessage)
                                                         throw Refusal(403);
                                                     Pass(client.server, *room, *room->SeatOf(client.player), sent);
                                                 });

static const HubAnswer<EmoticonRequest, void> emoji("GameplayHub", "UseEmoticon",
                                                    [](HubClient& client, const EmoticonRequest& sent) {
                                                        Room* room = client.server.rooms.Find(client.player);
                                                        // The other half of the rule: tables with an Invite
                                                        // take their messages through ChatHub.
                                                        if (!room || room->game.board.Invite) throw Refusal(403);
                                                        Pass(client.server, *room, *room->SeatOf(client.player),
                                                             Face(static_cast<ChatEmojiType>(sent.Message)));
                                                    });

static const Command say("say Good evening!", "the player's opponent says something: a text or, by its name, an emoji",
                         [](PracticeServer& server, Player& player, const Command::Words& words) {
                             Room* room = server.rooms.Find(player);
                             if (!room) throw std::runtime_error("The player sits at no table.");
                             const auto emoji = ParseEnum<ChatEmojiType>(words.at(0));
                             // Speaks for the other seat and at once, without the delay in Pass.
                             // The first word alone decides whether it is an emoji; further words
                             // are then dropped.
                             Say(server, *room, room->Other(*room->SeatOf(player)),
                                 emoji ? Face(*emoji) : Words(Command::Join(words)));
                         });

}  // namespace game::practice
