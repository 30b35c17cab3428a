#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Brings views and the systems that feed them together: both announce themselves in the View context.
class ViewFeature : public ecs::Feature {
public:
    explicit ViewFeature(Contexts& contexts);
};

/// Does so a second time, later in the frame.
class ViewsMainFeature : public ecs::Feature {
public:
    explicit ViewsMainFeature(Contexts& contexts);
};

}  // namespace game
