#include "platform/plugins/IdentityServices.h"

#include "contexts/Plugins.h"

namespace game {

void FacebookService::LogIn() {
    _plugins.isFacebookFailedToLogIn(false);
    _plugins.isFacebookFailedToLogIn(true);
}

void GoogleGameService::LogIn() {
    _plugins.isGoogleGameServicesFailedToLogIn(false);
    _plugins.isGoogleGameServicesFailedToLogIn(true);
}

void AppleService::AttemptQuickLogin() {
    _plugins.isAppleFailedToLogIn(false);
    _plugins.isAppleFailedToLogIn(true);
}

}  // namespace game
