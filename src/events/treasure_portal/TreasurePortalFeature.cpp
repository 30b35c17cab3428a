#include "app/Features.h"
#include "contexts/Contexts.h"
#include "gameflow/ExtraModules.h"

namespace game {

/// The Treasure Portal: digging for treasures, door after door.
void TreasurePortalFeature(ecs::Feature& portal, Contexts& contexts) {
    OnModuleRefresh(portal, "TreasurePortalDataPreparationSystem", contexts.gameFlow(), ExtraModule::TreasurePortal,
                    [&] { EndModuleRefresh(contexts, ExtraModule::TreasurePortal, true); });
}

}  // namespace game
