#pragma once

#include "backend/records/HolPlayResponse.h"
#include "server/Chance.h"

namespace game::practice {

struct HolRound {
    HolPlayResponse played;
    /// What comes back, the bet included.
    std::int64_t paid;
};

/// The player bets on a lower or a higher roll than the rival's sum.
HolRound PlayHighOrLow(Chance& chance, std::int64_t bet, int rival, bool isLow);

}  // namespace game::practice
