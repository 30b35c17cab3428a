#pragma once

#include <cstdint>

/// What the inn gives away and puts aside for its guests, all in one place. The bets stand with the boards. To see what
/// comes of a change, let a thousand guests spend a month here: EconomyTests.
namespace game::practice::economy {

/// Whoever has less can't pay the smallest bet.
constexpr std::int64_t emptyPurse = 100;
/// Fills it again as long as there is no store.
constexpr std::int64_t loan = 1'000;

/// For a new level, times its number.
constexpr std::int64_t coinsOfLevel = 100;

struct FreeCoins {
    std::int64_t coins;
    /// Until the next ones.
    std::int64_t seconds;
};
/// The last are followed by the first.
constexpr FreeCoins freeCoins[] = {{200, 5 * 60}, {300, 30 * 60}, {500, 2 * 3600}, {1'000, 4 * 3600}};

struct Slice {
    int amount;
    /// Of these it gives so many uses; 0: coins.
    int item = 0;
};
/// All slices are alike to the pointer. The usual wheel has the first half of them.
constexpr Slice wheel[] = {{250}, {400}, {150}, {600}, {300}, {1'000}, {200}, {3, 31},
                           {350}, {500}, {100}, {800}, {450}, {1'500}, {250}, {5, 1}};
/// A spin that is paid for gives so many times as much.
constexpr int extraFactor = 5;
constexpr float extraDollars = 1.99f;
/// On top of the day's spin, for the first day in a row, the second and so on.
constexpr std::int64_t bonusOfDays[] = {50, 100, 150, 200, 300, 400, 600};
/// With the day's spin, for each friend that the player has brought.
constexpr int bonusOfFriend = 25;

struct Vault {
    std::int64_t capacity;
    float dollars;
    /// Then it is closed for good; 0: never.
    int days;
};
/// Each is larger than the one before, and the last size stays.
constexpr Vault vaults[] = {{2'000, .29f, 7}, {6'000, .79f, 7}, {30'000, 2.99f, 14}, {150'000, 9.99f, 0}};
/// That each match puts aside.
constexpr float percentOfBet = 20;
/// Of its capacity lies in a new one.
constexpr int percentAtFirst = 5;

}  // namespace game::practice::economy
