#include "app/CleanupFeature.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"

namespace game {
namespace {

class CleanupTheCleanupEntitiesSystem final : public ecs::NextFrameCleanupSystem {
public:
    explicit CleanupTheCleanupEntitiesSystem(Contexts& contexts)
        : NextFrameCleanupSystem(contexts.cleanup(), CleanupMatcher::CleanupMarker()) {}
};

}  // namespace

CleanupFeature::CleanupFeature(Contexts& contexts) { Add<CleanupTheCleanupEntitiesSystem>(contexts); }

}  // namespace game
