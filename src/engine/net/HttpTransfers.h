#pragma once

#include <memory>
#include <vector>

#include "engine/net/Http.h"

namespace engine {

class Clock;
struct NetworkSettings;

/// The requests under way.
class HttpTransfers {
public:
    HttpTransfers(const Clock& clock, const NetworkSettings& settings);
    ~HttpTransfers();

    void Start(const std::shared_ptr<HttpTransfer>& transfer);
    void End(HttpTransfer& transfer, HttpAnswer::State state, const std::string& error = "");

    /// Sends and receives without waiting.
    void Move();
    /// Waits until there is something to do, at most so long.
    void Wait(int milliseconds);
    void Tell();
    bool areAny() const { return !_transfers.empty(); }
    std::size_t CountTo(const std::string& host) const;

private:
    void EndFinished();
    void EndOverdue();

    const Clock& _clock;
    const NetworkSettings& _settings;
    void* _multi;
    std::vector<std::shared_ptr<HttpTransfer>> _transfers, _ended;
};

}  // namespace engine
