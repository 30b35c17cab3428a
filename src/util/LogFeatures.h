#pragma once

#include <functional>
#include <string>

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// What the server is told when something went wrong. The player's log goes with it.
struct LogReport {
    std::string message, stackTrace;
    bool isCrash;
};

/// Keeps the console in the log files, and reports errors to the server.
class LogFeatures final : public ecs::Feature {
public:
    using Send = std::function<void(const LogReport& report, std::function<void(bool isSent)> done)>;

    LogFeatures(Contexts& contexts, Send send);
};

}  // namespace game
