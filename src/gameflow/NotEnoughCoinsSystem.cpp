/*
 * Answers a shortage of coins with a bubble that names the amount needed, then destroys the
 * shortages.
 */
#include "gameflow/NotEnoughCoinsSystem.h"

#include "contexts/Contexts.h"
#include "popups/Bubbles.h"
#include "util/Numbers.h"

namespace game {

NotEnoughCoinsSystem::NotEnoughCoinsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::NotEnoughCoins()}), _contexts(contexts) {}

void NotEnoughCoinsSystem::Execute(const Entities& shortages) {
    // When several arrive together, only the first is shown, though all are destroyed below.
    const std::int64_t needed = shortages[0].notEnoughCoins().CoinsRequired;
    ShowInfoBubble(_contexts.popup(), "You need <sprite=0> <b>" + ToBalanceFormat(needed) + "</b> to play here");
    for (GameFlowEntity& shortage : shortages) shortage.Destroy();
}

}  // namespace game
