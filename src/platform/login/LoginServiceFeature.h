#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// From the login requests of the LoginService to a session at the server. The order of its members decides what is
/// settled within one frame.
class LoginServiceFeature : public ecs::Feature {
public:
    explicit LoginServiceFeature(Contexts& contexts);
};

}  // namespace game
