#pragma once

#include <functional>
#include <string>

namespace ecs {
class Feature;
}

namespace game {

class Contexts;

/// What the server is told when something went wrong. The player's log goes with it.
struct LogReport {
    std::string message, stackTrace;
    bool isCrash;
};

using SendLogReport = std::function<void(const LogReport& report, std::function<void(bool isSent)> done)>;

/// Keeps the console in the log files, and reports errors to the server.
void LogFeatures(ecs::Feature& logs, Contexts& contexts, SendLogReport send);

}  // namespace game
