#pragma once

#include <string>

#include "contexts/Chat.h"

/// What the players of a match say to each other: emoji at every table, texts too among friends. Each message is an
/// entity of the Chat context with EmojiMessage or TextMessage, until the match is left.
namespace game {

class Contexts;
class UrlImage;

/// Whether the players at the table may write to each other.
bool IsTextChatOn(Contexts& contexts);
/// For the player; ChatFeature sends it.
void SendEmoji(ChatContext& chat, ChatEmojiType emoji);

const ecs::MatcherOf<ChatEntity>& Messages();
std::vector<ChatEntity*> MessagesInOrder(ChatContext& chat);
GameplayPlayerType SpeakerOf(const ChatEntity& message);

/// The server's picture for it or, where it has none, the game's own.
void ShowEmoji(UrlImage& image, ChatEmojiType emoji, Contexts& contexts);
/// "welldone", as pictures and sounds are named.
std::string NameOf(ChatEmojiType emoji);

/// Longer ones end in "...".
std::string Shortened(const std::string& text, int maxLength);

}  // namespace game
