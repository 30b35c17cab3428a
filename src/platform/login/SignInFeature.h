#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Whenever the game comes to sign in: decides with what, or leaves it to the player.
class SignInFeature : public ecs::Feature {
public:
    explicit SignInFeature(Contexts& contexts);
};

/// Which popup asks for consent.
void OpenConsentPopup(Contexts& contexts);

}  // namespace game
