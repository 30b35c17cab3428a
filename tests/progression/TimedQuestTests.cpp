/*
 * Tests timed quests from the server's answer to the card, the wallet and the board a quest leads
 * to. A test hands a day of quests to TakeTimedQuests, marks a card or lets time pass, and Step
 * lets the systems turn that into calls that gather in core.calls. The test then answers or fails
 * those calls by hand, in an order of its own, and steps again to see the effect. Calls are
 * addressed by their place in that list, so an additional request from the systems shifts the
 * numbers the tests rely on.
 */
#include "backend/records/Json.h"
#include "backend/records/TimedQuestCollectedData.h"
#include "backend/records/TimedQuestScreenData.h"
#include "contexts/PlayerData.h"
#include "contexts/Quests.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "popups/ProgressionPopup.h"
#include "progression/timed_quests/TimedQuests.h"

namespace game {

FeatureRules TimedQuestFeature;

class TimedQuestTests : public GameFlowTests {
protected:
    TimedQuestTests() {
        systems.Add(TimedQuestFeature, contexts);
        systems.Initialize();
        PlayerDataEntity& player = CreatePlayerProfileEntity(contexts.playerData(), 1);
        // Level 5 keeps board 5, which asks for level 9, out of reach in the test about boards.
        player.ReplaceLevel(5);
        player.ReplaceWallet(400);
    }

    // One section with one quest under the key "q". Tests change the returned copy when they need
    // other locations, another reset time or a second quest.
    static TimedQuestScreenData Day(QuestCardState state, TimedQuestType type = TimedQuestType::PlayXGames) {
        TimedQuestInfo quest;
        quest.Key = "q";
        quest.Type = static_cast<int>(type);
        quest.ProgressCap = 3;
        quest.MinBet = 100;
        quest.State = state;
        TimedQuestSectionData section;
        section.SectionType = TimedQuestSection::Daily;
        section.ResetTime = 3600;
        section.Quests = {quest};
        return {{section}, 3};
    }

    // The card is looked up anew at each call, so it is also right after another day has been
    // taken. A day with "q" must have been taken before, as the result is dereferenced unchecked.
    QuestsEntity& card() { return *FindQuestCard(quests, "q"); }

    QuestsContext& quests = contexts.quests();
};

TEST_F(TimedQuestTests, AQuestIsPaidOnceWhateverTheServerSaysLate) {
    TakeTimedQuests(quests, Day(QuestCardState::ReadyToCollect));
    // The update has to go out first and stay unanswered: it becomes calls[0], and the collection
    // that overtakes it becomes calls[1].
    quests.CreateEntity().isRequestTQUpdate(true);
    Step();
    card().isCollectQuest(true);
    Step();
    ASSERT_EQ(core.calls.size(), 2);
    EXPECT_FALSE(IsReadyToCollect(card())) << "it has been asked for";
    EXPECT_TRUE(IsWalletHeld(contexts.gameInfo())) << "until the coins have flown";

    // The later call is answered first. What calls[0] brings afterwards describes the time before
    // the payment, and taking it over would offer the same reward again.
    core.calls[1].Answer(WriteJson(
        TimedQuestCollectedData{"ok", true, std::make_shared<TimedQuestScreenData>(Day(QuestCardState::Completed))}));
    core.calls[0].Answer(WriteJson(Day(QuestCardState::ReadyToCollect)));
    Step();
    EXPECT_EQ(card().questCardState().Value, QuestCardState::Completed);
    EXPECT_EQ(core.calls.size(), 3) << "what was overtaken is asked for again";
}

TEST_F(TimedQuestTests, OfTwoQuestsCollectedAtOnceNoneComesBack) {
    const auto day = [](QuestCardState first, QuestCardState second) {
        TimedQuestScreenData both = Day(first);
        // Both days are built with the key "q", so the borrowed quest has to be renamed, or the
        // two cards couldn't be told apart.
        both.QuestScreenData[0].Quests.push_back(Day(second).QuestScreenData[0].Quests[0]);
        both.QuestScreenData[0].Quests[1].Key = "r";
        return both;
    };
    const auto paid = [&](QuestCardState first, QuestCardState second) {
        return WriteJson(
            TimedQuestCollectedData{"ok", true, std::make_shared<TimedQuestScreenData>(day(first, second))});
    };
    using enum QuestCardState;
    // The answer for the first quest still calls the second one ready. In order, the second answer
    // corrects that; out of order, the outdated answer comes last and "r" must stay Completed
    // nevertheless.
    for (const bool isInOrder : {false, true}) {
        TakeTimedQuests(quests, day(ReadyToCollect, ReadyToCollect));
        for (const char* quest : {"q", "r"}) FindQuestCard(quests, quest)->isCollectQuest(true);
        // Calls of the previous round stay in the list, so this round counts from where it begins.
        const std::size_t asked = core.calls.size();
        Step();
        ASSERT_EQ(core.calls.size(), asked + 2);
        const auto answerFirst = [&] { core.calls[asked].Answer(paid(Completed, ReadyToCollect)); };
        if (isInOrder) answerFirst();
        core.calls[asked + 1].Answer(paid(Completed, Completed));
        if (!isInOrder) answerFirst();
        Step();
        EXPECT_EQ(FindQuestCard(quests, "r")->questCardState().Value, Completed) << isInOrder;
    }
}

TEST_F(TimedQuestTests, WhatIsRefusedCanBeCollectedAgain) {
    // Three ways to be refused: an error status, a good status without success, and text that
    // isn't JSON at all. Each has to give the card back and release the wallet.
    for (const char* answer : {R"({"status":"error"})", R"({"status":"ok","success":false})", "nonsense"}) {
        TakeTimedQuests(quests, Day(QuestCardState::ReadyToCollect));
        card().isCollectQuest(true);
        Step();
        core.calls.back().Answer(answer);
        Step(.3);
        EXPECT_TRUE(IsReadyToCollect(card())) << answer;
        EXPECT_FALSE(IsWalletHeld(contexts.gameInfo())) << answer;
        EXPECT_EQ(quests.GetGroup(QuestsMatcher::TimedQuestCollected()).count(), 0) << "no coins fly";
    }
}

TEST_F(TimedQuestTests, ANewDayComesEvenIfAnAnswerGetsLost) {
    TimedQuestScreenData day = Day(QuestCardState::Completed);
    day.QuestScreenData[0].ResetTime = 10;
    TakeTimedQuests(quests, day);
    // One second past the reset time of 10, so the new day has been asked for once.
    Step(11);
    ASSERT_EQ(core.calls.size(), 1);
    core.calls[0].Fail(500);
    // Long enough for the request to be repeated after the failure; back() then picks the latest
    // call, however many there were.
    Step(60);
    core.calls.back().Answer(WriteJson(Day(QuestCardState::Active)));
    Step();
    EXPECT_EQ(card().questCardState().Value, QuestCardState::Active);
}

TEST_F(TimedQuestTests, OnlyTheResultTellsOfTheVictory) {
    const auto win = [&](int wins) {
        // The action carries the count before and after, so win(1) goes from 0 to 1.
        quests.CreateEntity().AddProgressAction("q", wins - 1, wins);
        Step();
    };
    TakeTimedQuests(quests, Day(QuestCardState::Active, TimedQuestType::WinXGames));
    Enter(GameState::Gameplay);
    win(1);
    // The progress is stored at once, but the popup waits while the game is still in Gameplay.
    EXPECT_FALSE(IsOpen(ProgressionPopup::TimedQuestProgress));
    EXPECT_EQ(card().progress().Value, 1);
    // Without a result, because the rival has left.
    Enter(GameState::Lobby);
    EXPECT_TRUE(IsOpen(ProgressionPopup::TimedQuestProgress));
}

TEST_F(TimedQuestTests, AQuestLeadsToABoardThatThePlayerCanEnter) {
    const auto addBoard = [&](const char* index, std::int64_t bet, int level) {
        LevelInfoComponent board{.Index = index, .Bet = bet};
        board.Type = LocationTypeEnum::Backgammon;
        board.MinXPLevel = level;
        contexts.gameInfo().CreateEntity().Put(board);
    };
    addBoard("1", 50, 1);
    addBoard("2", 100, 1);
    addBoard("3", 300, 1);
    addBoard("4", 500, 1);
    addBoard("5", 1000, 9);
    // Without locations a quest isn't tied to certain boards. With {5, 7} nothing remains, because
    // 5 asks for level 9 and there is no board 7.
    const struct {
        std::vector<int> locations;
        std::int64_t lastBet, averageBet;
        const char* board;
    } cases[] = {
        {{}, 500, 300, "3"},     {{}, 350, 300, "4"}, {{}, 5000, 5000, "2"},
        {{2, 3}, 100, 100, "3"}, {{3, 5}, 0, 0, "3"}, {{5, 7}, 100, 100, ""},
    };
    TimedQuestScreenData day = Day(QuestCardState::Active);
    for (const auto& each : cases) {
        day.QuestScreenData[0].Quests[0].Locations = each.locations;
        TakeTimedQuests(quests, day);
        // The average goes first here, while the table lists the last bet first.
        contexts.playerData().ReplaceBetInfo(each.averageBet, each.lastBet);
        const GameInfoEntity* board = FindQuestBoard(contexts, card());
        // A null board is compared as an empty index, which is what the last case expects.
        EXPECT_EQ(board ? board->levelInfo().Index : "", each.board) << each.lastBet;
    }
    // Without a betting history the wallet alone could suggest a high board. Expected is the
    // lowest bet that still counts for the quest: board 1 with 50 is below its minimum of 100, so
    // it is board 2.
    contexts.playerData().RemoveBetInfo();
    day.QuestScreenData[0].Quests[0].Locations = {};
    TakeTimedQuests(quests, day);
    PlayerProfile(contexts.playerData()).ReplaceWallet(std::int64_t{1} << 40);
    EXPECT_EQ(FindQuestBoard(contexts, card())->levelInfo().Index, "2") << "who is rich and new begins small";
}

}  // namespace game
