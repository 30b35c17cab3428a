#pragma once

#include "ui/input/HandleViewInputSystem.h"

/// Popups about the session and the connection.
namespace game {

class HandleSessionExpiredPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleSessionExpiredPopupViewInputSystem(Contexts& contexts);
};

class HandleConnectionLostPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleConnectionLostPopupViewInputSystem(Contexts& contexts);
};

class HandleSwitchSessionPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleSwitchSessionPopupViewInputSystem(Contexts& contexts);

private:
    void Continue();
    /// While the server is asked, further taps do nothing.
    void Block(bool isBlocked);

    Contexts& _contexts;
};

}  // namespace game
