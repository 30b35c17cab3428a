/*
 * Works out from the purse and the configuration what a spin may cost and lets the player move
 * within these bounds. FitBets stores the bet with its limits and its step, then the lines; the
 * other functions read both and do nothing until they exist. Whatever changes a value asks the
 * matching Can function first, so a call at the wrong time has no effect. Free spins keep the bet
 * and the lines at which they were won.
 */
#include "minigames/slots/Bets.h"

#include <algorithm>
#include <cmath>

#include "contexts/Slots.h"
#include "minigames/slots/Spins.h"

namespace game {

/// Small amounts are rounded up, others down.
static std::int64_t Share(float part, std::int64_t coins) {
    const float share = part * static_cast<float>(coins);
    // 8.2 becomes 9 and 10.7 becomes 10, so even a tiny positive share gives at least one coin.
    return static_cast<std::int64_t>(share < 10 ? std::ceil(share) : std::floor(share));
}

static BetsCalculatedComponent CalculateBets(SlotsContext& slots) {
    const BetsConfigComponent& config = slots.betsConfig();
    // The percentages apply to the part of the purse that falls to one of all nine lines: of 9000
    // coins that is 1000, and a step of .25 makes 250.
    const std::int64_t coins = slots.playerBalance().Coins, perLine = coins / LinesInMachine;
    std::int64_t lowest = Share(config.MinBetPercent, perLine), usual = Share(config.DefaultBetPercent, perLine);
    const std::int64_t highest = std::min(Share(config.MaxBetPercent, perLine), coins);
    // With shares of 3 and 8 and an absolute minimum of 10, both the lowest and the usual bet
    // become 10.
    if (lowest < config.MinBetAbsolute && config.MinBetAbsolute != usual) {
        lowest = config.MinBetAbsolute;
        usual = std::max(usual, lowest);
    }
    std::int64_t bet = slots.hasBetsCalculated() ? slots.betsCalculated().Bet : usual;
    // A small purse can put the highest bet below the lowest, which std::clamp doesn't allow. Here
    // the highest wins: with bounds of 10 and 4 the bet is 4, before the next line applies the
    // absolute minimum.
    bet = HasAnyFreeSpins(slots) ? slots.freeSpins().Bet : std::min(std::max(bet, lowest), highest);
    // LinesWithin divides by the bet, so it may not be 0.
    bet = std::max<std::int64_t>({bet, config.MinBetAbsolute, 1});
    return {.Bet = bet, .BetMin = lowest, .BetMax = highest, .Step = Share(config.StepPercent, perLine)};
}

/// At least one, whatever it costs.
static int LinesWithin(SlotsContext& slots, int most) {
    const std::int64_t lines = slots.playerBalance().Coins / slots.betsCalculated().Bet;
    // 100 coins at a bet of 30 reach for 3 lines. The inner maximum keeps the upper bound from
    // falling below the lower.
    return static_cast<int>(std::clamp<std::int64_t>(lines, 1, std::max(most, 1)));
}

static int CalculateLines(SlotsContext& slots) {
    if (HasAnyFreeSpins(slots)) return slots.freeSpins().LinesAmount;
    return LinesWithin(slots, slots.hasLinesAmount() ? slots.linesAmount().Amount : slots.linesAmountConfig().Value);
}

void FitBets(SlotsContext& slots) {
    if (!slots.hasBetsConfig() || !slots.hasPlayerBalance()) return;
    // The bet has to be stored first, as CalculateLines divides the purse by it.
    slots.Put(CalculateBets(slots));
    slots.ReplaceLinesAmount(CalculateLines(slots));
}

static bool IsReady(SlotsContext& slots) { return slots.hasBetsCalculated() && slots.hasLinesAmount(); }

std::int64_t TotalBet(SlotsContext& slots) {
    return IsReady(slots) ? slots.betsCalculated().Bet * slots.linesAmount().Amount : 0;
}

static bool CanChange(SlotsContext& slots) {
    return IsReady(slots) && !IsSpinInProgress(slots) && !HasAnyFreeSpins(slots) && !IsAutoSpins(slots);
}

bool CanStepBet(SlotsContext& slots, int direction) {
    if (!CanChange(slots)) return false;
    const BetsCalculatedComponent& bets = slots.betsCalculated();
    const std::int64_t bet = bets.Bet + direction * bets.Step;
    // Only a step up has to be affordable: from 20 to 25 on 9 lines takes 225 coins. A step down
    // is open even to a purse that no longer covers the stake.
    return bets.Step > 0 && bet >= bets.BetMin && bet <= bets.BetMax &&
           (direction < 0 || bet * slots.linesAmount().Amount <= slots.playerBalance().Coins);
}

void StepBet(SlotsContext& slots, int direction) {
    if (!CanStepBet(slots, direction)) return;
    BetsCalculatedComponent bets = slots.betsCalculated();
    bets.Bet += direction * bets.Step;
    slots.Put(bets);
}

bool CanStepLines(SlotsContext& slots, int direction) {
    if (!CanChange(slots)) return false;
    const int lines = slots.linesAmount().Amount + direction;
    return lines >= 1 && (direction < 0 || lines <= LinesWithin(slots, LinesInMachine));
}

void StepLines(SlotsContext& slots, int direction) {
    if (CanStepLines(slots, direction)) slots.ReplaceLinesAmount(slots.linesAmount().Amount + direction);
}

/// In steps from the lowest.
static std::int64_t MaxBet(SlotsContext& slots) {
    const BetsCalculatedComponent& bets = slots.betsCalculated();
    // The lines are counted at the present bet. With 1000 coins, a bet of 50 and a BetMax of 200
    // there are 9 lines and at most 111 for each; from a BetMin of 10, four steps of 25 lead to
    // 110.
    const std::int64_t most = std::min(bets.BetMax, slots.playerBalance().Coins / LinesWithin(slots, LinesInMachine));
    const std::int64_t steps = bets.Step > 0 ? std::max<std::int64_t>(most - bets.BetMin, 0) / bets.Step : 0;
    return bets.BetMin + steps * bets.Step;
}

bool CanSetMaxBet(SlotsContext& slots) {
    return CanChange(slots) && TotalBet(slots) < MaxBet(slots) * LinesWithin(slots, LinesInMachine);
}

void SetMaxBet(SlotsContext& slots) {
    if (!CanSetMaxBet(slots)) return;
    BetsCalculatedComponent bets = slots.betsCalculated();
    bets.Bet = MaxBet(slots);
    slots.Put(bets);
    // Counted again at the new bet, which is stored by now: 1000 / 110 still gives 9 lines.
    slots.ReplaceLinesAmount(LinesWithin(slots, LinesInMachine));
}

}  // namespace game
