/*
 * Empties the gameplay context on two occasions. If the opponent leaves outside a match, entities
 * are only marked ReadyToDestroy, except those protected during gameplay. If the game state
 * becomes anything but Gameplay, whatever is still alive is destroyed at once.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "gameflow/GameStates.h"
#include "match/MatchLevel.h"

namespace game {

/// Takes the match off the table when the game leaves it, or when the opponent does.
void GameplayCleanupFeature(ecs::Feature& cleanup, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    cleanup.On("SafeCleanupOnOpponentLeftSystem", gameplay, {GameplayMatcher::OpponentLeft()}, [&] {
        if (!HasOpponentLeftOutsideMatch(gameplay)) return;
        for (GameplayEntity& entity : gameplay.entities())
            if (!entity.isNotDestroyableDuringGameplay()) entity.isReadyToDestroy(true);
    });
    cleanup.On("CleanupGameplaySystem", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        if (IsIn(contexts.gameFlow(), GameState::Gameplay)) return;
        // The protection during gameplay doesn't count here, because the game has already left
        // that state.
        for (GameplayEntity& entity : gameplay.entities())
            if (entity.isAlive()) entity.Destroy();
    });
}

}  // namespace game
