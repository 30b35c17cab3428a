#pragma once

#include <cstdint>

#include "contexts/shared/BlackJackBet.h"
#include "contexts/shared/BlackJackConfig.h"

namespace game {

/// What may be bet with these coins. A bet that the player has raised stays while it is allowed.
BlackJackBetComponent CalculateBlackJackBet(const BlackJackConfigComponent& config, std::int64_t coins,
                                            std::int64_t currentBet);
/// Up or down by a step, as far as it is allowed.
BlackJackBetComponent Step(BlackJackBetComponent bet, int direction);

}  // namespace game
