#pragma once

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"

namespace game {

/// A rule for when one of the small games should know its stakes: in the lobby, and again whenever the chest turns to a
/// game, since an answer may have been lost.
inline void OnConfigNeeded(ecs::Feature& feature, std::string name, Contexts& contexts, std::function<void()> ask) {
    feature.On(std::move(name), contexts.gameFlow(), {GameFlowMatcher::GameState(), GameFlowMatcher::SwitchMiniGame()},
               [&contexts, ask = std::move(ask)] {
                   if (IsIn(contexts.gameFlow(), GameState::Lobby)) ask();
               });
}

}  // namespace game
