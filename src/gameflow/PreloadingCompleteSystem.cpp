#include "gameflow/PreloadingCompleteSystem.h"

#include "contexts/Contexts.h"
#include "engine/rx/Observable.h"
#include "gameflow/GameStates.h"

namespace game {

PreloadingCompleteSystem::PreloadingCompleteSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::PreloaderLoading())}),
      _gameFlow(contexts.gameFlow()) {}

void PreloadingCompleteSystem::Execute(const Entities&) {
    if (_gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).count() > 0) return;
    _opening = engine::rx::Timer(1)([this](engine::Unit) {
        if (IsIn(_gameFlow, GameState::Preloader)) _gameFlow.ReplaceGameState(GameState::Lobby);
    });
}

}  // namespace game
