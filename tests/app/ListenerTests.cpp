/*
 * Tests that a listener system passes a changed component to the listeners registered at the time
 * it runs, not at the time of the change. Listeners and game state live in separate contexts, and
 * the system's callback joins them by handing the source's component to the listener.
 */
#include <gtest/gtest.h>

#include "app/AbstractListenerSystem.h"
#include "contexts/GameFlow.h"
#include "ui/IAbstractListener.h"

namespace game {

class GameStateListener final : public IAbstractListener<GameStateComponent> {
public:
    void Updated(const GameStateComponent& component) override { heard.push_back(component.State); }

    std::vector<GameState> heard;
};

TEST(AbstractListenerSystemTest, TellsEveryListenerThatIsThereWhenItRuns) {
    GameFlowContext gameFlow;
    EventHandlersContext eventHandlers;
    AbstractListenerSystem<GameFlowEntity> system(
        gameFlow, GameFlowMatcher::GameState(), eventHandlers, EventHandlersMatcher::GameStateListeners(),
        [](EventHandlersEntity& listener, GameFlowEntity& source) {
            listener.gameStateListeners().Listener->Updated(source.gameState());
        });
    GameStateListener early, late;
    eventHandlers.CreateEntity().AddGameStateListeners(&early);

    gameFlow.ReplaceGameState(GameState::Lobby);
    // This one registers after the change to Lobby but before the run, and still hears Lobby. Its
    // entity is destroyed before the second run, so Gameplay reaches only the early listener.
    EventHandlersEntity& registration = eventHandlers.CreateEntity();
    registration.AddGameStateListeners(&late);
    static_cast<ecs::ExecutePhase&>(system).Execute();
    registration.Destroy();
    gameFlow.ReplaceGameState(GameState::Gameplay);
    static_cast<ecs::ExecutePhase&>(system).Execute();

    EXPECT_EQ(early.heard, (std::vector{GameState::Lobby, GameState::Gameplay}));
    EXPECT_EQ(late.heard, std::vector{GameState::Lobby});
}

}  // namespace game
