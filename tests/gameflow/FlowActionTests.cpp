/*
 * Checks that one-off actions placed in the game flow context are carried out and removed. A test
 * sets an action, runs a frame and looks at the result: a level to start, an open popup, a new
 * state or a request left for another part of the game. The removal matters as much as the result,
 * since an action left behind could be carried out again.
 */
#include "gameflow/GameFlow.h"
#include "popups/EconomyPopup.h"
#include "popups/ProgressionPopup.h"

namespace game {

class FlowActionTests : public GameFlowTests {
protected:
    FlowActionTests() { systems.Initialize(); }

    GameInfoContext& gameInfo = contexts.gameInfo();
};

TEST_F(FlowActionTests, ABoardIsStartedWithWhatTheActionAndTheBoardSay) {
    gameInfo.CreateEntity().Put(LevelInfoComponent{.Index = "12", .IsAchievements = true});
    // No level info has the index 13, so the action is used up without starting anything.
    gameFlow.ReplacePlayBoardAction(13, true, "");
    Step();
    EXPECT_FALSE(gameFlow.hasPlayBoardAction());
    EXPECT_FALSE(gameFlow.hasStartLevel());

    // The key, coupon and description flag come from the action; IsAchievements comes from the
    // level info with index "12".
    gameFlow.ReplacePlayBoardAction(12, true, "7");
    Step();
    const StartLevelComponent& start = gameFlow.startLevel();
    EXPECT_EQ(start.LevelKey, "12");
    EXPECT_EQ(start.CouponId, "7");
    EXPECT_TRUE(start.NeedBoardDescriptionPopup);
    EXPECT_TRUE(start.IsAchievements);
}

TEST_F(FlowActionTests, QuestsOpenOnTheirListOrTheirScreen) {
    gameFlow.isQuestInfoIsShown(true);
    gameFlow.isGoToQuestsAction(true);
    Step();
    EXPECT_TRUE(IsOpen(ProgressionPopup::QuestsPopup));
    EXPECT_FALSE(gameFlow.isQuestInfoIsShown());

    ConfigSignature config;
    config.Ftrs = std::make_shared<Ftrs>();
    // With daily quests switched on in the config, the same action leads to a screen instead of
    // the popup.
    config.Ftrs->QuestsDaily.E = true;
    Configure(config);
    // The second round starts when the player is already on that screen; the action must be
    // removed all the same.
    for (int i = 0; i < 2; ++i) {
        gameFlow.isGoToQuestsAction(true);
        Step();
        EXPECT_TRUE(IsIn(gameFlow, GameState::TimedQuests));
        EXPECT_FALSE(gameFlow.isGoToQuestsAction());
    }
}

TEST_F(FlowActionTests, OthersAskWhoeverShowsTheirTarget) {
    // Switching to the special boards has to keep "3" as the highlighted board.
    gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, "3", false);
    gameFlow.isGoToSpecialBoardsAction(true);
    gameFlow.ReplacePlayMiniGameAction(MiniGamesEnum::Slots);
    gameFlow.isOpenBuyPanelAction(true);
    gameFlow.isOpenVaultAction(true);
    // Four different actions are handled in the same frame without getting in each other's way.
    Step();
    EXPECT_EQ(gameInfo.lobbyBoard().Type, LobbyBoardsType::SpecialBoards);
    EXPECT_EQ(gameInfo.lobbyBoard().HighlightBoardId, "3");
    EXPECT_TRUE(gameFlow.isOpenMiniGamesPopup());
    EXPECT_EQ(gameFlow.switchMiniGame().MiniGame, MiniGamesEnum::Slots);
    EXPECT_EQ(gameInfo.GetGroup(GameInfoMatcher::OpenCoinsStore()).count(), 1);
    EXPECT_TRUE(IsOpen(EconomyPopup::VaultPopup));
    EXPECT_FALSE(gameFlow.isOpenVaultAction() || gameFlow.isOpenBuyPanelAction() ||
                 gameFlow.isGoToSpecialBoardsAction() || gameFlow.hasPlayMiniGameAction());
}

}  // namespace game
