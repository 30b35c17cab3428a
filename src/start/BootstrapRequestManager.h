#pragma once

#include <optional>
#include <string>

#include "backend/http/WebRequestCore.h"
#include "backend/records/BootstrapConfig.h"

namespace game {

/// Asks the server, before anybody signs in, how the game is to start: each time that it does, for who has signed in
/// since is known. The answer comes while the splash screen shows.
class BootstrapRequestManager {
public:
    BootstrapRequestManager(Contexts& contexts, std::string hostUrl)
        : _contexts(contexts), _requestSender(contexts), _hostUrl(std::move(hostUrl)) {}

    engine::HttpRequest Request() const;
    /// For the game that starts next.
    void Ask();
    /// Hands over the answer. When none comes, the player may start over, or wait until it does.
    void Initialize();

    engine::Subject<BootstrapConfig> BootstrapLoaded;

private:
    void Send(double patience);
    void HandOver();
    void OnError(std::exception_ptr failure);

    Contexts& _contexts;
    WebRequestCore _requestSender;
    std::string _hostUrl;
    engine::Subscription _question;
    bool _isAwaited = false;
    std::optional<BootstrapConfig> _answer;
};

}  // namespace game
