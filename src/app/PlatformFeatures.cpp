/*
 * Removes from a feature tree the systems marked for the other platform; a dynamic_cast finds the
 * marker at run time.
 */
#include "app/PlatformFeatures.h"

#include "ecs/Systems.h"

namespace game {

template <class TMarker>
static bool IsMarked(const ecs::System& system) {
    return dynamic_cast<const TMarker*>(&system) != nullptr;
}

void DisableNotSupportedByPlatformSystems(ecs::Feature& systems, bool isMobilePlatform) {
    systems.RemoveSystems(isMobilePlatform ? IsMarked<IWebGlFeature> : IsMarked<IMobileFeature>);
}

}  // namespace game
