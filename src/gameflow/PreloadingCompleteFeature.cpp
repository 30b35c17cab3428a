/*
 * Moves the game from the preloader to the lobby, a second after the last loading entity has gone.
 */
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"

namespace game {

/// Opens the lobby one second after the last thing has been loaded.
void PreloadingCompleteFeature(ecs::Feature& preloading, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    auto& opening = preloading.Keep<engine::Subscription>();

    preloading.On("PreloadingCompleteSystem", gameFlow, {Removed(GameFlowMatcher::PreloaderLoading())}, [&] {
        // Each removal runs this, but only the one that leaves none behind goes on.
        if (gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).count() > 0) return;
        opening = engine::Stage::current().After(1, [&] {
            // Checked after the delay, since the game may have left the preloader meanwhile.
            if (IsIn(gameFlow, GameState::Preloader)) gameFlow.ReplaceGameState(GameState::Lobby);
        });
    });
}

}  // namespace game
