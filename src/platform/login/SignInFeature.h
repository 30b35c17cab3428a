#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Whenever the game comes to sign in: decides with what, or leaves it to the player.
class SignInFeature : public ecs::Feature {
public:
    explicit SignInFeature(Contexts& contexts);
};

/// The player has made a choice, and waits for what comes of it.
bool IsLoginUnderWay(Contexts& contexts);
/// The one that the server wants to ask with.
void OpenConsentPopup(Contexts& contexts);

}  // namespace game
