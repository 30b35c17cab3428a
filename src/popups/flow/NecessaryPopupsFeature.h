#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// A match starts when the popups that may come up in it are loaded, or have failed to.
class NecessaryPopupsFeature final : public ecs::Feature {
public:
    explicit NecessaryPopupsFeature(Contexts& contexts);
};

}  // namespace game
