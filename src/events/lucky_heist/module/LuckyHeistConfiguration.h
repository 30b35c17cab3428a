#pragma once

#include <string>

#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistLevelConfigurationResponse.h"
#include "util/DateTime.h"

namespace game::luckyheist {

constexpr int SafesAmount = 13, RewardsAmount = 3, CardsToWin = 3;

/// What a configuration breaks of the rules that the heist relies on; empty when it can be played.
std::string Validate(const LuckyHeistConfigurationResponse& configuration);

/// The heist as the server has last told it, with the safes opened since then, and what follows from both.
class LuckyHeistConfiguration : public LuckyHeistConfigurationResponse {
public:
    /// Of a valid one.
    explicit LuckyHeistConfiguration(const LuckyHeistConfigurationResponse& response);

    /// The player stands in front of the level's door.
    bool IsInMainScreen() const { return LevelConfiguration->State == LuckyHeistState::Locked; }
    /// What the next safe shows, whichever it is. Null once the level is finished.
    LuckyHeistCardState* NextReward() const;
    bool FinishedAllLevels() const;
    bool CanEnterLevel() const { return CollectedItems >= TargetItemsAmount; }
    /// From 0. Once the level is finished it is the next one.
    int CurrentLevelIndex() const;
    std::int64_t RewardAmount(LuckyHeistCardType kind) const;

    bool IsOver() const { return UtcNow() >= End; }
    const DateTime End;
};

/// "999,999", and from a million on "1.99 M": cut, not rounded.
std::string FormatNumberHeist(std::int64_t amount);

}  // namespace game::luckyheist
