#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Where a login leads: to the preloader, back to the choice, or, from the lobby, to a new start.
class LoginResultFeature : public ecs::Feature {
public:
    explicit LoginResultFeature(Contexts& contexts);
};

}  // namespace game
