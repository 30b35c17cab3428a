/*
 * Checks how a match ends, by resigning, after a last move, for a reason given by the server or
 * without a winner, and what happens when the clock runs out or a loss leads to an offer of dearer
 * boards. End sends the server's event and ShowResult asks for the result popup, so a test can
 * look at the state between the two. The game time in whole seconds isn't moved by Step, so the
 * tests of the clock set it by hand.
 */
#include "contexts/IncreaseBet.h"
#include "contexts/PlayerData.h"
#include "gameinfo/Profiles.h"
#include "match/Match.h"
#include "match/MatchLevel.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class MatchEndTests : public MatchTests {
protected:
    MatchEndTests() { CreatePlayerProfileEntity(contexts.playerData(), Me).AddWallet(400); }

    void End(std::int64_t winner, EndGameReason reason, std::int64_t coins = 600) {
        // The sum is given without a sign whoever wins; it is the loser's popup that shows 600 as
        // -600.
        contexts.backend().CreateEntity().AddMatchEnded(winner, coins, 0, 0, 1, 5, true, false, MatchWinType::Normal,
                                                        reason);
        Step();
    }
    void ShowResult() {
        // Marks the result as ready by hand, so the test need not step through what lies between
        // the end event and the popup.
        gameplay.CreateEntity().isReadyToShowMatchResult(true);
        Step();
    }
};

TEST_F(MatchEndTests, WhoResignsSeesTheLoss) {
    Start();
    // A copy, because ReplaceMatch below changes the very component its other arguments are read
    // from.
    const MatchComponent match = gameplay.match();
    gameplay.ReplaceMatch(match.Id, MatchStatus::Resign, match.PlayerColor, match.IsFree);
    Step();
    EXPECT_THAT(Calls(), ElementsAre("EndMatch"));
    EXPECT_TRUE(IsShowingNowOrPending(contexts.popup(), GamePopup::Waiting));
    End(Bot, EndGameReason::ChoseToLose);
    // A second end with another winner must change nothing: the loss is counted once and the popup
    // tells of the first result.
    End(Me, EndGameReason::NormalFinish);
    EXPECT_EQ(gameplay.matchResult().WinnerId, Bot) << "the first result stays";
    EXPECT_TRUE(contexts.gameInfo().isDropPotential());
    ShowResult();
    const PopupEntity* lost = GetPopupEntity(contexts.popup(), MatchPopup::YouLost);
    ASSERT_TRUE(lost);
    EXPECT_EQ(lost->matchResultPopup().Coins, -600);
    EXPECT_EQ(PlayerProfile(contexts.playerData()).losses().Value, 1);
    EXPECT_FALSE(IsShowingNowOrPending(contexts.popup(), GamePopup::Waiting));

    ASSERT_THAT(core.calls, testing::SizeIs(1));
    EXPECT_THAT(core.calls[0].request.url, HasSubstr("/location/room"));
    // The web request waits in core until the test answers it. A refusal by the server must rule
    // out the next round.
    core.calls[0].Answer(R"({"success":false})");
    Step();
    EXPECT_FALSE(IsAllowedToPlayNextRound(gameplay));

    // Leaving for the lobby clears the gameplay context completely, even the board and the
    // matching that are kept during a match.
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    EXPECT_EQ(gameplay.count(), 0);
}

TEST_F(MatchEndTests, TheLastMoveIsShownBeforeTheResult) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    Board result = GetBoard(gameplay);
    // The opponent's checkers count as negative, so one that leaves point 12 adds 1 there and one
    // that lands on point 2 takes 1 away. Point 6 is only passed: 12 - 6 = 6 and 6 - 4 = 2.
    result[12] += 1, result[2] -= 1;
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    // The move has not had a frame yet, so it and the end arrive together. The end has to wait
    // until the move has been played, and 2.5 seconds are enough for that.
    End(Bot, EndGameReason::NormalFinish);
    EXPECT_FALSE(gameplay.hasEndMatchFlow());
    Step(25);
    EXPECT_TRUE(IsIn(gameplay, EndMatchState::Init));
    EXPECT_EQ(GetBoard(gameplay), result);
}

/// Nothing is left to wait for.
TEST_F(MatchEndTests, AnyOtherEndShowsTheResultAtOnce) {
    for (const EndGameReason reason : {EndGameReason::MatchTimeOut, EndGameReason::HackerInSetTurn,
                                       EndGameReason::MoveTimeOut, EndGameReason::OpponentLeave}) {
        Start();
        // The player has rolled and not yet moved, so the match is cut off in the middle of a
        // turn.
        Roll(3, 1);
        End(Bot, reason);
        EXPECT_TRUE(IsIn(gameplay, EndMatchState::Init)) << ToText(reason);
    }
}

TEST_F(MatchEndTests, WithoutAWinnerNobodyHasWonOrLostAndThePurseTells) {
    Start();
    // No player has the id 0, so there is no result to show. The game goes back to the lobby with
    // a notice, has the coins brought up to date and counts no loss.
    End(0, EndGameReason::NormalFinish);
    EXPECT_FALSE(gameplay.hasMatchResult());
    EXPECT_EQ(contexts.gameFlow().gameState().State, GameState::Lobby);
    EXPECT_TRUE(contexts.gameInfo().isCoinsUpdate());
    EXPECT_TRUE(IsShowingNowOrPending(contexts.popup(), GamePopup::InfoModalPopup));
    EXPECT_FALSE(PlayerProfile(contexts.playerData()).hasLosses());
}

TEST_F(MatchEndTests, TheClockRunsAndTheServerDecidesWhatItMeans) {
    Start();
    Turn(Me);
    // Lets the given seconds pass in frames, then sets the game time to match and runs one more
    // frame in which the timer can react.
    const auto pass = [this](int seconds) {
        Step(seconds * 10);
        contexts.gameFlow().ReplaceGameTime(now / 1000);
        Step(1);
    };
    // Returns a copy and looks the timer up on each call, so it is never an old value. It needs an
    // entity with a timer to exist.
    const auto timer = [this] { return gameplay.GetGroup(GameplayMatcher::GameTimer()).entities()[0].gameTimer(); };
    pass(10);
    // The turn began at 0.3 s and ends at 30.3 s. The server clock now stands at 10.7 s, which
    // leaves 19.6 s; by whole seconds it is 10 s, which leaves 20.3 s. The tolerance takes in
    // both.
    EXPECT_NEAR(timer().TimeLeft, 20'000, 500);
    pass(25);
    // At 35.8 s the time is over, but the game declares no loser. It only starts synchronizing and
    // stays so until the server sends the next turn.
    EXPECT_FALSE(timer().Started);
    EXPECT_FALSE(gameplay.hasMatchResult());
    Step();
    EXPECT_TRUE(gameplay.isMatchSynchronizing());
    Turn(Bot);
    EXPECT_FALSE(gameplay.isMatchSynchronizing());
}

TEST_F(MatchEndTests, AMoveOfTheLastMomentCanBeWatched) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    CreateEvent(contexts.backend()).AddOpponentPass({{"23", "17"}});
    // This is 31 seconds, more than the 30 the turn has, and only the first pass of the move has
    // arrived.
    Step(310);
    contexts.gameFlow().ReplaceGameTime(now / 1000);
    Step();
    EXPECT_TRUE(gameplay.isMatchSynchronizing()) << "though a part of the move has been seen";

    Board result = GetBoard(gameplay);
    // The board already shows the pass from 23 to 17, so only the way from 17 to 13 is left to
    // add.
    result[17] += 1, result[13] -= 1;
    MoveOfOpponent({{"23", "17"}, {"17", "13"}}, result);
    Step();
    // The clock ticks once more, and with the whole move received that must not start the
    // synchronizing again.
    contexts.gameFlow().ReplaceGameTime(now / 1000 + 1);
    Step();
    EXPECT_FALSE(gameplay.isMatchSynchronizing());
}

TEST_F(MatchEndTests, DearerBoardsAreOfferedOnce) {
    contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>(
        ConfigSignature{.Ftrs = std::make_shared<Ftrs>(Ftrs{.IncreaseBet = {true}})}));
    const auto add = [this](const char* index, std::int64_t bet) -> GameInfoEntity& {
        GameInfoEntity& board = contexts.gameInfo().CreateEntity();
        LevelInfoComponent level{.Index = index, .Bet = bet};
        level.Type = LocationTypeEnum::Backgammon;
        board.Put(level);
        board.AddLevelInfoLock(LockType::Level, 9);
        return board;
    };
    // Given out of order on purpose of the check below, which expects rising bets. The first pair
    // sets the type for the whole list.
    for (const auto& [index, bet] : {std::pair("5", 5000), {"1", 100}, {"3", 1000}, {"4", 1000}}) add(index, bet);
    IncreaseBetContext& offers = contexts.increaseBet();
    const auto lose = [&] {
        contexts.popup().CreateEntity().AddPopupRequest(MatchPopup::YouLost, true);
        Step(2);
    };
    Start();
    lose();
    std::vector<std::string> offered;
    for (const IncreaseBetEntity& offer : offers.GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities())
        offered.push_back(offer.increaseBetLocation().Index);
    // The board being played comes first, then one board for each higher bet. Board 1 costs the
    // same 100 and is left out, and of boards 3 and 4, both at 1000, only one is offered.
    EXPECT_THAT(offered, ElementsAre("30", "3", "5"));
    EXPECT_FALSE(offers.hasIgnoreIncreaseBetPopup());
    lose();
    EXPECT_EQ(offers.ignoreIncreaseBetPopup().IgnoreReason, "Same locked locations second time");
    // The same locked boards aren't offered twice in a row, but a new board without a lock changes
    // the choice, so the offer comes back.
    add("2", 200).RemoveLevelInfoLock();
    lose();
    EXPECT_FALSE(offers.hasIgnoreIncreaseBetPopup());

    EXPECT_EQ(GetDoublesAmount(100, 100), 0);
    // Three doublings are needed: 4 times 100 is still below 500, while 8 times is enough. An
    // equal bet needs none and gives 0. From 0 no doubling ever gets there, and the answer is 64.
    EXPECT_EQ(GetDoublesAmount(100, 500), 8);
    EXPECT_EQ(GetDoublesAmount(0, 500), 64);
}

}  // namespace game
