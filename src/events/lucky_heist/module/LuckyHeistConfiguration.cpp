/*
 * Checks a heist that the server has sent and answers questions about it. Validate must find no
 * fault before a LuckyHeistConfiguration is built, as the constructor and the lookups dereference
 * and index without checks of their own. The level's card list drives the rest: cards with a
 * position are opened, the first without one is next, and when none is left the level is finished.
 */
#include "events/lucky_heist/module/LuckyHeistConfiguration.h"

#include <algorithm>
#include <array>

#include "util/Format.h"
#include "util/Numbers.h"

namespace game::luckyheist {

static bool IsPositioned(const LuckyHeistCardState& card) { return card.Position.has_value(); }

/// Of kinds that are there equally often it is the one that comes first.
static LuckyHeistCardState MostFrequent(const std::vector<LuckyHeistCardState>& cards) {
    return *std::ranges::max_element(cards, {}, [&](const LuckyHeistCardState& card) {
        return std::ranges::count(cards, card.Card, &LuckyHeistCardState::Card);
    });
}

static const char* FindFault(const LuckyHeistConfigurationResponse& configuration) {
    if (!configuration.LevelConfiguration) return "LuckyHeist Id: '{0}' - Level configuration cannot be null.";
    const LuckyHeistLevelConfigurationResponse& level = *configuration.LevelConfiguration;
    if (configuration.TotalLevelsAmount < level.Level)
        return "LuckyHeist Id: '{0}' - The saved level exceeds the level count.";

    const std::vector<LuckyHeistCardState>& cards = level.CurrentLevelMapCards;
    if (cards.size() > 7)
        return "LuckyHeist Id: '{0}' - Cards array cannot exceed the count of 7 (7 cards assure a win).";
    for (const LuckyHeistCardState& card : cards) {
        if (const int kind = static_cast<int>(card.Card); kind < 0 || kind >= RewardsAmount)
            return "LuckyHeist Id: '{0}' - A card is of a kind that has no reward.";
        if (card.Position.value_or(0) < 0 || card.Position.value_or(0) >= SafesAmount)
            return "LuckyHeist Id: {0} - A cards position can only be between 0 and 12.";
    }
    // An empty list stops here too, as all_of is true for it. MostFrequent and cards.back() below
    // need at least one card.
    if (std::ranges::all_of(cards, IsPositioned))
        return "LuckyHeist Id: '{0}' - All cards have position (which means they are opened). This is not possible";
    // Unopened cards are skipped, since they share the same missing position and would count as
    // duplicates.
    for (const LuckyHeistCardState& card : cards)
        if (card.Position && std::ranges::count(cards, card.Position, &LuckyHeistCardState::Position) > 1)
            return "LuckyHeist Id: '{0}' - Level has opened safes pointing to the same index.";

    const LuckyHeistCardType winning = MostFrequent(cards).Card;
    if (std::ranges::count(cards, winning, &LuckyHeistCardState::Card) != CardsToWin)
        return "LuckyHeist Id: '{0}' - The array does not have a winning card with exactly 3 values";
    if (level.State == LuckyHeistState::Locked && std::ranges::any_of(cards, IsPositioned))
        return "LuckyHeist Id: '{0}' - Response points to main screen but level cards array contains cards with index "
               "position.";
    if (cards.back().Card != winning) return "LuckyHeist Id: '{0}' - The winning card is not the last card.";
    // NextReward takes the first card without a position, and MinigameScreen::Show looks only at
    // the front card to tell whether safes have to be reopened. Both rely on this order.
    if (!std::ranges::is_partitioned(cards, IsPositioned))
        return "LuckyHeist Id: '{0}' - Cannot have cards with no position before cards with saved positions.";
    return "";
}

std::string Validate(const LuckyHeistConfigurationResponse& configuration) {
    return Format(FindFault(configuration), configuration.ID);
}

LuckyHeistConfiguration::LuckyHeistConfiguration(const LuckyHeistConfigurationResponse& response)
    : LuckyHeistConfigurationResponse(response), End(UtcNow() + TimeSpan::FromSeconds(response.Duration)) {
    // Copying the base only shares the level with the response. With a copy of its own, a card
    // changed through NextReward leaves the response as it was.
    LevelConfiguration = std::make_shared<LuckyHeistLevelConfigurationResponse>(*response.LevelConfiguration);
}

// Points into the level's own list: a position written there makes the following card the next
// one.
LuckyHeistCardState* LuckyHeistConfiguration::NextReward() const {
    std::vector<LuckyHeistCardState>& cards = LevelConfiguration->CurrentLevelMapCards;
    const auto next = std::ranges::find_if_not(cards, IsPositioned);
    return next == cards.end() ? nullptr : &*next;
}

bool LuckyHeistConfiguration::FinishedAllLevels() const {
    return !NextReward() && LevelConfiguration->Level == TotalLevelsAmount;
}

// Level counts from 1. Level 2 of 5 gives 1 while a card is unopened and 2 % 5 = 2 afterwards; a
// finished level 5 gives 0.
int LuckyHeistConfiguration::CurrentLevelIndex() const {
    return NextReward() ? LevelConfiguration->Level - 1 : LevelConfiguration->Level % TotalLevelsAmount;
}

std::int64_t LuckyHeistConfiguration::RewardAmount(LuckyHeistCardType kind) const {
    return std::array{LevelConfiguration->SmallPrizeAmount, LevelConfiguration->LargePrizeAmount,
                      LevelConfiguration->HugePrizeAmount}[static_cast<int>(kind)];
}

std::string FormatNumberHeist(std::int64_t amount) {
    std::int64_t unit = 1'000'000;
    if (amount < unit) return ToBalanceFormat(amount);
    const char* suffix = "MBT";
    // T is the last suffix, so 5,000 trillion stays at 5,000 T.
    for (; amount / unit >= 1000 && suffix[1]; ++suffix) unit *= 1000;
    // Whole-number division does the cutting before the double is made: 1,999,999 / 10,000 is 199,
    // which becomes 1.99.
    return Format("{0:#,0.##} {1}", static_cast<double>(amount / (unit / 100)) / 100, *suffix);
}

}  // namespace game::luckyheist
