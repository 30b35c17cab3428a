/*
 * Plays the server and the player for the Break the Board promotion and checks what its systems
 * make of it. The fixture switches the feature on, which sends a first request; tests answer it,
 * then feed in points, time or the end of the promotion. Each helper changes the contexts and then
 * steps the systems, since they react during a step. Results are read from the promotion's context
 * and from the popups that opened.
 */
#include "backend/records/BTBTriggerSection.h"
#include "backend/records/BreakTheBoardData.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/BtbBenchmarkPrizeData.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "contexts/Backend.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Gameplay.h"
#include "events/break_the_board/Promotion.h"
#include "gameflow/GameFlow.h"
#include "popups/EventsPopup.h"

namespace game {

FeatureRules BreakTheBoardToggleableFeature;

// Comes with a prize, though an empty one; a test that needs a stage without any must set Prize to
// null.
static BtbBenchmarkData Stage(const std::string& id, int points, int order) {
    return {id, points, "Stage " + id, order, std::make_shared<BtbBenchmarkPrizeData>()};
}

class BreakTheBoardTests : public GameFlowTests {
protected:
    // Milliseconds: an hour is 60 * 60 * 1000.
    static constexpr std::int64_t now = 1'000'000, hour = 3'600'000;

    // The systems are initialised before the configuration and the time arrive, so they see both
    // as changes. Afterwards one request to the server is open, which the tests count on when they
    // call Answer first.
    BreakTheBoardTests() {
        systems.Add(BreakTheBoardToggleableFeature, contexts);
        systems.Initialize();
        ConfigSignature config{.Ftrs = std::make_shared<Ftrs>()};
        config.Ftrs->BreakTheBoard.E = true;
        Configure(config);
        TellTime(now);
    }

    void TellTime(std::int64_t time) {
        gameFlow.ReplaceApiServerTime(time, 0, time);
        Step();
    }

    /// Three stages of 100, 100 and 150 points.
    void Answer(std::int64_t end) {
        // Answers the latest request, so one must be open. The data passes through JSON, which
        // also exercises its reading and writing.
        core.calls.back().Answer(WriteJson(BreakTheBoardData{
            "5", end, 20, "a", "", "", {Stage("a", 100, 1), Stage("b", 100, 2), Stage("c", 150, 3)}, {{"Win", 10}}}));
        Step();
    }

    /// What a new list of boards leads to.
    void UpdateBoards() {
        // The flag gets a step while set and another once cleared, so that the next call is a new
        // change again.
        contexts.gameInfo().isUpdateLevelInfos(true);
        Step();
        contexts.gameInfo().isUpdateLevelInfos(false);
        Step();
    }

    // Takes the points gained, the total within the stage now reached, and that stage. The entity
    // is destroyed after one step, so the same gain isn't counted twice.
    void Gain(std::int64_t points, std::int64_t total, const std::string& stage, BreakTheBoardStatus status) {
        BackendEntity& update = contexts.backend().CreateEntity();
        update.AddUpdateBreakTheBoardData(points, total, stage, status);
        Step();
        update.Destroy();
    }

    void End(std::vector<BtbBenchmarkData> completed) {
        promotion.ReplaceUpdateBtbPromotionEndData(
            std::make_shared<UpdateBtbPromotionEndData>(UpdateBtbPromotionEndData{std::move(completed), 3}));
        Step();
    }

    /// To a lobby that has told all its other news.
    void ComeHome() {
        Enter(GameState::Lobby);
        gameFlow.isAppLaunchInProgress(false);
        gameFlow.isBackToLobbyInProgress(false);
        KillAllPopups(contexts.popup());
        Step(2);
    }

    // Counts the progress reports in the promotion's context, to show that none is left waiting.
    int Reports() { return promotion.GetGroup(BreakTheBoardMatcher::ScoreProgress()).count(); }

    BreakTheBoardContext& promotion = contexts.breakTheBoard();
};

TEST_F(BreakTheBoardTests, TheServerIsAskedOnceAtATimeAndAgainAfterAFailure) {
    const std::size_t asked = core.calls.size();
    UpdateBoards();
    EXPECT_EQ(core.calls.size(), asked) << "it hasn't answered yet";
    // A failure frees the way for another request, but after a wait and without a new list of
    // boards.
    core.calls.back().Fail(404);
    Step(101);
    ASSERT_EQ(core.calls.size(), asked + 1);
    Answer(now + hour);
    EXPECT_EQ(promotion.boardId().Value, "5");
    // The timer holds what is left: the end at now + hour less the present time.
    TellTime(now);
    EXPECT_EQ(promotion.timer().Value.milliseconds, hour);
}

TEST_F(BreakTheBoardTests, WhenItsTimeIsUpTheBoardIsLikeOthersAndAnOldAnswerDoesNotBringItBack) {
    Answer(now + hour);
    OpenPopup(contexts.popup(), EventsPopup::BtbPregamePopup);
    // Reaching the end exactly already counts as over.
    TellTime(now + hour);
    EXPECT_FALSE(promotion.hasBoardId() || promotion.hasTimer());
    EXPECT_FALSE(IsOpen(EventsPopup::BtbPregamePopup));
    EXPECT_TRUE(contexts.gameInfo().isUpdateLevelInfos());
    // Asks again and gets an end that equals the present time, so the answer must be dropped.
    UpdateBoards();
    Answer(now + hour);
    EXPECT_FALSE(promotion.hasBoardId());
}

TEST_F(BreakTheBoardTests, PointsAreShownAtTheTableAndNeverHoldBackOtherNews) {
    Answer(now + hour);
    Gain(10, 30, "a", BreakTheBoardStatus::SameLevel);
    EXPECT_EQ(promotion.score().Value, 30);
    EXPECT_FALSE(IsOpen(EventsPopup::BreakTheBoardProgress)) << "the player sits at no table";
    // The score is kept, but the report is dropped; otherwise it would pop up at the next table.
    EXPECT_EQ(Reports(), 0);

    gameFlow.ReplaceGameState(GameState::Gameplay);
    Gain(80, 10, "b", BreakTheBoardStatus::LevelUp);
    EXPECT_TRUE(IsOpen(EventsPopup::BreakTheBoardProgress));
    EXPECT_FALSE(IsOpen(EventsPopup::BtbBenchmarkCompleted)) << "the match is over";

    contexts.gameplay().SetMatch(7, MatchStatus::Started, CheckerColor::White, false);
    Gain(100, 10, "c", BreakTheBoardStatus::LevelUp);
    const PopupEntity* completed = GetPopupEntity(contexts.popup(), EventsPopup::BtbBenchmarkCompleted);
    ASSERT_TRUE(completed);
    // The gain names the stage reached, "c", while the popup is about the one just finished, "b".
    EXPECT_EQ(completed->showBenchmarkCompletedPopup().BenchmarkId, "b");
}

TEST_F(BreakTheBoardTests, PointsThatComeWhileOthersAreToldFollow) {
    // Looks the popup up at every call, because it is destroyed and replaced along the way.
    const auto told = [&]() -> PopupEntity& {
        return *GetPopupEntity(contexts.popup(), EventsPopup::BreakTheBoardProgress);
    };
    Answer(now + hour);
    gameFlow.ReplaceGameState(GameState::Gameplay);
    Gain(4, 4, "a", BreakTheBoardStatus::SameLevel);
    Gain(10, 14, "a", BreakTheBoardStatus::SameLevel);
    EXPECT_EQ(told().scoreProgress().CurrentValue, 14) << "both have waited";
    // From here the popup counts as seen, so further gains may no longer be added to it and have
    // to wait.
    told().isPopupShowing(true);
    Gain(2, 16, "a", BreakTheBoardStatus::SameLevel);
    Gain(20, 36, "a", BreakTheBoardStatus::SameLevel);
    EXPECT_EQ(told().scoreProgress().CurrentValue, 14);
    told().Destroy();
    Step(.2);
    ASSERT_TRUE(IsOpen(EventsPopup::BreakTheBoardProgress));
    // The waiting gains are joined: 2 + 20 = 22. The total of 36 would be wrong here.
    EXPECT_EQ(told().scoreProgress().CurrentValue, 22);
}

TEST_F(BreakTheBoardTests, AGainFillsTheBarStageByStage) {
    Answer(now + hour);
    const auto show = [&](std::int64_t gained, std::int64_t total, const std::string& stage) {
        std::string text;
        for (const BenchmarkProgress& step :
             ProgressOf(promotion, {gained, total, stage, BreakTheBoardStatus::SameLevel}))
            text += Format("{0}: {1}-{2}/{3} ", step.Order, step.From, step.To, step.Total);
        return text;
    };
    // The gain is counted back from the total: 30 - 10 = 20 is where the bar starts.
    EXPECT_EQ(show(10, 30, "a"), "1: 20-30/100 ");
    EXPECT_EQ(show(30, 30, "b"), "2: 0-30/100 ");
    // Of 40 points 10 lie in "c"; the other 30 filled the end of "b", from 70 to 100.
    EXPECT_EQ(show(40, 10, "c"), "2: 70-100/100 3: 0-10/150 ");
    EXPECT_EQ(show(120, 10, "c"), "1: 90-100/100 2: 0-100/100 3: 0-10/150 ");
    // Counting back stops at the first stage: "a" takes 100 of the 900 and the rest is ignored.
    EXPECT_EQ(show(900, 0, "b"), "1: 0-100/100 2: 0-0/100 ") << "more than there is";
    EXPECT_EQ(show(10, 10, "unknown"), "");
}

TEST_F(BreakTheBoardTests, ThePrizesWaitForTheLobbyAndWithoutAnyItJustEnds) {
    // Away from the lobby the end must not show its popup, however many steps pass.
    gameFlow.ReplaceGameState(GameState::Gameplay);
    Answer(now + hour);
    BtbBenchmarkData bare = Stage("b", 100, 2);
    bare.Prize = nullptr;
    End({Stage("a", 100, 1), bare});
    Step(2);
    EXPECT_FALSE(IsOpen(EventsPopup::BtbPromotionEnd));
    ComeHome();
    EXPECT_TRUE(IsOpen(EventsPopup::BtbPromotionEnd));
    const PopupEntity& popup = *GetPopupEntity(contexts.popup(), EventsPopup::BtbPromotionEnd);
    EXPECT_EQ(popup.endPromotionPrize().Prizes.size(), 1) << "what has no prize can't be collected";
    ClosePopup(contexts.popup(), EventsPopup::BtbPromotionEnd);
    // The stages are cleared once the popup is told to be closed, and the prizes must not be
    // offered again.
    TellClosed(EventsPopup::BtbPromotionEnd);
    EXPECT_TRUE(Stages(promotion).empty());
    Step(2);
    EXPECT_FALSE(IsOpen(EventsPopup::BtbPromotionEnd));

    // Needed for a second board: it sends the new request that Answer replies to.
    UpdateBoards();
    Answer(now + hour);
    gameFlow.ReplaceGameState(GameState::Gameplay);
    Gain(2, 2, "a", BreakTheBoardStatus::SameLevel);
    // With no completed stage there is nothing to collect, so the board goes at once, even at the
    // table, and takes the waiting progress popup with it.
    End({});
    EXPECT_FALSE(IsOpen(EventsPopup::BreakTheBoardProgress)) << "the stages that it would show are gone";
    EXPECT_FALSE(promotion.hasBoardId());
    Step(2);
    EXPECT_FALSE(IsOpen(EventsPopup::BtbPromotionEnd));
}

}  // namespace game
