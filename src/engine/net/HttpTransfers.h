#pragma once

#include <memory>
#include <vector>

#include "engine/net/Http.h"

namespace engine {

class Clock;
struct NetworkSettings;

/// A request under way, or one whose answer is still to be told.
struct HttpTransfer {
    HttpRequest request;
    HttpCall::Answered answered;
    HttpCall::Progress progress;
    HttpAnswer answer{};
    /// When it was sent, or when the last of what has come so far came.
    double lastTime = 0;
    std::int64_t received = 0, length = 0;
    bool hasProgress = false;

    /// Null before it is sent and after it has ended.
    struct Handle;
    std::shared_ptr<Handle> handle{};
};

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
    /// Seconds in which nothing has come. A long answer on a slow line takes the time that it takes.
    double SilenceOf(HttpTransfer& transfer) const;

    const Clock& _clock;
    const NetworkSettings& _settings;
    void* _multi = nullptr;
    std::vector<std::shared_ptr<HttpTransfer>> _transfers, _ended;
};

}  // namespace engine
