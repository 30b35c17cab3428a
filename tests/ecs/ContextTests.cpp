/*
 * Checks how a context keeps components and flags that may exist once in it: setting, replacing,
 * removing and resetting them. Such a component sits on an entity that is created and destroyed
 * along with it, so the tests read the effect from entity counts, entity addresses and error
 * texts.
 */
#include <gtest/gtest.h>

#include "contexts/Achievements.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Social.h"
#include "ecs/Error.h"

namespace game {

TEST(ContextTest, ReplacesAUniqueComponentOrCreatesItsEntity) {
    GameFlowContext gameFlow;
    EXPECT_FALSE(gameFlow.hasGameState());
    EXPECT_THROW(gameFlow.gameState(), ecs::Error);

    // With no entity there yet, Replace creates one; the second call below changes that same
    // entity.
    gameFlow.ReplaceGameState(GameState::Lobby);
    GameFlowEntity* entity = gameFlow.gameStateEntity();
    gameFlow.ReplaceGameState(GameState::Gameplay);

    EXPECT_EQ(gameFlow.gameStateEntity(), entity);
    EXPECT_EQ(gameFlow.gameState().State, GameState::Gameplay);
}

// Gives "no error" when nothing is thrown, so a missing refusal shows up as a failed comparison.
// Exceptions of other types pass through.
static std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const ecs::Error& error) {
        return error.what();
    }
    return "no error";
}

TEST(ContextTest, RefusesASecondUniqueEntityAndChangesNothing) {
    GameFlowContext gameFlow;
    gameFlow.SetGameState(GameState::Lobby);
    SocialContext social;
    social.SetAccessToken("first");
    AchievementsContext achievements;
    achievements.SetCurrentScore(1);

    EXPECT_EQ(ErrorOf([&] { gameFlow.SetGameState(GameState::Gameplay); }),
              "Could not set GameState!\n"
              "GameFlow already has an entity with GameStateComponent!\n"
              "You should check if the context already has a gameStateEntity before setting it "
              "or use context.ReplaceGameState().");
    EXPECT_EQ(ErrorOf([&] { social.SetAccessToken("second"); }),
              "Could not set AccessToken!\n"
              "Social already has an entity with AccessToken!\n"
              "You should check if the context already has a accessTokenEntity before setting it "
              "or use context.ReplaceAccessToken().");
    EXPECT_NE(ErrorOf([&] { achievements.SetCurrentScore(2); }).find("with Achievements.CurrentScoreComponent!"),
              std::string::npos);
    // A refused call must not leave a second entity behind.
    EXPECT_EQ(gameFlow.count(), 1u);
    EXPECT_EQ(gameFlow.gameState().State, GameState::Lobby);
}

TEST(ContextTest, RemovingAUniqueComponentDestroysItsWholeEntity) {
    GameFlowContext gameFlow;
    GameFlowEntity& entity = gameFlow.SetGameState(GameState::Lobby);
    // A second component shows that the entity goes as a whole and leaves the groups of its other
    // components too.
    entity.AddShowLevelUp(7, 500);

    gameFlow.RemoveGameState();

    EXPECT_FALSE(entity.isAlive());
    EXPECT_EQ(gameFlow.GetGroup(GameFlowMatcher::ShowLevelUp()).count(), 0u);
}

TEST(ContextTest, SwitchesAUniqueFlag) {
    GameFlowContext gameFlow;
    gameFlow.isForceUpdate(true);
    // Raising the flag twice still makes one entity; lowering it destroys that entity.
    gameFlow.isForceUpdate(true);
    EXPECT_EQ(gameFlow.count(), 1u);
    gameFlow.isForceUpdate(false);
    EXPECT_EQ(gameFlow.count(), 0u);
}

TEST(ContextTest, RegistryKeepsTheContextsInOrderAndResetsThem) {
    Contexts contexts;
    const std::vector<ecs::Context*> all = contexts.allContexts();
    // Count and positions are fixed, so a context added or moved has to be matched here.
    ASSERT_EQ(all.size(), 49u);
    EXPECT_STREQ(all[4]->name(), "BI");
    EXPECT_STREQ(all[34]->name(), "PlayWithFriends");
    // One plain entity and one unique one: Reset has to clear both and start the creation numbers
    // at 0 again.
    contexts.gameFlow().CreateEntity();
    contexts.gameFlow().SetGameState(GameState::Lobby);

    contexts.Reset();

    EXPECT_EQ(contexts.gameFlow().count(), 0u);
    EXPECT_EQ(contexts.gameFlow().CreateEntity().creationIndex(), 0);
}

}  // namespace game
