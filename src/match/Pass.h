#pragma once

#include <vector>

namespace game {

/// One legal move of one checker.
struct Pass {
    int From = 0, To = 0;
    /// The dice it takes, in the order in which they are walked.
    std::vector<int> UsedValues{};
    /// Points on the way where a single checker of the other side is hit.
    std::vector<int> BlotIndexes{};
    bool Blot = false;

    friend bool operator==(const Pass&, const Pass&) = default;
};

}  // namespace game
