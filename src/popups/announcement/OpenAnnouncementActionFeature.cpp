#include "app/Features.h"

namespace game {

/// Shows an announcement of the server when somebody wants it.
void OpenAnnouncementActionFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
