/*
 * Plays through what a player gathers around matches, such as quests, a challenge, a wheel,
 * bonuses and purchases, and checks that each is paid once and at the right time. PlayMatch works
 * straight on the server's player and saves. Tests move time and state with the commands of Run
 * and see results through Ask, which also fills events and refusal. Sending an unchanged request
 * object again is a repeat; lengthening its Time makes it a new request.
 */
#include <algorithm>
#include <limits>

#include "Guest.h"
#include "backend/records/BenchmarkSection.h"
#include "backend/records/BreakTheBoardData.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/ChallengeEventSection.h"
#include "backend/records/ChallengeUpdateData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/DoubleOrNothingResult.h"
#include "backend/records/ExtraSpin.h"
#include "backend/records/MegaBonusCollectData.h"
#include "backend/records/MobilePaymentReportResponseData.h"
#include "backend/records/QuestCollectedData.h"
#include "backend/records/QuestsData.h"
#include "backend/records/RootObject.h"
#include "backend/records/SpinWheelConfigSignature.h"
#include "backend/records/TimedQuestScreenData.h"
#include "backend/records/UpdateBreakTheBoardData.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "backend/records/UserInfo.h"
#include "backend/records/VaultData.h"
#include "backend/records/XpInfo.h"
#include "backend/requests/ChallengeKeepProgressDeclineRequest.h"
#include "backend/requests/ChallengeKeepProgressPayRequest.h"
#include "backend/requests/CollectChallengeRequest.h"
#include "backend/requests/CollectMegaBonusRequest.h"
#include "backend/requests/DoubleOrNothingRequest.h"
#include "backend/requests/GetBreakTheBoardRequest.h"
#include "backend/requests/GetChallengeRequest.h"
#include "backend/requests/GetConfigRequest.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "backend/requests/GetQuestsRequest.h"
#include "backend/requests/GetSpinWheelConfigRequest.h"
#include "backend/requests/GetTimedQuestsRequest.h"
#include "backend/requests/ItemCollectedRequest.h"
#include "backend/requests/MobilePaymentReportRequest.h"
#include "backend/requests/QuestCollectRequest.h"
#include "backend/requests/SpinWheelRequest.h"
#include "backend/requests/VideoWatchedReport.h"
#include "platform/store/PracticePaymentRequest.h"
#include "practice/Messages.h"
#include "practice/Vault.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

using testing::ElementsAre;

namespace game::practice {
namespace {

class ProgressTests : public Guest {
protected:
    // Looked up anew each time, because a restart replaces the server and with it the player
    // object.
    Player& player() { return *server->players.Find(userId); }

    /// As the room does it.
    void PlayMatch(bool isWon, int benchmark = 0, int board = 1) {
        // A win ends 100 above the coins before the match and a loss 100 below. The match id is 7
        // each time, which the doubling test relies on.
        Stake(player(), 100);
        Settle(player(), isWon ? 200 : 0);
        MatchResult result;
        result.matchId = 7;
        result.boardId = board;
        result.benchmarkId = benchmark;
        result.bet = result.coins = 100;
        result.isWon = isWon;
        result.hits = result.blocks = result.offers = result.acceptances = 10;
        Finish(*server, player(), result);
        server->players.Save();
    }

    std::vector<std::string> Ladder() {
        std::vector<std::string> ladder;
        for (const BenchmarkSection& step : Ask(GetChallengeRequest()).Benchmarks) ladder.push_back(step.Status);
        return ladder;
    }
};

}  // namespace

TEST_F(ProgressTests, StakesLeaveTheWalletAndComeBackWithTheWin) {
    // The guest starts with 5'000. The refused stake of 4'201 is one more than what is left, and
    // the win adds 1'600 to 4'200 without giving the 800 back on top.
    Stake(player(), 800);
    EXPECT_EQ(WalletOf(player()).Coins, 4'200);
    EXPECT_EQ(WalletOf(player()).Reserved, 800);
    EXPECT_ANY_THROW(Stake(player(), 4'201));
    Settle(player(), 1'600);
    EXPECT_EQ(WalletOf(player()).Coins, 5'800);
    EXPECT_EQ(WalletOf(player()).Reserved, 0);
}

TEST_F(ProgressTests, AFinishedQuestIsPaidOnceAndAnotherFollows) {
    for (const char* change : {"switch questsfeature on", "switch questsdaily off", "switch questsweekly off"})
        Run(change);
    // This win comes while the quests are locked, so no progress may be told. The xp unlocks them
    // for the four wins that follow.
    PlayMatch(true);
    Ask(GetEventMessagesRequest());
    EXPECT_TRUE(events.QuestsProgress.empty()) << "they are locked";
    Run("xp 500");
    for (int i = 0; i < 4; ++i) PlayMatch(true);
    Ask(GetEventMessagesRequest());
    EXPECT_FALSE(events.QuestsProgress.empty());

    const std::vector<QuestInfo> quests = *Ask(GetQuestsRequest()).Quests;
    const auto done =
        std::ranges::find_if(quests, [](const QuestInfo& quest) { return quest.Progress == quest.ProgressCap; });
    ASSERT_NE(done, quests.end());
    const std::int64_t coins = Coins();
    QuestCollectRequest collect;
    collect.QuestId = done->Key;
    // The second send has the same Time, like a client that missed the answer, and must not pay
    // again.
    Ask(collect);
    Ask(collect);
    EXPECT_EQ(Coins(), coins + done->Reward);
    // A collected quest is replaced, so four stay listed, except for the top one, whose place
    // stays empty and leaves three.
    EXPECT_EQ(Ask(GetQuestsRequest()).Quests->size(), done->IsTop ? 3 : 4);
    collect.QuestId = "99";
    Ask(collect);
    EXPECT_EQ(refusal, 404);
}

TEST_F(ProgressTests, EachDayHasOneQuestOfItsOwn) {
    for (const char* change : {"switch questsdaily off", "switch questsweekly off", "xp 500"}) Run(change);
    const auto top = [&] {
        // The answer needs a name: before C++23, a loop straight over *Ask(...).Quests would let
        // the temporary die before the first quest is read.
        const QuestsData quests = Ask(GetQuestsRequest());
        std::string keys;
        for (const QuestInfo& quest : *quests.Quests)
            if (quest.IsTop) keys += quest.Key;
        return keys;
    };
    const std::string today = top();
    ASSERT_FALSE(today.empty());
    Run("quest 1 done");
    QuestCollectRequest collect;
    collect.QuestId = today;
    Ask(collect);
    EXPECT_EQ(top(), "") << "no other takes its place";
    Run("later 24h");
    EXPECT_FALSE(top().empty());
}

TEST_F(ProgressTests, TheChallengeIsWonStepByStep) {
    Run("switch challengeunity on");
    EXPECT_THAT(Ladder(), ElementsAre("Active", "Pending", "Pending", "Pending", "Pending"));
    // The loss on step 1 costs no progress, as the win after it still passes the step. On step 2
    // there is something to lose, so a loss asks for a decision first.
    PlayMatch(false, 1);
    PlayMatch(true, 1);
    PlayMatch(false, 2);
    EXPECT_THAT(Ladder(), ElementsAre("Passed", "PendingKeepProgress", "Pending", "Pending", "Pending"));
    Ask(ChallengeKeepProgressPayRequest());
    PlayMatch(true, 2);
    EXPECT_THAT(Ladder(), ElementsAre("Passed", "PendingPrizeClaim", "Pending", "Pending", "Pending"));
    // Read after the payment for keeping progress, so that the difference of 500 is the prize
    // alone, paid once for two equal requests.
    const std::int64_t coins = Coins();
    const CollectChallengeRequest collect;
    Ask(collect);
    Ask(collect);
    EXPECT_EQ(Coins(), coins + 500);
    PlayMatch(false, 3);
    Ask(ChallengeKeepProgressDeclineRequest());
    EXPECT_EQ(events.UpdChallenge->BenchmarkId, 1);
    EXPECT_THAT(Ladder(), ElementsAre("Active", "Pending", "Pending", "Pending", "Pending"));
}

TEST_F(ProgressTests, ABrokenBoardIsOverAtOnceAndAWeekendEndsTheRest) {
    Run("switch breaktheboard on");
    Run("today monday 12:00");
    const auto play = [&](const char* points) {
        Run(points);
        // Pending news is fetched before the match too, so that the second ask brings what the
        // match itself has caused.
        Ask(GetEventMessagesRequest());
        PlayMatch(true, 0, 5);
        Ask(GetEventMessagesRequest());
    };
    play("points 25");
    EXPECT_EQ(events.UpdBreakTheBoardScore->Status, BreakTheBoardStatus::LevelUp);
    EXPECT_EQ(events.UpdBreakTheBoardScore->TotalScore, 5);
    EXPECT_EQ(events.UpdBreakTheBoardScore->BenchmarkId, "2");

    play("points 185");
    EXPECT_EQ(events.UpdBreakTheBoardScore->Status, BreakTheBoardStatus::BreakTheBoard);
    EXPECT_EQ(events.UpdBreakTheBoardScore->TotalScore, 100);
    EXPECT_EQ(events.UpdBreakTheBoardScore->CurrentScore, 5) << "what still counted";
    EXPECT_EQ(events.UpdBreakTheBoardFinish->Benchmarks.size(), 3);
    // The broken board is closed at once, told by LevelId 0. Seven days later, on a Monday again,
    // board 5 is open.
    EXPECT_EQ(Ask(GetBreakTheBoardRequest()).LevelId, "0");

    Run("later 7d");
    EXPECT_EQ(Ask(GetBreakTheBoardRequest()).LevelId, "5");
    // No match was played in this second week, so the finish has to come with an empty list of
    // stages.
    Run("today saturday 00:01");
    Ask(GetEventMessagesRequest());
    ASSERT_TRUE(events.UpdBreakTheBoardFinish) << "also without any stage";
    EXPECT_TRUE(events.UpdBreakTheBoardFinish->Benchmarks.empty());
}

TEST_F(ProgressTests, TheWheelTurnsOnceADayHoweverOftenItIsAsked) {
    EXPECT_FALSE(Ask(GetSpinWheelConfigRequest()).ExtraSpin) << "the first evening";
    Run("later 1d");
    SpinWheelRequest spin;
    spin.Id = Ask(GetSpinWheelConfigRequest()).Id;
    const int winner = Ask(spin).WinningID;
    // Read after the first spin, so its prize is already in. Neither the repeated spin nor the
    // refused extra one may change the sum.
    const std::int64_t coins = Coins();
    EXPECT_EQ(Ask(spin).WinningID, winner);
    const SpinWheelConfigSignature after = Ask(GetSpinWheelConfigRequest());
    EXPECT_FALSE(after.IsDailySpin);
    spin.Id = after.ExtraSpin->Id;
    Ask(spin);
    EXPECT_EQ(refusal, 403) << "it wasn't paid for";
    EXPECT_EQ(Coins(), coins);
}

TEST_F(ProgressTests, BonusesWaitUntilTheyAreReady) {
    CollectMegaBonusRequest collect;
    EXPECT_TRUE(Ask(collect).Success);
    // With the old Time the server would take this for a repeat and give its first answer, a
    // success, again.
    collect.Time += "0";
    EXPECT_FALSE(Ask(collect).Success);
    EXPECT_EQ(Coins(), 5'200);
    Run("later 5m");
    collect.Time += "0";
    EXPECT_TRUE(Ask(collect).Success);
    Run("coins 5200");

    Run("present 300");
    ItemCollectedRequest present;
    present.MessageId = present.AttachmentId = "1";
    EXPECT_TRUE(Ask(present).IsSuccess);
    present.Time += "0";
    EXPECT_TRUE(Ask(present).IsSuccess) << "the client may have missed the answer";
    EXPECT_EQ(Coins(), 5'500);
}

TEST_F(ProgressTests, VideosArePaidByTheHousesOwnCount) {
    VideoWatchedReport report;
    report.UserId = userId;
    const auto watched = [&](int auction) {
        report.AuctionId = std::to_string(auction);
        // The answer to the report is ignored; what counts is how many messages the player has
        // open after three frames.
        const engine::HttpCall call({server->http.url() + "/ads/watched", "POST", {}, WriteRequestBody(report)}, {});
        for (int i = 0; i < 3; ++i) {
            network.RunFrame();
            Frame();
        }
        return player().Get<Messages>().Open.size();
    };
    EXPECT_EQ(watched(1), 1);
    EXPECT_EQ(watched(1), 1) << "the same one, reported again";
    // Seven more auctions would make eight messages with the first, but the count stops at five.
    for (int auction = 2; auction < 9; ++auction) watched(auction);
    EXPECT_EQ(player().Get<Messages>().Open.size(), 5);
}

TEST_F(ProgressTests, AVaultIsOpenedForItsPrice) {
    PracticePaymentRequest payment;
    MobilePaymentReportRequest report;
    const auto buy = [&](const std::string& product) {
        // Each purchase starts from the same vault, number 4 with 90'000 in it. Product vault.4
        // pays out all of that, while vault.1 pays just 2'000, and either way the next vault is
        // number 5.
        player().Get<practice::Vault>() = {4, 90'000, std::numeric_limits<std::int64_t>::max()};
        payment.ProductId = product;
        report.TransactionId = Ask(payment).Payments.at(0).TransactionId;
        const std::int64_t before = Coins();
        Ask(report);
        EXPECT_EQ(player().Get<practice::Vault>().Number, 5);
        return Coins() - before;
    };
    EXPECT_EQ(buy("vault.4"), 90'000);
    EXPECT_EQ(buy("vault.1"), 2'000);
}

TEST_F(ProgressTests, AWinMayBeDoubledUntilItIsLost) {
    PlayMatch(true);
    DoubleOrNothingRequest again;
    std::int64_t stake = 100, coins = Coins();
    // Each pass lengthens Time, so the server draws again instead of repeating itself. With a win
    // and then a loss the stake goes 100, 200, 0 and the coins change by +100 and -200. The first
    // loss ends the loop.
    for (again.MatchId = 7; stake; again.Time += '0') {
        const bool isWon = Ask(again).Result;
        coins += isWon ? stake : -stake;
        stake = isWon ? 2 * stake : 0;
        EXPECT_EQ(Coins(), coins);
    }
    Ask(again);
    EXPECT_EQ(refusal, 403);

    PlayMatch(true);
    Run("coins 99");
    // The Time is that of the refused request above, yet the refusal is 402 for the new state and
    // not the old 403. The stake is 100, which 99 coins don't cover.
    Ask(again);
    EXPECT_EQ(refusal, 402) << "nobody plays who can't lose";
}

TEST_F(ProgressTests, ARestartKeepsEverything) {
    // The switches belong to the running server and don't come back with the players, so they are
    // set again after Start, before the two snapshots are compared.
    const auto switchOn = [&] {
        for (const char* feature : {"questsdaily", "questsweekly", "challengeunity", "vaultofcoins", "checkers"})
            Run("switch " + std::string(feature) + " on");
    };
    switchOn();
    Run("xp 500");
    PlayMatch(true, 1);
    PlayMatch(false, 2);
    Stake(player(), 300);
    server->players.Save();
    const auto everything = [&] {
        const auto config = Ask(GetConfigRequest()).Config;
        std::vector<std::string> all = Ladder();
        all.push_back(WriteJson(config->UserInfo));
        all.push_back(WriteJson(config->XpInfo));
        all.push_back(std::to_string(config->VaultData->Progress));
        const QuestsData quests = Ask(GetQuestsRequest());
        for (const QuestInfo& quest : *quests.Quests)
            all.push_back(quest.Key + quest.Name + std::to_string(quest.Progress));
        for (const TimedQuestSectionData& section : Ask(GetTimedQuestsRequest()).QuestScreenData)
            all.push_back(WriteJson(section.Quests));
        return all;
    };
    const std::int64_t coins = Coins();
    std::vector<std::string> before = everything();
    Start();
    switchOn();
    Ask(DoubleOrNothingRequest());
    EXPECT_NE(refusal, 0);
    // The open stake of 300 comes back with the restart. A refused request changes nothing, and
    // undoing it must not undo this refund.
    EXPECT_EQ(Coins(), coins + 300) << "the match is over, and a refusal doesn't change that";
    // The first snapshot was taken with 300 staked, so the same stake has to be open for the
    // second one to match.
    Stake(player(), 300);
    EXPECT_EQ(everything(), before);
}

}  // namespace game::practice
