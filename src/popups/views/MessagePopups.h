#pragma once

#include "ui/input/HandleViewInputSystem.h"

/// Popups that say what others want to be said, with one button or two, and the welcome.
namespace game {

class HandleInfoModalPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleInfoModalPopupViewInputSystem(Contexts& contexts);
};

class HandleWelcomePopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleWelcomePopupViewInputSystem(Contexts& contexts);

private:
    void StartFirstBoard();

    Contexts& _contexts;
};

}  // namespace game
