/*
 * Plays the raising of the bet from both sides: the player's offer, the opponent's offer, a
 * refusal, and coming back to the match after an offer was made. The tests put server events into
 * the backend context, let frames run and look at the hub calls, the popups and the gameplay
 * state. A second Start within a test sends the match start over the state left by the first,
 * which is how coming back is played. Events created without a step between them reach the systems
 * in the same frame, and several cases rest on that. The last test checks the double-or-nothing
 * dice instead.
 */
#include "match/Doubling.h"

#include "contexts/Cleanup.h"
#include "contexts/Input.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "gameinfo/Profiles.h"
#include "match/Match.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class DoublingTests : public MatchTests {
protected:
    // The opponent's wallet limits the raise: the match is played for 100 and the opponent has 40,
    // so a double leads to 140 and not to 200.
    DoublingTests() {
        CreatePlayerProfileEntity(contexts.playerData(), Me).AddWallet(3000);
        CreateOpponentProfileEntity(contexts.opponentData(), Bot).AddWallet(40);
    }

    void AllowDouble(bool isAllowed) { CreateEvent(contexts.backend()).AddGameplayCanDouble(isAllowed, false); }
    // Runs two frames, so a turn event created afterwards comes later than the answer. Where both
    // must arrive together, tests create the response directly and leave the frames to Turn.
    void Respond(int step, std::int64_t bet, GameplayPlayerType owner) {
        CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(step, bet, owner);
        Step(2);
    }
    bool IsOpen(PopupAlias alias) { return IsShowingNowOrPending(contexts.popup(), alias); }
};

// Follows one offer from the tap to the next throw. The possible double is worked out anew when
// the opponent's wallet changes: 100 + 40 = 140, then 100 + 30 = 130, and the 40 is put back
// before the offer is made.
TEST_F(DoublingTests, AnOfferTakesTheTurnAndTheAnswerGivesItBack) {
    Start();
    EXPECT_EQ(gameplay.possibleDoubleCalculated().DoubledBet, 140) << "the opponent has no more";
    OpponentProfile(contexts.opponentData()).ReplaceWallet(30);
    Step();
    EXPECT_EQ(gameplay.possibleDoubleCalculated().DoubledBet, 130);
    OpponentProfile(contexts.opponentData()).ReplaceWallet(40);
    AllowDouble(true);
    Turn(Me);
    OfferDouble(contexts);
    Step();
    EXPECT_THAT(Calls(), ElementsAre("DoubleRequest\"Accept\"")) << "no move";
    EXPECT_FALSE(gameplay.isShowRollButton());
    Turn(Bot);
    Respond(1, 140, GameplayPlayerType::Opponent);
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferTimer));
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
    // Nobody taps the roll button below. Once doubling is forbidden the game makes the Roll call
    // by itself, but not before the popups are out of the way.
    AllowDouble(false);
    Turn(Me);
    EXPECT_THAT(Calls(), IsEmpty()) << "the answer would hide the throw";
    // There are no screens to play a closing animation, so the test closes each popup and puts the
    // animation event for it into the cleanup context itself.
    for (const PopupAlias gone : {MatchPopup::DoubleOfferTimer, MatchPopup::DoubleOfferAcceptResponse}) {
        ClosePopup(contexts.popup(), gone);
        contexts.cleanup().CreateEntity().AddUiPopupPlayAnimation(gone, {});
        Step();
    }
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr("Roll"))) << "there is nothing else to do";
    EXPECT_EQ(CurrentBet(gameplay), 140);
    EXPECT_EQ(PotentialLostValue(contexts), 180);
}

TEST_F(DoublingTests, TheAnswerIsHeardThoughTheMatchHasBeenTakenUpAnew) {
    // Tries the answer both within an opponent's turn and without one since the new start. The
    // second round runs on the state the first one left.
    for (const bool isAnswered : {false, true}) {
        Start();
        Turn(Me);
        OfferDouble(contexts);
        Step();
        Start(CheckerColor::Black);
        if (!isAnswered) Turn(Bot);
        Respond(1, 140, GameplayPlayerType::Opponent);
        Turn(Me);
        EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player) && HasTurnStart(gameplay));
        EXPECT_EQ(gameplay.doubleInfo().Status, DoubleStatus::Successful);
        // The group follows its context, so the same variable gives the count before and after the
        // next Start. Popups of an earlier round may still be in it, so the rule is that the
        // number stays the same, not that it is zero.
        const auto answers = contexts.popup().GetGroup(PopupMatcher::DoubleOfferPopupStatus());
        const std::size_t told = answers.count();
        Start();
        EXPECT_EQ(answers.count(), told) << "an old answer is no news";
    }
}

TEST_F(DoublingTests, WhoeverComesBackHearsHowTheCubeLies) {
    // With this rule an acceptance brings an experience message, so the count tells a double
    // accepted now from one that is merely reported.
    contexts.gameInfo().CreateEntity().AddUserXpRule("9", "AcceptDouble_x2", 10);
    Start(CheckerColor::Black);
    const auto experience = contexts.popup().GetGroup(PopupMatcher::XpMessageInfo());
    // The response comes straight after the start, with no offer before it. It only tells how
    // things stand: the bet of 140 is taken over, but no message and no call follow.
    Respond(1, 140, GameplayPlayerType::Player);
    EXPECT_EQ(CurrentBet(gameplay), 140);
    EXPECT_EQ(experience.count(), 0);
    EXPECT_THAT(Calls(), IsEmpty()) << "nobody has answered";

    Turn(Bot);
    CreateEvent(contexts.backend()).AddOnDoubleOfferReceived(false);
    Turn(Me);
    AnswerDouble(contexts, DoubleState::Accept);
    // The same response as above, yet now it brings a message. The difference is the player's own
    // answer before it.
    Respond(1, 140, GameplayPlayerType::Player);
    EXPECT_EQ(experience.count(), 1);
}

TEST_F(DoublingTests, AnOfferIsAnsweredThoughTheGameWasClosedMeanwhile) {
    Start(CheckerColor::Black);
    Turn(Bot);
    // No offer was made since this start, and still the response must lead to a Ready call and
    // then to an ordinary turn.
    Respond(1, 140, GameplayPlayerType::Opponent);
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
    Turn(Me);
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player) && HasTurnStart(gameplay));
}

TEST_F(DoublingTests, WhoeverComesBackInTheOpponentsTurnWaitsForTheirMove) {
    Start(CheckerColor::Black);
    // Created without a step, so the answer and the turn start are read together. The turn then
    // decides: with Bot the player waits and no Ready goes out, while below the same response with
    // Me leads into the player's move.
    CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(1, 140, GameplayPlayerType::Opponent);
    Turn(Bot);
    EXPECT_TRUE(IsOpponentsTurn(gameplay));
    EXPECT_THAT(Calls(), IsEmpty());

    CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(1, 140, GameplayPlayerType::Opponent);
    Turn(Me);
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player)) << "an answer, and the turn that comes with it";

    OfferDouble(contexts);
    Step();
    Start(CheckerColor::Black);
    // The player's offer was open before the new start, but the response already tells of step 2
    // and 180, which is 140 + 40. The opponent's turn must therefore count as a real one and not
    // as time to think the offer over.
    CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(2, 180, GameplayPlayerType::Opponent);
    Turn(Bot);
    EXPECT_TRUE(IsOpponentsTurn(gameplay)) << "the offer was answered long ago";
}

TEST_F(DoublingTests, WhoeverComesBackInTheirOwnTurnAfterAnOfferMayRoll) {
    for (const bool isTaken : {false, true}) {
        Start();
        Turn(Me);
        OfferDouble(contexts);
        Step();
        Start();
        // Whether or not an answer comes along with the turn, the old offer must not keep the roll
        // button hidden.
        if (isTaken) CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(1, 140, GameplayPlayerType::Opponent);
        Turn(Me);
        EXPECT_TRUE(gameplay.isShowRollButton());
    }
}

TEST_F(DoublingTests, WhoeverIsAskedForMoreWhileAwayHearsOnlyThat) {
    Start();
    Turn(Me);
    OfferDouble(contexts);
    Step();
    Start();
    // The bet is taken from the response: it becomes 200, though 100 and the opponent's 40 would
    // make 140. The new offer then pushes out the news about the player's own one.
    CreateEvent(contexts.backend()).AddOnDoubleinfoResponse(1, 200, GameplayPlayerType::Player);
    Turn(Bot);
    CreateEvent(contexts.backend()).AddOnDoubleOfferReceived(false);
    Step(2);
    EXPECT_TRUE(IsOpen(MatchPopup::DoubleOffer));
    EXPECT_EQ(CurrentBet(gameplay), 200);
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::DoubleOfferPopupStatus()).count(), 0);
}

TEST_F(DoublingTests, TheOpponentsOfferIsAnsweredOnce) {
    Start(CheckerColor::Black);
    Turn(Bot);
    // Requested in the same frame as the offer arrives. The offer must win, or the player would be
    // asked two things at once.
    contexts.popup().CreateEntity().AddPopupRequest(MatchPopup::Resign, true);
    CreateEvent(contexts.backend()).AddOnDoubleOfferReceived(false);
    Step(2);
    EXPECT_TRUE(IsOpen(MatchPopup::DoubleOffer));
    EXPECT_FALSE(IsOpen(MatchPopup::Resign));
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));

    // A quick hand is faster than the server.
    AnswerDouble(contexts, DoubleState::Accept);
    // No frame runs between the two answers, so the first has not gone out when the second is
    // given. Only one DoubleRequest may come of them.
    AnswerDouble(contexts, DoubleState::Accept);
    Turn(Me);
    EXPECT_THAT(Calls(), ElementsAre("DoubleRequest\"Accept\""));
    Respond(1, 140, GameplayPlayerType::Player);
    RollOfOpponent(6, 4);
    // An empty move on an unchanged board passes the dice to the player. HasTurnStart must stay
    // false, since no turn event has come after this move, and the Turn(Me) before the response
    // was only time to answer.
    MoveOfOpponent({}, GetBoard(gameplay));
    Step(15);
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player));
    EXPECT_FALSE(HasTurnStart(gameplay)) << "the clock for the answer is no turn";
}

TEST_F(DoublingTests, WhoeverOffersMayBeAskedForMore) {
    // With 3000 on both sides the raises are full ones: 100 to 200, then 200 to 400.
    OpponentProfile(contexts.opponentData()).ReplaceWallet(3000);
    for (const char* rule : {"OfferDouble_x2", "OfferDouble_x4"})
        contexts.gameInfo().CreateEntity().AddUserXpRule("9", rule, 10);
    Start();
    AllowDouble(true);
    Turn(Me);
    OfferDouble(contexts);
    Turn(Bot);
    // No response to the first offer is sent. An offer from the opponent in its place means that
    // the first was taken, so the timer goes, the bet becomes 200 and the experience for the
    // player's offer is paid.
    CreateEvent(contexts.backend()).AddOnDoubleOfferReceived(false);
    Step(2);
    EXPECT_TRUE(IsOpen(MatchPopup::DoubleOffer));
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferTimer));
    EXPECT_EQ(CurrentBet(gameplay), 200) << "the opponent has taken the first offer";
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::XpMessageInfo()).count(), 1) << "for the player's own offer";
    EXPECT_EQ(gameplay.possibleDoubleCalculated().DoubledBet, 400);
    // The player gets two turns in a row here: this one to answer in, and the one after the
    // response to play in.
    Turn(Me);
    AnswerDouble(contexts, DoubleState::Accept);
    Step(2);
    Respond(2, 400, GameplayPlayerType::Opponent);
    Turn(Me);
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player) && HasTurnStart(gameplay));
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferAcceptResponse)) << "it was the player who has accepted";
}

TEST_F(DoublingTests, ARefusedOfferEndsTheMatch) {
    Start();
    AllowDouble(true);
    Turn(Me);
    OfferDouble(contexts);
    Step();
    // A refusal arrives as the end of the match and not as a response, so the reason is what opens
    // the decline popup.
    contexts.backend().CreateEntity().AddMatchEnded(Me, 100, 0, 1, 0, 5, true, false, MatchWinType::Normal,
                                                    EndGameReason::DeclineDoubleOffer);
    Step();
    EXPECT_TRUE(IsOpen(MatchPopup::DoubleOfferDeclineResponse));
    EXPECT_TRUE(IsIn(gameplay, EndMatchState::Init));
    // No screen marks the popup as shown, so the test does. After that it must close by itself
    // within 25 frames, or 2.5 seconds.
    GetPopupEntity(contexts.popup(), MatchPopup::DoubleOfferDeclineResponse)->isPopupShowing(true);
    Step(25);
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferDeclineResponse));
}

TEST_F(DoublingTests, NobodyHasRefusedInAMatchThatIsCalledOff) {
    Start();
    Turn(Me);
    OfferDouble(contexts);
    Step();
    // The same kind of event with another reason: the offer's timer must go, but no refusal may be
    // told.
    contexts.backend().CreateEntity().Put(MatchEndedComponent{.EndReason = EndGameReason::GameClosed});
    Step();
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferTimer));
    EXPECT_FALSE(IsOpen(MatchPopup::DoubleOfferDeclineResponse));
}

TEST_F(DoublingTests, DiceAgreeWithTheServerWhetherTheGambleIsWon) {
    // The dice are random, so one round would show little. The server's answer alternates between
    // true and false, and ASSERT stops at the first round that breaks a rule.
    for (int i = 0; i < 300; ++i) {
        InputEntity& answer = contexts.input().CreateEntity();
        answer.AddWebDoubleOrNothing(i % 2 == 0);
        Step(1);
        // Destroyed after its one frame, so the next round brings a newly added answer and never
        // meets two at once.
        answer.Destroy();
        const auto& [player, dealer, playerDice, dealerDice, isWin] = gameplay.doubleOrNothingResult();
        // The sums must fit the outcome: a player with 2 can't win, as the dealer would need less
        // than 2, so a winner has at least 3. A tie would tell neither outcome and is ruled out
        // below.
        ASSERT_EQ(player > dealer, isWin);
        ASSERT_NE(player, dealer);
        ASSERT_EQ(playerDice[0] + playerDice[1], player);
        ASSERT_EQ(dealerDice[0] + dealerDice[1], dealer);
        for (const int die : {playerDice[0], playerDice[1], dealerDice[0], dealerDice[1]})
            ASSERT_TRUE(die >= 1 && die <= 6);
    }
}

}  // namespace game
