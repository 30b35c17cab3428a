/*
 * Pits ChoosePlay against an opponent that picks among the allowed plays at random, and checks
 * when a double is offered or taken. Winner plays one game to its end; the tests read only who
 * won, or what is decided on fixed boards.
 */
#include "server/opponent/Opponent.h"

#include <gmock/gmock.h>

#include <random>

namespace game::practice {
namespace {

constexpr auto player = GameplayPlayerType::Player, opponent = GameplayPlayerType::Opponent;

/// The player thinks, the opponent doesn't.
Side Winner(std::mt19937& random, Side side) {
    Board board = StartBoard();
    const auto below = [&](std::size_t end) { return random() % end; };
    while (true) {
        const std::vector<int> values = ValuesOfRoll(1 + below(6), 1 + below(6));
        if (side.Sign() > 0) {
            board = ChoosePlay(board, values, side).Result;
        } else {
            const std::vector<Play> plays = GetPlays(board, values, side);
            // GetPlays has to return at least one play even when nothing can move, or below would
            // divide by zero.
            board = plays[below(plays.size())].Result;
        }
        if (!CountPips(board, side)) return side;
        side = side.Other();
    }
}

}  // namespace

TEST(OpponentTests, BeatsWhoPlaysAnything) {
    std::mt19937 random(1);
    int wins = 0;
    for (int i = 0; i < 1000; ++i) wins += Winner(random, i % 2 ? player : opponent).Sign() > 0;
    EXPECT_GE(wins, 900);
}

TEST(OpponentTests, RaisesAndGivesUpByTheLead) {
    const struct {
        int lead;
        bool offers, accepts;
    } cases[] = {{0, false, true}, {6, true, true}, {12, true, false}};
    for (const auto& [lead, offers, accepts] : cases) {
        SCOPED_TRACE(lead);
        Board race;  // 60 pips against as many and the lead
        race[18] = 10;
        race[5] = -9;
        // Subtracting lets a lead of 0 join the other nine: 54 + 6 = 60 pips. A lead of 6 gives 54
        // + 12 = 66.
        race[5 + lead] -= 1;
        EXPECT_EQ(OffersDouble(race, player), offers);
        EXPECT_EQ(AcceptsDouble(race, opponent), accepts);
    }
}

}  // namespace game::practice
