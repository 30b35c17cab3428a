#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "economy/store/CoinStoreClickSource.h"
#include "economy/store/OpenCoinsStore.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/EconomyPopup.h"

namespace game {

/// A store that couldn't open would hold up everything behind it.
static FeaturedStepStart ShowStore(Contexts& contexts) {
    const bool isOffered = contexts.gameInfo().isDropPotential() && contexts.gameResources().isStoreIsReadyToShow() &&
                           !contexts.gameFlow().hasStartLevel();
    contexts.gameInfo().isDropPotential(false);
    if (!isOffered) return FeaturedStepStart::NothingToShow;
    OpenCoinsStore(contexts, CoinStoreClickSource::DROP_POTENTIAL);
    return FeaturedStepStart::Shown;
}

/// After a match that has cost much of the balance.
static const FeaturedStep dropPotential({.Alias = FeaturedQueueStepAlias::StoreDropPotential,
                                         .Show = ShowStore,
                                         .EndsWhenAskedToClose = {EconomyPopup::Store}});

}  // namespace game
