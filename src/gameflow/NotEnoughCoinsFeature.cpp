#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "popups/Bubbles.h"
#include "util/Numbers.h"

namespace game {

/// Answers everybody who found the player short of coins.
void NotEnoughCoinsFeature(ecs::Feature& coins, Contexts& contexts) {
    coins.On("NotEnoughCoinsSystem", contexts.gameFlow(), {GameFlowMatcher::NotEnoughCoins()},
             [&](GameFlowEntity& shortage) {
                 const std::int64_t needed = shortage.notEnoughCoins().CoinsRequired;
                 shortage.Destroy();
                 ShowInfoBubble(contexts.popup(),
                                "You need <sprite=0> <b>" + ToBalanceFormat(needed) + "</b> to play here");
             });
}

}  // namespace game
