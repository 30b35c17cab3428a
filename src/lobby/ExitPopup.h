/*
 * Declares a view input system that is constructed from the contexts.
 */
#pragma once

#include "ui/input/HandleViewInputSystem.h"

namespace game {

class HandleExitPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleExitPopupViewInputSystem(Contexts& contexts);
};

}  // namespace game
