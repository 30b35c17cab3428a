#include "app/Features.h"
#include "contexts/Contexts.h"
#include "gameflow/ExtraModules.h"

namespace game {

/// The Lucky Heist: safes to crack, and what lies in them.
void LuckyHeistFeature(ecs::Feature& heist, Contexts& contexts) {
    OnModuleRefresh(heist, "HeistDataPreparationSystem", contexts.gameFlow(), ExtraModule::LuckyHeist,
                    [&] { EndModuleRefresh(contexts, ExtraModule::LuckyHeist, true); });
}

}  // namespace game
