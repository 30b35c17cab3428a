/*
 * Checks what a match does beside the player's own moves: playing a forced move, rolling by
 * itself, offering the dice for a held checker, giving experience and counting pips. The fixture
 * turns automatic moves on. A test starts from a position, acts or lets steps pass, and then looks
 * at the board, the popups or the requests sent.
 */
#include "match/Match.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// What the game does by itself, or when a finger rests.
class ComfortTests : public MatchTests {
protected:
    ComfortTests() {
        contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>(
            ConfigSignature{.Ftrs = std::make_shared<Ftrs>(Ftrs{.CheckerAutomove = {true}})}));
    }

    // The checker on 0 can go to 6 or to 5, but from either the other die leads to 11, which two
    // opposing checkers hold. So just one die can be played, and then it has to be the larger.
    static std::vector<int> OneWay() {
        std::vector<int> points(24);
        points[0] = 1;
        points[7] = points[11] = -2;
        return points;
    }
};

TEST_F(ComfortTests, AMoveWithoutAChoiceIsPlayedByTheGame) {
    Start(CheckerColor::White, OneWay());
    Roll(6, 5);
    // The move is neither made nor sent at once: after 16 steps the checker still stands, after 32
    // it has moved, and by 46 the request is out.
    Step(16);
    EXPECT_EQ(At(0), 1);
    Step(16);
    EXPECT_EQ(At(6), 1) << "only one of the dice can be played, so it is the six";
    Step(14);
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr(R"("moves":[{"from":"0","to":"6"}])")));
    EXPECT_FALSE(gameplay.isAutoPlaying());
}

TEST_F(ComfortTests, WhoTakesACheckerPlaysAlone) {
    Start(CheckerColor::White, OneWay());
    Roll(6, 5);
    gameplay.ReplacePointDrag(0, {}, GameplayPlayerType::Player);
    Step(60);
    EXPECT_EQ(At(0), 1);
}

/// A last checker off wins at once, another way doesn't: that is a choice.
TEST_F(ComfortTests, AChoiceIsLeftToThePlayer) {
    std::vector<int> points(24);
    // From 18 and 21 it is 6 and 3 to the end. The six and the four can take both off, but a four
    // from 18 to 22 leaves one behind.
    points[18] = points[21] = 1;
    points[0] = -2;
    Start(CheckerColor::White, points);
    Roll(4, 6);
    Step(60);
    EXPECT_EQ(At(18), 1);
    EXPECT_EQ(At(21), 1);
}

TEST_F(ComfortTests, AutoRollRollsTenTimesAndSaysSo) {
    Start();
    Turn(Me);
    EXPECT_THAT(Calls(), IsEmpty());
    gameplay.ReplaceAutoRollSettings(10, AutoRollStatus::On);
    Step();
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr("Roll")));
    EXPECT_EQ(gameplay.autoRollSettings().Count, 9);
    EXPECT_THAT(Texts(), ElementsAre("AUTO ROLL IS TURNED ON"));
    // Cleared so that Texts finds just the second message afterwards.
    for (PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::GenericPopup()).entities()) popup.Destroy();
    gameplay.ReplaceGameMenu(true);
    Step();
    EXPECT_EQ(gameplay.autoRollSettings().Count, 0);
    EXPECT_THAT(Texts(), ElementsAre("AUTO ROLL IS TURNED OFF"));
}

TEST_F(ComfortTests, AHeldCheckerAsksForTheDie) {
    Start();
    Roll(3, 1);
    GameplayEntity& point = *FindPoint(gameplay, 16);
    point.ReplacePointRect({});
    const auto isOpen = [this] { return IsShowingNowOrPending(contexts.popup(), MatchPopup::DiceSelect); };
    point.isPointPotentialDrag(true);
    // Four steps are too short, and letting go ends the count: together with the six that follow
    // they would be more than the seven that open the popup below.
    Step(4);
    point.isPointPotentialDrag(false);
    Step(6);
    EXPECT_FALSE(isOpen()) << "that was a tap";
    point.isPointPotentialDrag(true);
    Step(7);
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(GetPopupEntity(contexts.popup(), MatchPopup::DiceSelect)->action().AvailablePasses.size(), 14);
    Try(16);
    EXPECT_FALSE(isOpen());
}

TEST_F(ComfortTests, HitsGiveExperienceOnceTheTurnIsOver) {
    contexts.gameInfo().CreateEntity().AddUserXpRule("7", "CaptureOpponentPiece", 10);
    contexts.gameInfo().CreateEntity().AddUserXpRule("8", "Double_3_3", 5);
    std::vector<int> points(24);
    points[0] = 2;
    points[3] = points[6] = -1;
    Start(CheckerColor::White, points);
    Roll(3, 3);
    ASSERT_THAT(core.calls, testing::SizeIs(1));
    core.calls[0].Fail(500);
    Step();
    const auto messages = [this] { return contexts.popup().GetGroup(PopupMatcher::XpMessageInfo()).entities(); };
    EXPECT_EQ(messages().size(), 0) << "the server didn't take it";
    // Emptied so that the list shows what the turn adds. One checker goes 0, 3, 6, 9, 12 and hits
    // both single ones; that makes one request with a count of 2, and 2 times 10 in experience.
    core.calls.clear();
    Try(0, 12);
    Step(40);
    ASSERT_THAT(core.calls, testing::SizeIs(1));
    EXPECT_THAT(core.calls[0].request.body, HasSubstr(R"("count": "2")"));
    EXPECT_EQ(messages()[0].xpMessageInfo().AddXp, 20);
}

TEST_F(ComfortTests, PipsFollowTheBoard) {
    Start();
    const auto pips = [this] {
        std::vector<int> counts;
        for (const GameplayEntity& counter : gameplay.GetGroup(GameplayMatcher::PipCounter()).entities())
            counts.push_back(counter.pipCounter().CounterValue);
        return counts;
    };
    EXPECT_THAT(pips(), ElementsAre(167, 167));
    Roll(3, 1);
    // Plays the three, so 167 becomes 164 for the side that moves and the other count stays.
    Try(16);
    EXPECT_THAT(pips(), ElementsAre(167, 164));
}

}  // namespace game
