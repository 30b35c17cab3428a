#include "app/Features.h"

namespace game {

/// News that the server shows in a popup with a picture.
void AnnouncementsFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
