#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Searches again when the match before has been left (RestartMatching): on the same board or on another.
class RestartMatchingFeature final : public ecs::Feature {
public:
    explicit RestartMatchingFeature(Contexts& contexts);
};

/// Shows the card of the chosen board when the board has been loaded.
class OnGameplayLoadResourcesFeature final : public ecs::Feature {
public:
    explicit OnGameplayLoadResourcesFeature(Contexts& contexts);
};

}  // namespace game
