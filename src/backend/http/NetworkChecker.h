#pragma once

#include <memory>

#include "engine/net/Http.h"
#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Finds out whether the game's server can be reached, and keeps GameFlow's NetworkStatus: asks until it answers.
class NetworkChecker {
public:
    /// The request is one that the server answers to everybody.
    NetworkChecker(Contexts& contexts, engine::HttpRequest request)
        : _contexts(contexts), _request(std::move(request)) {}

    /// A check under way starts over.
    void StartConnectionCheck();
    /// The server has answered somebody else: no need to ask any longer.
    void OnServerReached();

private:
    void OnCheckFinished(const engine::HttpAnswer& answer);

    Contexts& _contexts;
    engine::HttpRequest _request;
    std::unique_ptr<engine::HttpCall> _check;
    /// At the last check.
    bool _isCutOff = false;
    engine::Subscription _nextCheck;
};

}  // namespace game
