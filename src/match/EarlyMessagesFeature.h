#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Keeps what the server tells of the opponent's turn until the client has got that far.
class EarlyMessagesFeature : public ecs::Feature {
public:
    explicit EarlyMessagesFeature(Contexts& contexts);
};

}  // namespace game
