/*
 * Compares what is left with the balance before the loss, by a share that shrinks as that balance
 * grows.
 */
#include "economy/store/HeavyLoss.h"

namespace game {

bool IsHeavyLoss(std::int64_t lost, std::int64_t left) {
    struct DropPotentialRule {
        std::int64_t LowestBalance;
        int Percent;
    };
    static constexpr DropPotentialRule Rules[] = {{0, 75}, {1001, 50}, {10'001, 25}, {100'001, 10}, {500'001, 6}};
    const std::int64_t before = left + lost;
    int percent = 100;
    // The bounds ascend, so the last match wins: 2000 before gives 50, heavy with 1000 or less
    // left.
    for (const DropPotentialRule& rule : Rules)
        if (before >= rule.LowestBalance) percent = rule.Percent;
    return before > 0 && left * 100 <= before * percent;
}

}  // namespace game
