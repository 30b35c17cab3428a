/*
 * Plays the start of a match as the newcomer's tutorial sees it, and the rules popup for matches
 * against the clock. Meet says whether the player is new, then the match is started and rolls are
 * fed in. The tests read the tutorial's stage, the hints that are showing or pending and the moves
 * on offer. The last test follows the "Ready{}" message, which is held back as long as the rules
 * are being read.
 */
#include "contexts/Cleanup.h"
#include "contexts/Ftue.h"
#include "contexts/Input.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Match.h"
#include "popups/FtuePopup.h"
#include "popups/PopupRequests.h"
#include "views/FtueShowAgainstTheClockPopupView.h"

namespace game {

using testing::ElementsAre;

/// The server can tell who is new and what they still have to be shown.
class FirstMatchTests : public MatchTests {
protected:
    // Call it before the match starts. It sets the player's record and the tutorial's own state
    // together, so that the two agree on who is new.
    void Meet(bool isNew) {
        PlayerInfoComponent player = PlayerEntity(contexts.gameInfo())->playerInfo();
        player.IsNew = isNew;
        PlayerEntity(contexts.gameInfo())->Put(player);
        ftue.isFeatureEnabled(true);
        ftue.ReplaceGameplayFtue(isNew, FtueType::None);
    }

    // The moves the player may make now, as offered by the latest action.
    std::vector<std::pair<int, int>> Passes() {
        std::vector<std::pair<int, int>> passes;
        for (const Pass& pass : GetLastActionEntity(gameplay)->action().AvailablePasses)
            passes.emplace_back(pass.From, pass.To);
        return passes;
    }
    FtueType Now() { return ftue.gameplayFtue().Type; }
    bool IsTold(PopupAlias hint) { return IsShowingNowOrPending(contexts.popup(), hint); }

    FtueContext& ftue = contexts.ftue();
};

TEST_F(FirstMatchTests, ANewcomerIsLedThroughTheFirstTurnAndThenLeftAlone) {
    Meet(true);
    Start();
    Turn(Me);
    EXPECT_EQ(Now(), FtueType::ClickToRoll);
    EXPECT_TRUE(IsTold(FtuePopup::FtueClickToRoll));
    gameplay.isMakeDiceRoll(true);
    Step();
    // With 6 and 1 just one move is offered at a time: 11 to 17 is the six, then 16 to 17 the one,
    // so that both checkers end on 17.
    AnswerRoll(6, 1);
    EXPECT_FALSE(IsTold(FtuePopup::FtueClickToRoll));
    EXPECT_THAT(Passes(), ElementsAre(std::pair(11, 17)));
    EXPECT_TRUE(IsTold(FtuePopup::FtueFirstMove));

    // The hint gives way while a checker is dragged and returns if it is put down without a move.
    gameplay.isPointDragInProgress(true);
    Step();
    EXPECT_FALSE(IsTold(FtuePopup::FtueFirstMove));
    gameplay.isPointDragInProgress(false);
    Step();
    EXPECT_TRUE(IsTold(FtuePopup::FtueFirstMove));

    Try(11, 17);
    EXPECT_THAT(Passes(), ElementsAre(std::pair(16, 17)));
    EXPECT_TRUE(IsTold(FtuePopup::FtueSecondMove));
    Try(16);
    EXPECT_EQ(At(17), 2);
    EXPECT_EQ(Now(), FtueType::OpponentsTurn);

    RollOfOpponent(3, 1);
    EXPECT_TRUE(IsTold(FtuePopup::FtueOpponentsTurn));
    // The opponent moves nothing and the board stays as it is; that and the time after it end the
    // tutorial.
    MoveOfOpponent({}, GetBoard(gameplay));
    Step(60);
    EXPECT_FALSE(ftue.gameplayFtue().IsActive);
    EXPECT_FALSE(IsTold(FtuePopup::FtueOpponentsTurn));
}

TEST_F(FirstMatchTests, WithAnotherRollEverythingIsAllowed) {
    Meet(true);
    Start();
    // Only the roll differs from the guided turn, and that is enough to lift its limits.
    Roll(3, 1);
    EXPECT_GT(Passes().size(), 5);
    EXPECT_FALSE(ftue.gameplayFtue().IsActive);
    EXPECT_FALSE(IsTold(FtuePopup::FtueFirstMove));
}

TEST_F(FirstMatchTests, AMatchThatIsTakenUpAgainIsNoFirstTurn) {
    Meet(true);
    std::vector<int> later = Opening;
    // One checker has already gone from 11 to 17, so the same 6 and 1 no longer meets the opening
    // position.
    --later[11], ++later[17];
    Start(CheckerColor::White, later);
    Roll(6, 1);
    EXPECT_GT(Passes().size(), 1);
    EXPECT_FALSE(ftue.gameplayFtue().IsActive);
}

TEST_F(FirstMatchTests, TheTableWaitsForThoseWhoReadItsRulesAndForNobodyElse) {
    const LevelInfoComponent board{.Index = "9", .TimeForMove = {30'000}, .AgainstTheClock = true};
    // Sits down at a fresh table and counts the "Ready{}" messages sent since the last look: the
    // third case gives 0 although the first two gave 1 each.
    const auto isReady = [&](bool isNew, CheckerColor color) {
        Meet(isNew);
        gameplay.Reset();
        Sit(board);
        CreateEvent(contexts.backend()).AddOnMatchStart(70, 0, 0, 0, 0, Opening, color, false);
        Step();
        return std::ranges::count(Calls(), "Ready{}");
    };
    ftue.CreateEntity().AddFtueItem(FtueActionType::AgainstTheClock, FtueItemType::Gameplay, true);
    EXPECT_EQ(isReady(true, CheckerColor::White), 1) << "newcomers hear of it later";
    EXPECT_EQ(isReady(false, CheckerColor::Black), 1) << "the opponent begins";
    EXPECT_EQ(isReady(false, CheckerColor::White), 0);

    Step(10);
    ASSERT_TRUE(IsTold(FtuePopup::FtueAgainstTheClock));
    // No view is there to report that the popup is up, so it is marked by hand.
    GetPopupEntity(contexts.popup(), FtuePopup::FtueAgainstTheClock)->isPopupShowing(true);
    const auto lift = [&](int element) {
        contexts.input().CreateEntity().AddMouseUp(-1, element);
        Step();
        return ftue.ftuePage().Number;
    };
    using namespace ViewsLookup::FtueShowAgainstTheClockPopupView;
    // A tap beside the arrows turns the page too, from 0 to 1. The arrows then lead to 0, 1 and 2,
    // and on page 2 the same tap closes the popup.
    EXPECT_EQ(lift(-1), 1);
    EXPECT_EQ(lift(LeftArrow), 0);
    EXPECT_EQ(lift(RightArrow), 1);
    EXPECT_EQ(lift(RightArrow), 2);
    EXPECT_TRUE(IsTold(FtuePopup::FtueAgainstTheClock));
    lift(-1);
    EXPECT_FALSE(IsTold(FtuePopup::FtueAgainstTheClock));
    // The popup's animation is reported twice, yet the server may hear "Ready{}" only once.
    for (int times = 0; times < 2; ++times)
        contexts.cleanup().CreateEntity().AddUiPopupPlayAnimation(FtuePopup::FtueAgainstTheClock,
                                                                  PopupLayer::DefaultPopup);
    Step();
    EXPECT_EQ(std::ranges::count(Calls(), "Ready{}"), 1);
}

}  // namespace game
