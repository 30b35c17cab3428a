/*
 * Runs the achievement ladder through its systems: choosing a board sends a request, the answer
 * brings the stages, and score reports move the current stage, hand out prizes and open popups.
 * Choose returns the index of its call, so a test can answer calls in whatever order it likes.
 * Reports are entities that wait until a Step, and some stay longer while a popup is still telling
 * the news.
 */
#include "backend/records/AchievementBenchmark.h"
#include "backend/records/AchievementEventBenchmarkPrizeItem.h"
#include "backend/records/AchievementResponse.h"
#include "backend/records/AchievementTrigger.h"
#include "contexts/Achievements.h"
#include "contexts/Gameplay.h"
#include "gameflow/GameFlow.h"
#include "popups/ProgressionPopup.h"
#include "progression/achievements/Ladder.h"

namespace game {

FeatureRules AchievementsToggleableFeature;

class AchievementsTests : public GameFlowTests {
protected:
    AchievementsTests() {
        systems.Add(AchievementsToggleableFeature, contexts);
        systems.Initialize();
        // The systems are already initialized when the config that switches achievements on
        // arrives; the Step below lets them take it up.
        ConfigSignature config{.Ftrs = std::make_shared<Ftrs>()};
        config.Ftrs->Achievements.E = true;
        Configure(config);
        Step();
    }

    /// The request that it leads to.
    std::size_t Choose(const std::string& board) {
        gameFlow.Put(StartLevelComponent{.LevelKey = board, .IsAchievements = true});
        Step();
        // Takes the newest call to be the one for the ladder, so the step must not send another
        // request after it.
        return core.calls.size() - 1;
    }

    /// Two stages, for dice and for a cup.
    void Answer(std::size_t call, int board) {
        AchievementResponse ladder{.LevelId = board, .Score = 20, .CurrentBenchmarkId = "a"};
        // The later stage is listed first, so the order in the answer isn't the order of the
        // ladder. Stage "a" gets 30 and "b" gets 60, and the score starts at 20, below both.
        for (const auto& [id, order, kind] : {std::tuple("b", 1, UserVIType::Cup), {"a", 0, UserVIType::Dice}})
            ladder.Benchmarks.push_back({id, 30 * (order + 1), id, order,
                                         std::make_shared<AchievementEventBenchmarkPrizeItem>(),
                                         std::make_shared<AchievementTrigger>(AchievementTrigger{"", 10, kind})});
        core.calls[call].Answer(WriteJson(ladder));
        Step();
    }

    void Report(std::int64_t gained, std::int64_t total, const std::string& stage, AchievementStatus status) {
        achievements.CreateEntity().AddAchievementsScoreProgress(gained, total, stage, status);
    }

    // Gives each prize that waits for the lobby as "board: kind ", so one string checks both the
    // number of prizes and their boards.
    std::string Prizes() {
        std::string kinds;
        for (const AchievementsEntity& prize : achievements.GetGroup(AchievementsMatcher::ShowItemInLobby()).entities())
            kinds += Format("{0}: {1} ", prize.showItemInLobby().LevelId, prize.showItemInLobby().PrizeType);
        return kinds;
    }
    int Reports() { return achievements.GetGroup(AchievementsMatcher::AchievementsScoreProgress()).count(); }

    AchievementsContext& achievements = contexts.achievements();
};

TEST_F(AchievementsTests, TheLadderIsThatOfTheBoardChosenLast) {
    // Declarators run from left to right, so board 1 is asked for before board 4 and both calls
    // are open at once.
    const std::size_t first = Choose("1"), second = Choose("4");
    Answer(second, 4);
    // The late answer for board 1 must not replace the ladder of board 4.
    Answer(first, 1);
    EXPECT_EQ(achievements.currentBoardId().Value, "4");
    EXPECT_EQ(Stages(achievements).size(), 2);

    const std::size_t third = Choose("7");
    // The old stages go as soon as another board is chosen, not when its answer arrives.
    EXPECT_TRUE(Stages(achievements).empty());
    AchievementResponse half{.LevelId = 7, .Benchmarks = {{.Id = "a"}}, .CurrentBenchmarkId = "a"};
    core.calls[third].Answer(WriteJson(half));
    Step();
    EXPECT_FALSE(achievements.hasCurrentBoardId()) << "a stage without a prize";
}

TEST_F(AchievementsTests, EachPrizeGoesToItsBoardAndNothingWaitsForAReportThatIsNotShown) {
    Answer(Choose("1"), 1);
    Report(3, 23, "a", AchievementStatus::SameStage);
    // The score goes 20 + 3 = 23, still short of 30, then 23 + 10 = 33, which completes "a" and
    // makes "b" current.
    Report(10, 33, "a", AchievementStatus::StageCompleted);
    Step();
    EXPECT_EQ(achievements.currentScore().Value, 33);
    EXPECT_EQ(achievements.currentBenchmark().Id, "b");
    EXPECT_EQ(Prizes(), "1: Dice ");
    EXPECT_EQ(Reports(), 0) << "no match is being played";

    gameFlow.ReplaceGameState(GameState::Gameplay);
    Report(30, 63, "b", AchievementStatus::Achieved);
    // The same report again must not give a second cup. No stage follows "b", so it also stays
    // current.
    Report(30, 63, "b", AchievementStatus::Achieved);
    Step();
    EXPECT_EQ(achievements.currentBenchmark().Id, "b");
    EXPECT_EQ(Prizes(), "1: Dice 1: Cup ");
    EXPECT_TRUE(IsOpen(ProgressionPopup::AchievementProgress));
    EXPECT_GT(Reports(), 0) << "other news wait";

    // A stage that isn't on the ladder must not hold up the reports or break the steps that
    // follow.
    Report(3, 66, "unknown", AchievementStatus::Achieved);
    ClosePopup(contexts.popup(), ProgressionPopup::AchievementProgress);
    Step();
    EXPECT_TRUE(IsOpen(ProgressionPopup::VirtualItemAchieved));
    // No view is there to remove the closed popup, so the test does it. Only then can the last
    // reports be dropped.
    for (PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.popupRequest().Alias == ProgressionPopup::AchievementProgress) popup.Destroy();
    Step();
    EXPECT_EQ(Reports(), 0);
}

TEST_F(AchievementsTests, APrizeThatComesLaterThanThePlayerIsShownInTheLobby) {
    Answer(Choose("1"), 1);
    // The player has left the board and is in the lobby with the launch over before the report
    // comes, so the prize is told by the lobby's own popup.
    gameFlow.RemoveStartLevel();
    Enter(GameState::Lobby);
    gameFlow.isAppLaunchInProgress(false);
    Report(10, 33, "a", AchievementStatus::StageCompleted);
    Step(2);
    EXPECT_TRUE(IsOpen(ProgressionPopup::LobbyVirtualItemAchieved));
}

}  // namespace game
