/*
 * Checks which board the lobby puts forward: by wallet, by risk, by the last match or by the
 * server's word. The fixture fills the contexts with seven boards and one player and runs the
 * lobby's systems on them. A test picks the rule through Configure, changes a component such as
 * the wallet or the game state, and lets Step run a few frames before it reads lobbyBoard back.
 * Choose asks for a new highlight, whereas reading lobbyBoard directly shows what the systems did
 * unasked.
 */
#include "app/Features.h"
#include "backend/Requests.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "backend/records/Level.h"
#include "contexts/Boards.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"

namespace game {

FeatureRules LobbyFeatures;

class BoardFocusTests : public RequestTests {
protected:
    BoardFocusTests() {
        const auto level = [](int id, std::int64_t bet, int minLevel) {
            Level level;
            level.LevelId = id;
            level.MinBet = bet;
            level.MinXpLevel = minLevel;
            level.Type = LocationTypeEnum::Backgammon;
            return level;
        };
        // Boards 1 to 3 are open to the player of level 5 made below, and board 4 isn't, as it
        // wants level 9. Boards 5 and 6 become special and 7 is by invitation; with a bet of 1 it
        // would be the cheapest if the choice didn't pass it over.
        std::vector levels{level(1, 100, 1), level(2, 500, 1), level(3, 2'000, 1), level(4, 9'000, 9),
                           level(5, 300, 1), level(6, 900, 1), level(7, 1, 1)};
        levels[4].IsSpecial = levels[5].IsSpecial = true;
        levels[6].Invite = true;
        UpdateLevelInfos(gameInfo, levels);
        PlayerDataEntity& player = CreatePlayerProfileEntity(contexts.playerData(), 1007);
        player.ReplaceWallet(1'000);
        player.ReplaceLevel(5);
        gameInfo.CreateEntity().AddPlayerInfo(1007, "", GameplayPlayerType::Player, "Ann", nullptr, nullptr, false);
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        systems.Add(LobbyFeatures, contexts);
        systems.Initialize();
    }

    void Configure(bool maxAvailable, bool floating) {
        auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        config->Ftrs->MaxAvailableBoardFocus.E = maxAvailable;
        config->Ftrs->FloatingBoardsFocus.E = floating;
        gameInfo.ReplaceConfig(config);
        Step();
    }

    void Step(int frames = 3) {
        while (frames-- > 0) {
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }

    std::string Choose(bool special = false) {
        gameInfo.ReplaceRecalculateHighlight(true, special);
        Step();
        return gameInfo.lobbyBoard().HighlightBoardId;
    }

    /// The board is known while an opponent is still looked for.
    void PlayedOn(const std::string& index, std::int64_t bet, bool isSpecial = false) {
        contexts.gameFlow().ReplaceLastPlayedLevel("", index, bet, isSpecial);
        Step();
        contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
        Step();
    }

    GameInfoContext& gameInfo = contexts.gameInfo();
    SignalrManager hubs{""};
    ecs::Feature systems;
};

TEST_F(BoardFocusTests, ByWalletTheDearestBoardThatThePlayerCanPay) {
    Configure(true, false);
    // 1,000 coins pay for board 2 at 500 but not for 3; exactly 2,000 are enough for 3; 50,000
    // would pay for 4, but it is locked; 99 pay for no ordinary board, so the first is given.
    const std::pair<std::int64_t, const char*> boards[] = {{1'000, "2"}, {2'000, "3"}, {50'000, "3"}, {99, "1"}};
    for (const auto& [coins, board] : boards) {
        PlayerProfile(contexts.playerData()).ReplaceWallet(coins);
        EXPECT_EQ(Choose(), board) << coins;
    }
    EXPECT_EQ(Choose(true), "5") << "the first special board, whatever it costs";
    PlayedOn("6", 900, true);
    EXPECT_EQ(Choose(true), "6");
}

TEST_F(BoardFocusTests, CoinsMoveTheRowOnlyToAnotherBoardAndNeverFromTheSpecialSide) {
    Configure(true, false);
    // Returns the component by value, so later steps don't change a reading. No highlight is asked
    // for: the new wallet alone has to move the row.
    const auto boardFor = [&](std::int64_t coins) {
        PlayerProfile(contexts.playerData()).ReplaceWallet(coins);
        Step();
        return gameInfo.lobbyBoard();
    };
    // 600 coins lead to board 2, which is shown already, so the component put here has to stay as
    // it is.
    gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, "2", false);
    EXPECT_FALSE(boardFor(600).IsSmoothScrolling) << "nothing has changed";
    EXPECT_EQ(boardFor(2'500).HighlightBoardId, "3");
    gameInfo.ReplaceSwitchLobbyType(LobbyBoardsType::SpecialBoards);
    const LobbyBoardComponent board = boardFor(600);
    EXPECT_EQ(board.HighlightBoardId, "2");
    EXPECT_EQ(board.Type, LobbyBoardsType::SpecialBoards);
}

TEST_F(BoardFocusTests, ByRiskTheCheapestBoardThatReachesIt) {
    Configure(false, false);
    EXPECT_EQ(Choose(), "1") << "nothing is known yet";
    // 101 is more than board 1 asks, so board 2 at 500 is the first to reach it, and 500 itself
    // counts as reached. Nothing open reaches 99,999, so the dearest open board is taken.
    const std::pair<std::int64_t, const char*> boards[] = {{101, "2"}, {500, "2"}, {99'999, "3"}};
    for (const auto& [bet, board] : boards) {
        contexts.playerData().ReplaceRiskInfo(.5, bet);
        EXPECT_EQ(Choose(), board) << bet;
    }

    // 4,000 coins times the .5 in the risk info give a focus bet of 2,000, just what board 3
    // costs.
    PlayerProfile(contexts.playerData()).ReplaceWallet(4'000);
    contexts.boards().CreateEntity().AddRecalculateNewFocus(true, false);
    Step();
    EXPECT_EQ(contexts.playerData().riskInfo().FocusBet, 2'000) << "a purchase raises it";
    EXPECT_EQ(gameInfo.lobbyBoard().HighlightBoardId, "3");
}

TEST_F(BoardFocusTests, AfterAMatchTheLobbyReturnsToItsBoard) {
    Configure(false, false);
    PlayedOn("3", 2'000);
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    EXPECT_EQ(gameInfo.lobbyBoard().HighlightBoardId, "3");
    EXPECT_EQ(Choose(), "3") << "it is the favourite now";

    LevelInfoComponent step;
    step.Index = "1_0";
    step.IsChallenge = true;
    gameInfo.CreateEntity().Put(step);
    PlayedOn("1_0", 100);
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    EXPECT_EQ(gameInfo.lobbyBoard().HighlightBoardId, "3") << "a match of the challenge changes nothing in the lobby";
    EXPECT_EQ(Choose(), "3");
}

TEST_F(BoardFocusTests, TheServerMayNameTheBoard) {
    Configure(false, true);
    ASSERT_EQ(core.calls.size(), 1u);
    EXPECT_EQ(Choose(), "1") << "its answer may be lost, and the way back from the special side needs a board";
    core.calls[0].Answer(R"({"id":"3"})");
    EXPECT_EQ(Choose(), "3");
    // A named board that isn't on the list is replaced by way of its bet: 450 is first reached by
    // board 2 at 500, a million by none.
    gameInfo.ReplaceFloatingBoard("gone", 450);
    EXPECT_EQ(Choose(), "2") << "one that costs as much";
    gameInfo.ReplaceFloatingBoard("gone", 1'000'000);
    EXPECT_EQ(Choose(), "3") << "the last that is open";

    gameInfo.ReplaceFloatingBoard("5", 300);
    EXPECT_EQ(Choose(), "5") << "the evening begins at a special board";
    // Board 5 won't do for the way back, so its bet of 300 is looked up among the ordinary boards,
    // where 100 falls short and 500 reaches it.
    gameInfo.ReplaceSwitchLobbyType(LobbyBoardsType::SpecialBoards);
    EXPECT_EQ(Choose(), "2") << "and its player goes back to the others";

    PlayedOn("4", 450);
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    EXPECT_EQ(gameInfo.lobbyBoard().HighlightBoardId, "2") << "the last one is locked: one like it";
}

TEST_F(BoardFocusTests, TheLobbyFollowsTheCarouselToTheSpecialSide) {
    // Points count from 0, so 3 is the last of the ordinary boards 1 to 4, and 4 lies beyond.
    // Ending with 0 shows that the side switches back as well.
    const std::pair<int, LobbyBoardsType> sides[] = {
        {3, LobbyBoardsType::RegularBoards}, {4, LobbyBoardsType::SpecialBoards}, {0, LobbyBoardsType::RegularBoards}};
    for (const auto& [point, side] : sides) {
        gameInfo.ReplaceRecalculateLobbyType(point);
        Step();
        EXPECT_EQ(gameInfo.switchLobbyType().Type, side) << point;
    }
}

}  // namespace game
