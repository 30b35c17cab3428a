#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>

namespace engine {

class Clock;
class HttpTransfers;
class Sockets;

struct NetworkSettings {
    /// Seconds for a whole request, and for a connection to come about.
    double timeout = 15, connectTimeout = 15;
    int connectionsPerHost = 255;
    /// "http://127.0.0.1:8888"; all requests go through it.
    std::string proxy{};
    /// A file with the certificates that are trusted instead of the machine's own.
    std::string certificates{};
};

/// All that the game sends and receives. It moves with the frames; there is one at a time.
class Network {
public:
    static Network& current();

    explicit Network(const Clock& clock);
    ~Network();

    NetworkSettings settings;
    /// A server in this same process takes its turns here; returns false when it has nothing to do. On a stepped clock
    /// a frame's answers are waited for until both ends are done, so that every run is the same.
    std::function<bool()> runServer;

    /// Tells the answers that have come since the last frame.
    void RunFrame();
    /// Sends and receives until the next frame is due.
    void WaitUntil(std::chrono::steady_clock::time_point nextFrame);

private:
    friend class HttpCall;
    friend class WebSocket;

    bool Move();

    const Clock& _clock;
    std::unique_ptr<HttpTransfers> _transfers;
    /// From the first web socket on.
    std::unique_ptr<Sockets> _sockets;
};

}  // namespace engine
