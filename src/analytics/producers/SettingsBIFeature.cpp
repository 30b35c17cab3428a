#include "app/Features.h"

namespace game {

/// The settings.
void SettingsBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
