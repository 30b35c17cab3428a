#include "app/Features.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"

namespace game {

/// Removes the notices of what is gone, see EntityExtentions, when everybody has had a frame to see them.
void CleanupFeature(ecs::Feature& cleanup, Contexts& contexts) {
    cleanup.Add<ecs::NextFrameCleanupSystem>(contexts.cleanup(), CleanupMatcher::CleanupMarker());
}

}  // namespace game
