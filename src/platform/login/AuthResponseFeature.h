#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Acts on the server's answer to a login.
class AuthResponseFeature : public ecs::Feature {
public:
    explicit AuthResponseFeature(Contexts& contexts);
};

}  // namespace game
