#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What the opponent does after the match: it shows in the result, or waits for it.
class EndGamePopupSrInputFeature : public ecs::Feature {
public:
    explicit EndGamePopupSrInputFeature(Contexts& contexts);
};

}  // namespace game
