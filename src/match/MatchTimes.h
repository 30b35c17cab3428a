#pragma once

#include "util/TimeSpan.h"

/// How long a match waits before it does something by itself.
namespace game::MatchTimes {

inline constexpr TimeSpan ShowDiceSelectDelay = TimeSpan::FromSeconds(0.5);
inline constexpr TimeSpan DoneButtonMinAutoMoveDuration = TimeSpan::FromSeconds(5);
inline constexpr TimeSpan AutoPassAutoCompleteDelay = TimeSpan::FromSeconds(1);
inline constexpr TimeSpan DoneButtonAutoCompleteDelay = TimeSpan::FromSeconds(3);
inline constexpr TimeSpan AutoPassMoveDelay = TimeSpan::FromSeconds(1);
inline constexpr TimeSpan AutoPassStartDelay = TimeSpan::FromSeconds(2);

}  // namespace game::MatchTimes
