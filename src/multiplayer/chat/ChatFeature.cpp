/*
 * Holds the rules for talking in a match: whether the player can talk, what is sent and received,
 * and how news is shown. Everything said becomes an entity in the chat context with a speaker and
 * either a text or an emoji, whichever side it came from. Separate rules then react to that entity
 * by sending it, playing a sound, marking it unread or showing a bubble, so each of them has to
 * look at the speaker first. The enable flag, the sound flag and the typed text are shared through
 * the same context. Cleanup after a match removes the messages and the typed text but leaves the
 * settings.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ChatConfigSection.h"
#include "backend/records/ChatSettingTO.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/GameplayConfig.h"
#include "backend/requests/GetChatConfig.h"
#include "backend/requests/GetChatSettingsRequest.h"
#include "backend/requests/SetChatSoundEffectsSettings.h"
#include "backend/requests/SwitchEmojiChatRequest.h"
#include "contexts/Chat.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/KeptSwitch.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/chat/Chat.h"
#include "popups/Bubbles.h"
#include "popups/MatchPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "util/Logger.h"

namespace game {

/// Whether the player hears of anything, and how.
static void ChatSettingsFeature(ecs::Feature& settings, Contexts& contexts) {
    // References into the contexts may be captured by reference in the rules below, but the local
    // lambda enableForFriends is captured by value, because the rules run after this function has
    // returned.
    ChatContext& chat = contexts.chat();
    PlayWithFriendsContext& friends = contexts.playWithFriends();

    // Friends can always write to each other. Otherwise it is as the player wants, which is kept meanwhile.
    auto& wanted = settings.Keep<std::optional<bool>>();
    // Empty means that nothing is being overridden. The test is for an empty optional and not for
    // false: if the player had the chat off, wanted holds false, and a second call must not
    // overwrite it with the forced true.
    const auto enableForFriends = [&] {
        if (!IsTextChatOn(contexts)) return;
        if (!wanted) wanted = chat.isChatEnable();
        chat.isChatEnable(true);
    };
    // The old wish is dropped before the new flag is set. If this happens during a match with a
    // friend, enableForFriends then keeps the value from the config as the wish and forces the
    // flag on again.
    OnConfig(settings, "InitChatStateSystem", contexts, [&, enableForFriends](const ConfigSignature& config) {
        if (!config.Gameplay) return;
        wanted.reset();
        chat.isChatEnable(config.Gameplay->ChatEnabled);
        enableForFriends();
    });
    settings.On("ForceChatEnableForPvFMatchSystem", friends, {PlayWithFriendsMatcher::PlayWithFriend()},
                enableForFriends);
    settings.On("RevertChatEnableAfterPvFMatchSystem", friends,
                {ecs::Removed(PlayWithFriendsMatcher::PlayWithFriend())}, [&] {
                    // The mode can be switched off and on again within one handler, so the flag is
                    // looked at once more before reverting. The exchange empties wanted as it is
                    // read: a kept false puts the chat back to off, and the next match with a
                    // friend starts with nothing kept.
                    if (!friends.isPlayWithFriend() && wanted) chat.isChatEnable(*std::exchange(wanted, std::nullopt));
                });

    auto& question = settings.Keep<engine::Subscription>();
    settings.On("GetChatConfigSystem", chat, {ChatMatcher::ChatEnable()}, [&] {
        // Between friends the flag is forced, so its change is no reason to ask.
        if (!chat.isChatEnable() || friends.isPlayWithFriend()) return;
        question = AskPatiently(contexts, GetChatConfig(), [&](const ChatConfigSection& config) {
            chat.ReplaceChatSoundEnabled(config.ChatSoundEnabled);
            chat.ReplaceOpponentBubbleMaxLength(config.BubbleMaxLength);
            chat.ReplaceLengthOfInputMessage(config.InputMaxLength);
        });
    });

    auto& chatSwitch = settings.Keep<KeptSwitch<SwitchEmojiChatRequest>>(contexts);
    auto& soundSwitch = settings.Keep<KeptSwitch<SetChatSoundEffectsSettings>>(contexts);
    settings.EachFrame("SaveChatSoundSettingBackendSystem", [&] {
        // The server is told the player's own wish and not the forced flag: with wanted false and
        // the chat forced on, false is followed. Before there is a config the flag says nothing
        // about the player, so nothing is followed.
        if (contexts.gameInfo().hasConfig()) chatSwitch.Follow(wanted.value_or(chat.isChatEnable()));
        // Without the component there is no sound setting yet, and following a made-up value could
        // overwrite the one on the server.
        if (chat.hasChatSoundEnabled()) soundSwitch.Follow(chat.chatSoundEnabled().Value);
    });
}

/// The server may have pictures of its own for the emoji.
static void EmojiPicturesFeature(ecs::Feature& pictures, Contexts& contexts) {
    auto& question = pictures.Keep<engine::Subscription>();
    OnConfig(pictures, "RequestChatSettingsSystem", contexts, [&](const ConfigSignature&) {
        if (!IsCustomEmojiChatFeatureOn(contexts.gameInfo())) return;
        question = AskPatiently(contexts, GetChatSettingsRequest(), [&](const ChatSettingTO& settings) {
            GameResourcesContext& resources = contexts.gameResources();
            // This has to come before the loop that destroys the known pictures, so that a failed
            // answer leaves them in place.
            if (settings.Status != "ok") return Log().Error("Wrong attempt to make a GetChatSettingsRequest!");
            // The old set goes completely before the new one is added; otherwise an emoji could
            // have two pictures.
            for (GameResourcesEntity& known : resources.GetGroup(GameResourcesMatcher::EmojiChatItemInfo()).entities())
                known.Destroy();
            for (const EmojiTO& emoji : settings.Emojis)
                resources.CreateEntity().AddEmojiChatItemInfo(emoji.Type, emoji.ImageUrl);
        });
    });
}

static void SendToFriend(Contexts& contexts, MessageType type, std::string message) {
    // Without an opponent entity the message is dropped silently, though it stays in the player's
    // own chat.
    if (const GameInfoEntity* opponent = OpponentEntity(contexts.gameInfo()))
        MakeSimpleCall(contexts.backend(), chathub::Method::SendMessage,
                       ChatMessageTO{.ReceiverId = opponent->playerInfo().Id, .Message = message, .Type = type});
}

static void Send(Contexts& contexts, ChatEmojiType emoji) {
    // Both ways carry the number of the emoji, but they differ in whose id goes with it: a friend
    // gets a chat message addressed to the opponent, with the number as text, while the gameplay
    // hub gets the player's own id and the plain number.
    const int number = static_cast<int>(emoji);
    if (contexts.playWithFriends().isPlayWithFriend())
        return SendToFriend(contexts, MessageType::Emoticon, std::to_string(number));
    if (const GameInfoEntity* player = PlayerEntity(contexts.gameInfo()))
        contexts.dI().signalRManager()->gameplayHub.SendEmoticon(player->playerInfo().Id, number);
}

static void Receive(ChatContext& chat, std::optional<ChatEmojiType> emoji) {
    // The number from the gameplay hub is cast without a check, so it may match no emoji. Counting
    // it among the declared values drops such numbers here, along with None and text that could
    // not be parsed, before any view has to draw them.
    if (emoji && emoji != ChatEmojiType::None && std::ranges::count(ValuesOf<ChatEmojiType>(), *emoji))
        chat.CreateEntity().AddEmojiMessage(GameplayPlayerType::Opponent, *emoji);
}

/// Some servers don't say who has written.
static void Receive(Contexts& contexts, const ChatMessageTO& message) {
    // Longer texts from the opponent are cut to this length before they are stored, so the bubble
    // and the chat both get the short form.
    static constexpr int LongestMessage = 196;
    ChatContext& chat = contexts.chat();
    // A message without a sender counts as the opponent's. One that names a sender must name the
    // opponent, so the player's own message coming back would not appear a second time.
    if (message.SenderId && GetPlayerType(contexts.gameInfo(), message.SenderId) != GameplayPlayerType::Opponent)
        return;
    // Emoticons are taken even when text chat is off; a text is then dropped.
    if (message.Type == MessageType::Emoticon)
        Receive(chat, ParseEnum<ChatEmojiType>(message.Message));
    else if (IsTextChatOn(contexts))
        chat.CreateEntity().AddTextMessage(GameplayPlayerType::Opponent, Shortened(message.Message, LongestMessage));
}

static bool IsOfPlayer(const ChatEntity& message) { return SpeakerOf(message) == GameplayPlayerType::Player; }

static void ChatMessagesFeature(ecs::Feature& messages, Contexts& contexts) {
    ChatContext& chat = contexts.chat();

    // The subscriptions are kept with the feature, since heard would otherwise end with this
    // function while the hubs still have messages to deliver.
    auto& heard = messages.Keep<engine::Subscriptions>();
    messages.AtStart("ChatMessageReceiverSystem", [&] {
        SignalrManager& hubs = *contexts.dI().signalRManager();
        heard += hubs.chatHub.OnMessageReceived([&](const ChatMessageTO& message) { Receive(contexts, message); });
        heard += hubs.gameplayHub.OnEmoticonReceived(
            [&](const EmoticonRequest& emoji) { Receive(chat, static_cast<ChatEmojiType>(emoji.Message)); });
    });

    messages.On("SendChatMessageSystem", contexts.input(), {InputMatcher::ChatSendMessage()}, [&] {
        // The text is copied, because the component it comes from is emptied before the message is
        // created.
        const std::string text = chat.hasChatInputText() ? chat.chatInputText().Value : "";
        // Empty text and text of spaces only are not sent, and the typed text is left as it is.
        // Only the space character counts as blank here.
        if (text.find_first_not_of(' ') == text.npos) return;
        chat.ReplaceChatInputText("");
        chat.CreateEntity().AddTextMessage(GameplayPlayerType::Player, text);
    });
    messages.On("ChatMessageSenderSystem", chat, {ChatMatcher::TextMessage()}, [&](const ChatEntity& message) {
        // The rule also runs for texts received from the opponent; without this test they would be
        // sent straight back.
        if (IsOfPlayer(message)) SendToFriend(contexts, MessageType::Message, message.textMessage().Text);
    });
    messages.On("ChatEmojiSenderSystem", chat, {ChatMatcher::EmojiMessage()}, [&](const ChatEntity& message) {
        // An emoji picked while the chat is disabled still becomes an entity, but it goes no
        // further than this device.
        if (IsOfPlayer(message) && chat.isChatEnable()) Send(contexts, message.emojiMessage().Emoji);
    });

    messages.On("PlayChatMessageSoundSystem", chat, {ChatMatcher::TextMessage()}, [&](const ChatEntity& message) {
        if (!chat.hasChatSoundEnabled() || !chat.chatSoundEnabled().Value) return;
        contexts.dI().soundManager()->PlayOnce(
            IsOfPlayer(message) ? SoundsEnum::ChatMessageSent : SoundsEnum::ChatMessageReceived,
            SoundGroup::SoundEffect);
    });
}

/// What is said while the chat is closed counts as unread, and shows at the table.
static void ChatNewsFeature(ecs::Feature& news, Contexts& contexts) {
    ChatContext& chat = contexts.chat();
    PopupContext& popups = contexts.popup();
    // This lambda holds only a reference to the popup context, so the rules below copy it; a
    // reference to the lambda itself would dangle after this function returns.
    const auto isOpen = [&] { return IsShowingNow(popups, MultiplayerPopup::MessageChat); };

    news.On("ChatReceivedMessageStatusSystem", chat, {Messages()}, [=](ChatEntity& message) {
        if (!IsOfPlayer(message) && !isOpen()) message.isNewMessage(true);
    });
    // Whoever says something else takes back what they have said before.
    news.On("ShowChatBubbleSystem", chat, {Messages()}, [&, isOpen](const ChatEntity& message) {
        const bool isText = message.hasTextMessage();
        // The player's own text gets no bubble, but the player's own emoji does.
        if (!chat.isChatEnable() || isOpen() || (isText && IsOfPlayer(message))) return;
        // A face would lie over them.
        if (!isText && IsShowingNow(popups, {MatchPopup::PlayerStatsWidget, MatchPopup::OpponentStatsWidget})) return;
        PopupEntity& bubble = popups.CreateEntity();
        if (isText) {
            // The opponent's new text replaces their emoji bubble, and below their new emoji
            // replaces their text bubble. The player's own emoji leaves what the opponent has said
            // in place.
            CloseBubble(popups, BubbleAlias::OpponentEmojiBubble);
            bubble.Put(message.textMessage());
            bubble.AddBubbleDuration(2);
            // ShowBubble goes on last, when the entity already carries what the bubble is to show.
            bubble.AddShowBubble(BubbleAlias::ChatMessageOpponent);
        } else {
            if (!IsOfPlayer(message)) CloseBubble(popups, BubbleAlias::ChatMessageOpponent);
            bubble.Put(message.emojiMessage());
            bubble.AddShowBubble(IsOfPlayer(message) ? BubbleAlias::UserEmojiBubble : BubbleAlias::OpponentEmojiBubble);
        }
    });
    OnPopupOpened(news, "ChangeMessageStatusOnChatOpenSystem", contexts, {MultiplayerPopup::MessageChat}, [&] {
        for (ChatEntity& message : chat.GetGroup(ChatMatcher::NewMessage()).entities()) message.isNewMessage(false);
        // Only the opponent's bubbles are closed, since what they say can now be read in the chat.
        for (const BubbleAlias alias : {BubbleAlias::ChatMessageOpponent, BubbleAlias::OpponentEmojiBubble})
            CloseBubble(popups, alias);
    });
}

void ChatFeature(ecs::Feature& chat, Contexts& contexts) {
    AddFeatures(chat, contexts, {ChatSettingsFeature, EmojiPicturesFeature, ChatMessagesFeature, ChatNewsFeature});

    chat.On("CloseChatWhenDoubleOfferSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
            [&](const PopupEntity& popup) {
                // The request entity also exists for a popup that is closing, so Show is tested as
                // well as the alias. Only the emoji picker is closed here, not the message chat.
                if (popup.popupRequest().Alias == MatchPopup::DoubleOffer && popup.popupRequest().Show)
                    ClosePopup(contexts.popup(), MultiplayerPopup::EmojiChat);
            });
    OnMatchingState(chat, "ChatCleanupSystem", contexts, MatchingState::Cleanup, [&] {
        // Messages of this match must not show in the next one. The flags for chat and sound are
        // not messages and outlive the match.
        for (ChatEntity& message : contexts.chat().GetGroup(Messages()).entities()) message.Destroy();
        if (contexts.chat().hasChatInputText()) contexts.chat().RemoveChatInputText();
    });
}

}  // namespace game
