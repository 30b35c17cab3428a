#pragma once

#include "app/ToggleableFeature.h"

namespace game {

class Contexts;

/// What the player sees when a match is over: an item that was won, the result, quests to collect; then the buttons.
/// Runs only during a match.
class EndMatchFlowFeature : public ToggleableFeature {
public:
    explicit EndMatchFlowFeature(Contexts& contexts);
};

}  // namespace game
