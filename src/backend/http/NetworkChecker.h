#pragma once

#include <memory>
#include <string>

#include "engine/rx/Subscription.h"

namespace engine {
class HttpCall;
struct HttpAnswer;
}  // namespace engine

namespace game {

class Contexts;

/// Finds out whether the game's server can be reached, and keeps GameFlow's NetworkStatus: asks until it answers.
class NetworkChecker {
public:
    NetworkChecker(Contexts& contexts, std::string hostUrl);
    ~NetworkChecker();

    /// A check under way starts over.
    void StartConnectionCheck();

private:
    void OnCheckFinished(const engine::HttpAnswer& answer);

    Contexts& _contexts;
    std::string _hostUrl;
    std::unique_ptr<engine::HttpCall> _check;
    engine::Subscription _nextCheck;
};

}  // namespace game
