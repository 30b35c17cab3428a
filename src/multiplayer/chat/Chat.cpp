/*
 * Serves the chat's message entities and its emoji: creates the player's emoji messages, lists
 * messages oldest first, tells who speaks, finds pictures and cuts long texts. Text and emoji
 * messages differ by their component, and Messages is the one matcher that covers both.
 */
#include "multiplayer/chat/Chat.h"

#include "contexts/Contexts.h"
#include "contexts/GameResources.h"
#include "contexts/PlayWithFriends.h"
#include "engine/render/Sprite.h"
#include "engine/text/Characters.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/GameplayPlayerType.h"
#include "ui/widgets/UrlImage.h"
#include "util/Enum.h"

namespace game {

bool IsTextChatOn(Contexts& contexts) {
    return contexts.playWithFriends().isPlayWithFriend() && IsChatFeatureOn(contexts.gameInfo());
}

void SendEmoji(ChatContext& chat, ChatEmojiType emoji) {
    chat.CreateEntity().AddEmojiMessage(GameplayPlayerType::Player, emoji);
}

const ecs::MatcherOf<ChatEntity>& Messages() {
    static const auto messages = ChatMatcher::AnyOf({ChatMatcher::TextMessage(), ChatMatcher::EmojiMessage()});
    return messages;
}

// Sorted by creationIndex, as the group's own order isn't relied on; the pointers belong to the
// context and end with their entities.
std::vector<ChatEntity*> MessagesInOrder(ChatContext& chat) {
    std::vector<ChatEntity*> messages;
    for (ChatEntity& message : chat.GetGroup(Messages()).entities()) messages.push_back(&message);
    std::ranges::sort(messages, {}, &ChatEntity::creationIndex);
    return messages;
}

// Expects an entity matched by Messages: without a text it is read as an emoji message.
GameplayPlayerType SpeakerOf(const ChatEntity& message) {
    return message.hasTextMessage() ? message.textMessage().PlayerType : message.emojiMessage().PlayerType;
}

void ShowEmoji(UrlImage& image, ChatEmojiType emoji, Contexts& contexts) {
    std::string url;
    const auto pictures = contexts.gameResources().GetGroup(GameResourcesMatcher::EmojiChatItemInfo());
    for (const GameResourcesEntity& picture : pictures.entities())
        if (picture.emojiChatItemInfo().Type == emoji) url = picture.emojiChatItemInfo().ImageUrl;
    image.standIn(engine::Sprite::Find("emoji/" + NameOf(emoji)));
    image.Show(url);
}

std::string NameOf(ChatEmojiType emoji) {
    std::string name = ToText(emoji);
    // std::tolower is undefined for negative char values, hence unsigned char.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return name;
}

// Counts characters, not bytes, and the dots are part of the limit: with 7, "Well played" keeps 4
// and becomes "Well...". Limits below 3 count as 3, so the length left for the text can't fall
// below zero.
std::string Shortened(const std::string& text, int maxLength) {
    static constexpr std::u32string_view Rest = U"...";
    std::u32string characters = engine::ToCharacters(text);
    const auto length = static_cast<std::size_t>(std::max(maxLength, static_cast<int>(Rest.size())));
    if (characters.size() <= length) return text;
    characters.resize(length - Rest.size());
    return engine::ToUtf8(characters.append(Rest));
}

}  // namespace game
