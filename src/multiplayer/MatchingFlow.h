#pragma once

namespace game {

class MatchingContext;

/// Starts to look for an opponent, unless the game does so already.
void InitiateMatchingFlow(MatchingContext& matching);

}  // namespace game
