#pragma once

#include <chrono>
#include <memory>
#include <string>

namespace engine {

class Clock;
class HttpTransfers;
class Server;
class Sockets;

struct NetworkSettings {
    /// Seconds in which nothing comes of a request, and for a connection to come about.
    double timeout = 15, connectTimeout = 15;
    int connectionsPerHost = 255;
    /// In bytes, of an answer and of a web socket's text; what is longer counts as an error.
    std::size_t largestAnswer = 256 << 20;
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
    /// The other end, if it lives in this same process. On a stepped clock a frame then waits for all that is on its
    /// way between the two, so that every run is the same.
    Server* server = nullptr;

    /// Tells the answers that have come since the last frame.
    void RunFrame();
    /// Sends and receives until the next frame is due.
    void WaitUntil(std::chrono::steady_clock::time_point nextFrame);

private:
    friend class HttpCall;
    friend class WebSocket;

    void Move();
    bool isAnythingOnItsWay() const;

    const Clock& _clock;
    std::unique_ptr<HttpTransfers> _transfers;
    /// From the first web socket on.
    std::unique_ptr<Sockets> _sockets;
};

}  // namespace engine
