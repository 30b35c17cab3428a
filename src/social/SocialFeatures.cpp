#include "app/Features.h"

namespace game {

/// Invitations and results that the player shares with friends, and prices in the money of their country.
void SocialFeatures(ecs::Feature&, Contexts&) {}

}  // namespace game
