#pragma once

#include <functional>
#include <string>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"

namespace game {

/// A rule for when the game comes to a state, also if it was there already.
inline void OnGameState(ecs::Feature& feature, std::string name, Contexts& contexts, GameState state,
                        std::function<void()> handler) {
    feature.On(std::move(name), contexts.gameFlow(), {GameFlowMatcher::GameState()},
               [state, handler = std::move(handler)](const GameFlowEntity& now) {
                   if (now.gameState().State == state) handler();
               });
}

}  // namespace game
