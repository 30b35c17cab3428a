#pragma once

#include "app/ToggleableFeature.h"

namespace game {

class Contexts;

/// Lets each side see the other's passes while they are being played, if the server has switched that on.
class ShowOpponentPassToggleableFeature : public ToggleableFeature {
public:
    explicit ShowOpponentPassToggleableFeature(Contexts& contexts);
};

}  // namespace game
