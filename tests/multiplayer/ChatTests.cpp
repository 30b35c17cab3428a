/*
 * Runs the chat between two friends through the whole game and a practice server. Set-up signs in,
 * waits for the lobby, opens a room and turns the current opponent into the innkeeper, so that
 * messages from the server find a known sender. The tests then write through the input context or
 * push raw hub messages, step the client loop, and read the conversation back from the chat
 * context. Whether chat is enabled is checked as the friend comes and goes.
 */
#include "WholeGame.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "backend/records/GameplayConfig.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayWithFriends.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "multiplayer/chat/Chat.h"
#include "server/answers/Boards.h"
#include "server/answers/Friends.h"

namespace game {

/// With the innkeeper, at the table for friends.
class ChatTests : public WholeGame {
protected:
    ChatTests() { switchedOn = {"messagechat"}; }

    void SetUp() override {
        WholeGame::SetUp();
        SignIn();
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby) && !gameFlow.isAppLaunchInProgress(); }));
        constexpr int tableForFriends = 11;
        server->rooms.Open({practice::BoardWithId(*server, tableForFriends)}, practice::innkeeper,
                           contexts.gameInfo().config().Config->ExtraArgs->UserId);
        // A copy is changed and put back, so the opponent keeps everything but the Id. Messages
        // are matched against that Id, and one from another sender is dropped.
        PlayerInfoComponent opponent = OpponentEntity(contexts.gameInfo())->playerInfo();
        opponent.Id = practice::innkeeper;
        OpponentEntity(contexts.gameInfo())->Put(opponent);
        contexts.playWithFriends().isPlayWithFriend(true);
    }

    void Write(const std::string& text) {
        chat.ReplaceChatInputText(text);
        // The text alone sends nothing; this entity stands for the tap on the button, and the step
        // lets the systems take it up.
        contexts.input().CreateEntity().AddChatSendMessage(SendByEnum::SendButton);
        client->loop.Step();
    }

    /// "I: Hello! They: Happy"
    std::string Said() {
        // Each message ends with a space, so expected texts do too, and an empty string means that
        // nothing was said.
        std::string said;
        for (const ChatEntity* message : MessagesInOrder(chat))
            said += (SpeakerOf(*message) == GameplayPlayerType::Player ? "I: " : "They: ") +
                    (message->hasTextMessage() ? message->textMessage().Text : ToText(message->emojiMessage().Emoji)) +
                    ' ';
        return said;
    }
    std::size_t Unread() { return chat.GetGroup(ChatMatcher::NewMessage()).count(); }

    ChatContext& chat = contexts.chat();
};

TEST_F(ChatTests, FriendsAnswerEachOther) {
    // Blank text stays in the field and makes no request, which is why two requests are expected
    // at the end: one for the text and one for the emoji.
    Write("   ");
    EXPECT_EQ(chat.chatInputText().Value, "   ") << "there is nothing to send";
    Write(" <b>hi</b> ");
    EXPECT_EQ(chat.chatInputText().Value, "");
    // Only the friend's answers count as unread, so four messages in the conversation make two.
    ASSERT_TRUE(Reach([&] { return Unread() == 1; }));
    SendEmoji(chat, ChatEmojiType::Taunting);
    ASSERT_TRUE(Reach([&] { return Unread() == 2; }));
    EXPECT_EQ(Said(), "I:  <b>hi</b>  They: Another cup of tea, then? I: Taunting They: Angry ");
    EXPECT_EQ(Requests("ChatHub.SendMessage"), 2);
}

TEST_F(ChatTests, OnlyTheFriendIsHeardAndOnlyWhatMakesSense) {
    // 196 characters pass unchanged. A longer text is cut to 193 plus three dots, which is 196
    // again.
    const std::string longest(196, 'o'), tooLong(300'000, 'o');
    const struct {
        std::string message, heard;
    } cases[] = {
        {R"({"type":"Message","message":"Hello!"})", "They: Hello! "},
        {R"({"type":"Message","message":"Hello!","sender_id":4711})", ""},
        {R"({"type":"Message","message":")" + longest + "\"}", "They: " + longest + " "},
        {R"({"type":"Message","message":")" + tooLong + "\"}", "They: " + longest.substr(3) + "... "},
        {R"({"type":"Emoticon","message":"4","sender_id":1})", "They: Happy "},
        {R"({"type":"Emoticon","message":"happy"})", "They: Happy "},
        {R"({"type":"Emoticon","message":"5"})", ""},
        {R"({"type":"Emoticon","message":"0"})", ""},
    };
    for (const auto& [message, heard] : cases) {
        server->hubs.SendText(nullptr, "ChatHub", "MessageReceived", message);
        // Some messages must leave no trace, so there is no event to wait for and a fixed number
        // of frames has to do.
        for (int frames = 0; frames < 10; ++frames) client->loop.Step();
        EXPECT_EQ(Said(), heard) << message.substr(0, 100);
        // Removes just the messages, so that the next case starts with an empty conversation and
        // other chat entities survive.
        for (ChatEntity& entity : chat.entities())
            if (entity.hasTextMessage() || entity.hasEmojiMessage()) entity.Destroy();
    }
}

TEST_F(ChatTests, FriendsCanTalkWhateverThePlayerHasChosenForOthers) {
    const auto setFriend = [&](bool isThere) {
        contexts.playWithFriends().isPlayWithFriend(isThere);
        client->loop.Step();
    };
    // Set-up has already brought the friend, who must leave first so that the player's own choice
    // can be set.
    setFriend(false);
    for (const bool isWanted : {true, false}) {
        // The choice is overruled while the friend is there and returns when the friend leaves.
        chat.isChatEnable(isWanted);
        setFriend(true);
        EXPECT_TRUE(chat.isChatEnable());
        setFriend(false);
        EXPECT_EQ(chat.isChatEnable(), isWanted);
    }
    setFriend(true);
    GameInfoEntity& config = *contexts.gameInfo().configEntity();
    config.config().Config->Gameplay->ChatEnabled = false;
    // Putting the component again is what presents the edited configuration as a new one.
    config.Put(ConfigComponent(config.config()));
    client->loop.Step();
    EXPECT_TRUE(chat.isChatEnable()) << "a new configuration in the middle of the match";
    setFriend(false);
    EXPECT_FALSE(chat.isChatEnable());
}

}  // namespace game
