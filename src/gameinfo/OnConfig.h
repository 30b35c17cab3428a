#pragma once

#include <functional>
#include <string>

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "ecs/Systems.h"

namespace game {

/// A rule for the configuration, and again for each later one that takes its place.
inline void OnConfig(ecs::Feature& feature, std::string name, Contexts& contexts,
                     std::function<void(const ConfigSignature& config)> handler) {
    feature.On(std::move(name), contexts.gameInfo(), {GameInfoMatcher::Config()},
               [handler = std::move(handler)](const GameInfoEntity& entity) {
                   if (const auto config = entity.config().Config) handler(*config);
               });
}

}  // namespace game
