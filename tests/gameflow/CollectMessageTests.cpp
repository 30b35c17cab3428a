/*
 * Checks how rewards arriving in messages are queued, shown one at a time and collected. A test
 * delivers a batch, then moves on by hand, because nothing plays the flight of a reward that would
 * normally bring up the next. What is on show is read back from the entities as a short text,
 * while the open popup and the recorded requests are checked beside it. The queue lives in the
 * game flow context, so a second delivery within a test meets what the first one left there.
 */
#include "backend/records/CollectMessageData.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "gameflow/GameFlow.h"
#include "gameflow/messages/CollectMessages.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "popups/LobbyPopup.h"

namespace game {

// The wallet starts at 120, so a test of the coins can tell a sum added to the current balance
// from one added to the starting balance.
class CollectMessageTests : public GameFlowTests {
protected:
    CollectMessageTests() {
        systems.Initialize();
        CreatePlayerProfileEntity(contexts.playerData(), 7).AddWallet(120);
    }

    // Replaces the whole component and runs one frame, so the systems have already taken in the
    // batch when this returns.
    void Deliver(std::vector<CollectAttachmentData> messages) {
        gameFlow.ReplaceUpdateCollectMessageData(std::make_shared<CollectMessageData>(std::move(messages)));
        Step();
    }

    static CollectAttachmentData Message(const std::string& id, std::vector<std::string> things) {
        CollectAttachmentData message{.MessageId = id};
        for (const std::string& thing : things) message.Items.push_back({.AttachmentId = thing, .Title = thing});
        return message;
    }

    /// As when the one before has flown off.
    void Next() {
        gameFlow.CreateEntity().isShowNextCollectReward(true);
        Step();
    }

    /// "robin 2/3"
    std::string Shown() {
        // Anything but exactly one shown reward comes back as a bare number, such as "0" or "2",
        // which makes a failed comparison say what went wrong.
        const auto shown = gameFlow.GetGroup(GameFlowMatcher::CurrentlyShownReward()).entities();
        if (shown.size() != 1) return std::to_string(shown.size());
        const CollectRewardComponent& reward = shown[0].collectReward();
        for (const GameFlowEntity& entity : gameFlow.GetGroup(GameFlowMatcher::CollectMessageProgress()).entities())
            if (const auto& [id, count, collected] = entity.collectMessageProgress(); id == reward.MessageId)
                return Format("{0} {1}/{2}", reward.Title, collected, count);
        // Reached when no progress entity carries the id of the reward's message; the text then
        // has no count.
        return reward.Title;
    }
};

TEST_F(CollectMessageTests, ARewardWaitsUntilThePlayerIsBackFromTheTable) {
    Enter(GameState::Gameplay);
    Deliver({Message("1", {"dice"})});
    EXPECT_FALSE(IsOpen(LobbyPopup::CollectRewardPopup));
    Enter(GameState::Lobby);
    EXPECT_TRUE(IsOpen(LobbyPopup::CollectRewardPopup));
}

TEST_F(CollectMessageTests, RewardsComeMessageByMessageAndEachOnce) {
    gameFlow.ReplaceGameState(GameState::Preloader);
    // Message "1" comes twice and "2" has no items. The count stays "dice 1/2", so the repeated id
    // adds no third reward.
    Deliver({Message("1", {"dice", "robin"}), Message("2", {}), Message("1", {"thief"})});
    EXPECT_FALSE(IsOpen(LobbyPopup::CollectRewardPopup)) << "the game still loads";
    Enter(GameState::Lobby);
    EXPECT_TRUE(IsOpen(LobbyPopup::CollectRewardPopup));
    EXPECT_EQ(Shown(), "dice 1/2");

    // A message of the Ads type is shown in a popup of its own, so the usual one has to close for
    // it and open again for message "5".
    CollectAttachmentData video = Message("4", {"video"});
    video.MessageType = CollectMessageType::Ads;
    // The delivery comes while "dice" is on show and must not disturb it. Its "robin" belongs to
    // the known id "1" and is dropped; the "robin 2/2" seen next is the one from the first batch.
    Deliver({Message("1", {"robin"}), Message("3", {"cup"}), video, Message("5", {"more"})});
    EXPECT_EQ(Shown(), "dice 1/2");
    for (const char* next : {"robin 2/2", "cup 1/1"}) {
        Next();
        EXPECT_EQ(Shown(), next);
    }
    Next();
    EXPECT_EQ(Shown(), "video 1/1");
    EXPECT_FALSE(IsOpen(LobbyPopup::CollectRewardPopup));
    EXPECT_TRUE(IsOpen(LobbyPopup::AdsCollectRewardPopup));
    Next();
    EXPECT_FALSE(IsOpen(LobbyPopup::AdsCollectRewardPopup));
    EXPECT_EQ(Shown(), "more 1/1");
    Next();
    EXPECT_FALSE(IsOpen(LobbyPopup::CollectRewardPopup));
    EXPECT_EQ(gameFlow.GetGroup(GameFlowMatcher::CollectMessageProgress()).count(), 0);
}

TEST_F(CollectMessageTests, ThePlayerCountsWhatTheServerKnowsNothingOf) {
    CollectAttachmentData welcome = Message("", {"coins"});
    welcome.CollectType = CollectType::Instant;
    welcome.Items[0].Amount = 50;
    Deliver({welcome});
    // Two taps on the same reward must pay once.
    for (int tap = 0; tap < 2; ++tap) CollectShownReward(contexts);
    // A bet, meanwhile.
    PlayerProfile(contexts.playerData()).ReplaceWallet(100);
    // Half a second after the taps the wallet still holds the 100 left by the bet. After a full
    // second it holds 100 + 50 = 150: not 170, which would bring back the old balance of 120, and
    // not 200, which would pay both taps.
    Step(.5);
    EXPECT_EQ(Coins(contexts.playerData()), 100);
    Step(.5);
    EXPECT_EQ(Coins(contexts.playerData()), 150);
    EXPECT_TRUE(core.calls.empty());
}

TEST_F(CollectMessageTests, WhatTheServerDoesNotHearOfIsKept) {
    Deliver({Message("1", {"dice"})});
    CollectShownReward(contexts);
    Step();
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo())) << "until the coins arrive";
    ASSERT_EQ(core.calls.size(), 1u);
    EXPECT_THAT(core.calls[0].request.url, testing::HasSubstr("/collect"));
    // The reward has left the screen before the request fails, so the failure has to be handled
    // without it.
    Next();
    core.calls[0].Fail(500);
    Step();
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::InfoMessage()).count(), 1);

    // An id that was delivered before is normally ignored. After the failed request it must be
    // accepted again, or the player would lose the reward.
    Deliver({Message("1", {"dice"})});
    EXPECT_EQ(Shown(), "dice 1/1");
}

}  // namespace game
