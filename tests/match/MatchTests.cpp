/*
 * Plays matches from the player's side, feeding in the server's events and checking the board, the
 * dice, the turn and the calls sent back. The player's checkers count above zero and climb from
 * index 0, the opponent's count below zero and come down from 23. A test sets the table with Sit
 * or Start, hands out turns and rolls, and lets frames pass with Step before it looks. Calls gives
 * what went to the server since it was last asked and forgets it, so a bare Calls() clears the
 * record for the next check.
 */
#include "match/Match.h"

#include "backend/records/CollectMessageData.h"
#include "backend/records/GameplayConfig.h"
#include "backend/records/UserInfo.h"
#include "backend/records/Wb.h"
#include "gameinfo/PlayerInfos.h"
#include "match/MatchLevel.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(MatchTests, AFoundMatchStartsAndTheBoardIsBuilt) {
    Sit();
    Step(10);
    EXPECT_THAT(Calls(), ElementsAre(R"(Start"00000000-0000-0000-0000-000000000000")"));
    Start(CheckerColor::Black);
    EXPECT_EQ(gameplay.moveOrder().Player, GameplayPlayerType::Opponent);
    EXPECT_EQ(At(0), 2);
    EXPECT_EQ(At(12), -5);
    EXPECT_FALSE(gameplay.hasStartMatchFlow());
}

/// A present before the first match, and more time in it.
TEST_F(MatchTests, NewPlayersAreWelcome) {
    // This is a copy, so a change to it counts only after Put.
    PlayerInfoComponent info = PlayerEntity(contexts.gameInfo())->playerInfo();
    info.IsNew = true;
    PlayerEntity(contexts.gameInfo())->Put(info);
    const ConfigSignature config{
        .Gameplay = std::make_shared<GameplayConfig>(GameplayConfig{.FirstMatchTimeToMove = 60}),
        .UserInfo = std::make_shared<UserInfo>(UserInfo{.Wb = std::make_shared<Wb>(Wb{.Amount = 5000})}),
        .Ftrs = std::make_shared<Ftrs>(Ftrs{.BackgammonTutorial = {true}}),
    };
    contexts.gameInfo().ReplaceConfig(std::make_shared<ConfigSignature>(config));
    // The first opponent goes before the match begins.
    Sit();
    Step();
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    contexts.gameFlow().ReplaceGameState(GameState::Gameplay);

    // No match has been played yet, so the player is still new and this second table must bring
    // both the present and the longer time.
    Sit();
    Step(10);
    // Ten steps were enough for Start in the test above; here the present holds it back.
    EXPECT_THAT(Calls(), IsEmpty());
    const auto message = contexts.gameFlow().updateCollectMessageData().UpdateCollectMessage;
    EXPECT_EQ(message->Attachments.at(0).Items.at(0).Amount, 5000);
    PopupEntity& reward = *OpenPopup(contexts.popup(), LobbyPopup::CollectRewardPopup);
    // Fifty more steps change nothing while the popup stands. Its end lets Start go, not the
    // passing of time.
    Step(50);
    EXPECT_THAT(Calls(), IsEmpty());
    reward.Destroy();
    Step(15);
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr("Start")));

    EXPECT_EQ(LevelInfo(gameplay)->TimeForMove.totalSeconds(), 60);
    info.IsNew = false;  // since the match is over
    PlayerEntity(contexts.gameInfo())->Put(info);
    // The result makes the time for a move be worked out again, and without IsNew the 60 seconds
    // fall back to 30.
    gameplay.CreateEntity().isReadyToShowMatchResult(true);
    Step();
    EXPECT_EQ(LevelInfo(gameplay)->TimeForMove.totalSeconds(), 30);
}

TEST_F(MatchTests, ATurnFromTheRollToTheServer) {
    Start();
    Turn(Me);
    EXPECT_TRUE(gameplay.isShowRollButton());
    gameplay.isMakeDiceRoll(true);
    Step();
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr("Roll{\"dice_info\":{\"itemId\":-1")));
    AnswerRoll(3, 1);
    // Four ways start at each of 0, 16 and 18: by the 3, the 3 and 1, the 1, the 1 and 3. Only two
    // start at 11, because five checkers on 12 bar the 1.
    EXPECT_EQ(GetLastActionEntity(gameplay)->passOption().AvailablePasses.size(), 14);

    Try(16);
    EXPECT_EQ(At(19), 1) << "a tap plays the higher die";
    EXPECT_THAT(Calls(), ElementsAre(R"(Pass{"passes":[{"from":"16","to":"19"}]})"));
    Try(18, 19);
    EXPECT_EQ(At(19), 2);
    // Drops the Pass from 18 to 19, so that the next check sees the Undo alone.
    Calls();
    gameplay.isMakeUndoMove(true);
    Step();
    // Undo takes back the last pass only: the checker from 18 leaves, the one from 16 stays.
    EXPECT_EQ(At(19), 1);
    EXPECT_THAT(Calls(), ElementsAre(R"(Undo{"passes":[{"from":"18","to":"19"}]})"));
    Try(18, 19);
    Calls();
    // 25 steps stop short of the three seconds, and the ten after them go past.
    Step(25);
    EXPECT_THAT(Calls(), IsEmpty()) << "three seconds to think again";
    Step(10);
    // Move lists what stands at the end, so 18 to 19 appears once though it was played twice. With
    // it the turn goes over and the dice are put away.
    EXPECT_THAT(
        Calls(),
        ElementsAre(HasSubstr(R"(Move{"moves":[{"from":"16","to":"19"},{"from":"18","to":"19"}],"board_state":{)")));
    EXPECT_EQ(gameplay.moveOrder().Player, GameplayPlayerType::Opponent);
    EXPECT_FALSE(gameplay.isDiceDropped());
}

TEST_F(MatchTests, AHitIsPlayedAndTakenBack) {
    std::vector<int> points(24);
    points[0] = 2;
    points[3] = points[8] = -1;
    points[23] = -2;
    Start(CheckerColor::White, points);
    Roll(3, 5);
    const Board before = GetBoard(gameplay);
    // The way goes by the 3 first and hits on 3, then by the 5 and hits on 8. By the 5 first it
    // would pass over 5 and leave the checker on 3 alone.
    Try(0, 8);
    EXPECT_EQ(At(3), 0);
    EXPECT_EQ(At(8), 1);
    EXPECT_EQ(At(Board::EnemyBarIndex), -2);
    // One undo has to bring back both dice of the way and both checkers from the bar.
    gameplay.isMakeUndoMove(true);
    Step();
    EXPECT_EQ(GetBoard(gameplay), before);
}

TEST_F(MatchTests, WhoCannotMovePassesTheTurnOn) {
    std::vector<int> closed(24);
    for (int point = 0; point < 6; ++point) closed[point] = -2;
    // These 14 and the one on the bar make 15. A checker on the bar can enter only on points 0 to
    // 5, all closed, so no roll could help.
    closed[20] = 14;
    Start(CheckerColor::White, closed, 1);
    Turn(Me);
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr(R"(Move{"moves":[],)"))) << "without a roll";
    EXPECT_THAT(Texts(), ElementsAre("NO AVAILABLE MOVES"));
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Opponent));

    // Now a 6 would enter on point 5, so the dice must be rolled. The 1 and the 2 still lead to
    // closed points.
    closed[5] = 0;
    Start(CheckerColor::White, closed, 1);
    Roll(1, 2);
    EXPECT_THAT(Calls(), IsEmpty()) << "the dice are shown for a moment";
    Step(15);
    EXPECT_THAT(Calls(), ElementsAre(HasSubstr(R"(Move{"moves":[],)")));
}

TEST_F(MatchTests, TheOpponentMovesOneCheckerASecond) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    Board result = GetBoard(gameplay);
    // Adding one takes an opponent's checker away and subtracting one puts it down: 12 goes from
    // -5 to -4, and 6 from 0 to -1.
    result[12] += 1, result[6] -= 1, result[23] += 1, result[19] -= 1;
    MoveOfOpponent({{"12", "6"}, {"23", "19"}}, result);
    Step(5);
    EXPECT_EQ(At(6), -1);
    EXPECT_EQ(At(19), 0);
    Step(10);
    EXPECT_EQ(At(19), -1);
    EXPECT_THAT(Calls(), IsEmpty());
    // Ready waits until both checkers are down, and the turn changes with it.
    Step(11);
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player));
    EXPECT_THAT(lines->text, Not(HasSubstr("another board")));
}

/// Whatever the opponent's move is, the game goes on from the server's board.
TEST_F(MatchTests, AMoveThatMakesNoSenseStillEndsTheTurn) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    Board result = GetBoard(gameplay);
    result[12] += 1, result[2] -= 1;
    // A single step of ten points fits neither the 6 nor the 4, so only the server's board can
    // tell where the checkers belong.
    MoveOfOpponent({{"12", "2"}}, result);
    Step(15);
    EXPECT_EQ(GetBoard(gameplay), result);
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
}

TEST_F(MatchTests, PassesAreSeenWhileTheyArePlayed) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    // Taken before the previews, so the result below is built on the untouched board.
    Board result = GetBoard(gameplay);
    const auto preview = [&](std::vector<PassInfo> passes) {
        CreateEvent(contexts.backend()).AddOpponentPass(std::move(passes));
        Step();
    };
    preview({{"12", "6"}});
    EXPECT_EQ(At(6), -1);
    preview({{"23", "19"}});
    EXPECT_EQ(At(19), -1);
    CreateEvent(contexts.backend()).AddOpponentUndo({{"23", "19"}});
    Step();
    EXPECT_EQ(At(19), 0);
    preview({{"12", "8"}});
    EXPECT_EQ(At(8), -1);

    // The previews left checkers on 6 and 8, but the move goes from 23 by 17 to 13. Both strays
    // must be back on 12 in the end.
    result[23] += 1, result[13] -= 1;
    MoveOfOpponent({{"23", "17"}, {"17", "13"}}, result);
    Step(40);
    EXPECT_EQ(GetBoard(gameplay), result) << "the whole move has the last word";
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::InfoMessage()).count(), 1);
    EXPECT_THAT(lines->text, Not(HasSubstr("another board")));
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));
}

/// The server's messages are faster than the checkers.
TEST_F(MatchTests, WhatComesEarlyWaitsForItsTurn) {
    Start();
    Roll(3, 1);
    CreateEvent(contexts.backend()).AddOnTurnStart(now, Bot, now + 30'000);
    CreateEvent(contexts.backend()).AddDiceRolled(GameplayPlayerType::Opponent, {6, 4});
    Board result = GetBoard(gameplay);
    // Holds the turns of both sides: the player's two checkers from 16 to 19 and 17, and the
    // opponent's from 12 by 6 to 2.
    result[16] -= 2, result[19] += 1, result[17] += 1, result[12] += 1, result[2] -= 1;
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    Step();
    // The player still has a 3 and a 1 to play, though the opponent's whole turn is already
    // waiting.
    Try(16, 19);
    Try(16, 17);
    Step(80);
    EXPECT_EQ(GetBoard(gameplay), result);
    EXPECT_EQ(Calls().back(), "Ready{}");
    // Each waiting event was used up in its turn and none is left behind.
    EXPECT_EQ(contexts.backend().count(), 0);
}

/// Whoever comes back hears in one frame what has happened meanwhile.
TEST_F(MatchTests, TheOpponentsWholeTurnAndThePlayersNextAreHeardAtOnce) {
    Start(CheckerColor::Black);
    Board result = GetBoard(gameplay);
    result[12] += 1, result[2] -= 1;
    CreateEvent(contexts.backend()).AddOnTurnStart(now, Bot, now + 30'000);
    CreateEvent(contexts.backend()).AddDiceRolled(GameplayPlayerType::Opponent, {6, 4});
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    CreateEvent(contexts.backend()).AddOnTurnStart(now + 5, Me, now + 30'005);
    Step(10);
    EXPECT_EQ(GetBoard(gameplay), result);
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player) && HasTurnStart(gameplay));
}

TEST_F(MatchTests, AMoveShowsTheDiceThatWereLost) {
    Start(CheckerColor::Black);
    Turn(Bot);
    Board result = GetBoard(gameplay);
    result[12] += 1, result[2] -= 1;
    // No roll was heard, so the dice come from the steps: 12 to 6 is a 6, and 6 to 2 is a 4.
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    Step(1);
    EXPECT_EQ(GetCurrentDice(gameplay)->diceDrop().Dice1Num, 6);
    EXPECT_EQ(GetCurrentDice(gameplay)->diceDrop().Dice2Num, 4);
    Step(30);
    EXPECT_EQ(GetBoard(gameplay), result);
    EXPECT_THAT(Calls(), ElementsAre("Ready{}"));

    TurnComplete(gameplay);
    Turn(Bot);
    // The same passes and the same board as in the turn before.
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    Step(130);
    EXPECT_TRUE(IsOpponentsTurn(gameplay)) << "an old move isn't the next one";
    RollOfOpponent(5, 3);
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    Step(130);
    EXPECT_TRUE(IsOpponentsTurn(gameplay)) << "nor with new dice";
}

TEST_F(MatchTests, NobodyWaitsForAMoveThatIsNeverShown) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 4);
    // As if the dice never came to rest; the move may wait for them only so long.
    gameplay.isDiceDropped(false);
    Board result = GetBoard(gameplay);
    result[12] += 1, result[2] -= 1;
    MoveOfOpponent({{"12", "6"}, {"6", "2"}}, result);
    Step(130);
    EXPECT_EQ(GetBoard(gameplay), result);
    EXPECT_TRUE(IsMoveBy(gameplay, GameplayPlayerType::Player));
}

TEST_F(MatchTests, AMatchIsTakenUpAgainWhereTheServerSays) {
    contexts.gameResources().CreateEntity().AddCheckersResources(GameplayPlayerType::Player, CheckerColor::White, {},
                                                                 {}, {});
    Start();
    gameplay.ReplaceDoubleInfo(1, GameplayPlayerType::Player, 200, DoubleStatus::Recieved);
    contexts.popup().CreateEntity().AddPopupRequest(MatchPopup::DoubleOffer, true);
    Start();
    EXPECT_THAT(Texts(), ElementsAre("YOU START")) << "once";
    EXPECT_FALSE(IsShowingNowOrPending(contexts.popup(), MatchPopup::DoubleOffer)) << "answered on another device";
    Turn(Bot);
    EXPECT_TRUE(IsOpponentsTurn(gameplay));
    EXPECT_EQ(gameplay.doubleInfo().Status, DoubleStatus::Successful);
    // Three points instead of 24. Had the board been taken, point 0 would hold 1.
    Start(CheckerColor::White, {1, 2, 3});
    EXPECT_EQ(At(0), 2) << "an impossible board is refused";

    Turn(Me);
    // The opponent's dice come during the player's turn and have to wait. The next Start must drop
    // them, or they would fall in the turn after it.
    CreateEvent(contexts.backend()).AddDiceRolled(GameplayPlayerType::Opponent, {6, 4});
    Step();
    Start(CheckerColor::Black);
    Turn(Bot);
    EXPECT_NE(GetCurrentDice(gameplay)->diceDrop().State, DiceDropState::Dropped) << "that roll belongs to the past";
}

}  // namespace game
