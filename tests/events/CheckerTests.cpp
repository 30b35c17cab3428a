/*
 * Checks that the news of a new checker is held back during gameplay and behind another popup, and
 * is told once the lobby has nothing open; a single test steps the feature's systems and reads the
 * info-message popups.
 */
#include "backend/records/Checker.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/PlayerInfos.h"
#include "match/GameplayPlayerType.h"
#include "popups/EconomyPopup.h"

namespace game {

FeatureRules CheckerFeature;

using CheckerTests = GameFlowTests;

TEST_F(CheckerTests, ANewCheckerIsToldOnceTheLobbyIsQuiet) {
    systems.Add(CheckerFeature, contexts);
    systems.Initialize();
    ConfigSignature config{.Ftrs = std::make_shared<Ftrs>()};
    config.Ftrs->Checkers.E = true;
    config.Checkers = {{1, "Inn", 1, {}},
                       {2, "Orchard", 1, {{"2", 500, "on reaching it", CheckerBenefitType::OneTimeReward}}}};
    Configure(config);
    GameInfoEntity& player = contexts.gameInfo().CreateEntity();
    player.Put(PlayerInfoComponent{.Id = 7, .Type = GameplayPlayerType::Player});
    const auto told = [&] {
        std::string text;
        // Joins the text of all open bubbles, so the comparisons below also fail when a message
        // comes twice or an extra one appears.
        for (const PopupEntity& bubble : contexts.popup().GetGroup(PopupMatcher::InfoMessage()).entities())
            text += bubble.infoMessage().Message;
        return text;
    };

    Enter(GameState::Gameplay);
    for (const int level : {1, 2}) {
        player.ReplaceCheckersProgress(3, 0, level);
        Step(3);
        EXPECT_EQ(told(), "");
    }
    // This popup has nothing to do with checkers; it keeps the lobby busy until KillAllPopups.
    OpenPopup(contexts.popup(), EconomyPopup::VaultProgress);
    Enter(GameState::Lobby);
    gameFlow.isAppLaunchInProgress(false);
    gameFlow.isBackToLobbyInProgress(false);
    Step(3);
    EXPECT_EQ(told(), "") << "something else is told";
    KillAllPopups(contexts.popup());
    Step(3);
    EXPECT_EQ(told(), "Orchard checkers\n<sprite=0> <b>+500</b>");
}

}  // namespace game
