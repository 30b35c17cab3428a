#pragma once

#include <vector>

#include "platform/LoginType.h"
#include "ui/input/HandleViewInputSystem.h"

/// Where players ask for a login.
namespace game {

class HandleSignInViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleSignInViewInputSystem(Contexts& contexts);

private:
    /// Google's service is asked too, as long as nobody has declined it.
    std::vector<LoginType> WithGoogle(std::vector<LoginType> types) const;
    void LogIn(const std::vector<LoginType>& types, bool force = false);

    Contexts& _contexts;
};

class HandleProfileViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleProfileViewInputSystem(Contexts& contexts);
};

class HandleFbConnectionPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleFbConnectionPopupViewInputSystem(Contexts& contexts);
};

}  // namespace game
