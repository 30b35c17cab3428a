#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Two typed words are commands: close-btn closes the popup that is open, open-stgs opens the settings.
class InputKeyboardFeature final : public ecs::Feature {
public:
    explicit InputKeyboardFeature(Contexts& contexts);
};

}  // namespace game
