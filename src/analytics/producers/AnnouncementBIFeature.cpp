#include "app/Features.h"

namespace game {

/// Announcements.
void AnnouncementBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
