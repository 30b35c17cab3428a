#pragma once

#include <optional>
#include <string>

#include "backend/http/WebRequestCore.h"
#include "backend/records/BootstrapConfig.h"

namespace game {

/// Asks the server, before anybody signs in, how the game is to start. The answer holds until the program ends, however
/// often the game starts over.
class BootstrapRequestManager {
public:
    BootstrapRequestManager(Contexts& contexts, std::string hostUrl)
        : _contexts(contexts), _requestSender(contexts), _hostUrl(std::move(hostUrl)) {}

    /// Unless the answer is there or on its way. When none comes, the player is asked to try again.
    void Initialize();

    /// Tells a newcomer the answer that is there already.
    engine::ReplaySubject<BootstrapConfig> BootstrapLoaded;

private:
    void OnBootstrapLoaded(const BootstrapConfig& config);
    void OnError(std::exception_ptr failure);

    Contexts& _contexts;
    WebRequestCore _requestSender;
    std::string _hostUrl;
    bool _isInitializing = false, _isLoaded = false;
};

}  // namespace game
