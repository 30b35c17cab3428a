#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// The queue. Each layer shows one popup at a time, of those that wait the one of the highest priority. A popup is
/// chosen in one frame and its view hears of it in the next. A closed one is destroyed by the second clean-up after its
/// close; then, and when its view has gone from the screen, its layer takes the next.
class PopupFlowFeature final : public ecs::Feature {
public:
    explicit PopupFlowFeature(Contexts& contexts);
};

}  // namespace game
