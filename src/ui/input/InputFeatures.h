#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What concerns the input of all screens, and the end of the Input context's entities: one lives for a whole pass of
/// the systems after the one that first saw it, unless it has DontDestroy.
class InputFeatures final : public ecs::Feature {
public:
    explicit InputFeatures(Contexts& contexts);
};

}  // namespace game
