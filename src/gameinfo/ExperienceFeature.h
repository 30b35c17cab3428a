#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Knows what each action is worth, and tells when the player has reached a new level.
class ExperienceFeature : public ecs::Feature {
public:
    explicit ExperienceFeature(Contexts& contexts);
};

/// Asks what the player has gained when the server says so, and shows it in a bubble. Comes last in a match.
class XpProgressFeature : public ecs::Feature {
public:
    explicit XpProgressFeature(Contexts& contexts);
};

}  // namespace game
