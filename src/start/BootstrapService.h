#pragma once

#include <vector>

#include "backend/http/NetworkChecker.h"
#include "engine/rx/Subscription.h"
#include "platform/LoginType.h"

namespace game {

class AppManagerUtils;
class Contexts;
struct BootstrapConfig;

/// What the server has said about signing in: `contexts.plugins().bootstrapService()->SilentLoginEnabled`.
class BootstrapService {
public:
    BootstrapService(Contexts& contexts, AppManagerUtils& appUtils);

    /// Asks the server, and sets the Plugins flag BootstrapInitialized as soon as the answer is there.
    void Initialize();

    /// Signs in without showing the choice.
    bool SilentLoginEnabled = false;
    /// In the order in which they are offered.
    std::vector<LoginType> LoginProviders;

private:
    void OnBootstrapLoaded(const BootstrapConfig& config);

    Contexts& _contexts;
    AppManagerUtils& _appUtils;
    NetworkChecker _networkChecker;
    engine::Subscription _answer;
};

}  // namespace game
