/*
 * Waits until no loading entity is left, then opens the lobby after a second's delay.
 */
#include "gameflow/PreloadingCompleteSystem.h"

#include "contexts/Contexts.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"

namespace game {

PreloadingCompleteSystem::PreloadingCompleteSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::PreloaderLoading())}),
      _gameFlow(contexts.gameFlow()) {}

void PreloadingCompleteSystem::Execute(const Entities&) {
    if (_gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).count() > 0) return;
    _opening = engine::Stage::current().After(1, [this] {
        // The state is looked at when the delay ends, so a game that has moved on isn't pulled
        // back to the lobby.
        if (IsIn(_gameFlow, GameState::Preloader)) _gameFlow.ReplaceGameState(GameState::Lobby);
    });
}

}  // namespace game
