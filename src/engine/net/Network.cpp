#include "engine/net/Network.h"

#include <algorithm>
#include <csignal>
#include <ctime>
#include <thread>

#include "engine/Clock.h"
#include "engine/net/HttpTransfers.h"
#include "engine/net/Server.h"
#include "engine/net/Sockets.h"
#include "engine/net/Traffic.h"

using namespace std::chrono;

namespace engine {

static Network* running = nullptr;

Network& Network::current() { return *running; }

Network::Network(const Clock& clock) : _clock(clock), _transfers(new HttpTransfers(clock, settings)) {
    // Writing to a connection that the other end has closed is an error, not the end of the game.
    std::signal(SIGPIPE, SIG_IGN);
    running = this;
}

Network::~Network() {
    _transfers.reset();
    _sockets.reset();
    running = nullptr;
}

void Network::Move() {
    _transfers->Move();
    if (_sockets) _sockets->Move();
    if (server) server->Run();
}

bool Network::isAnythingOnItsWay() const {
    if (!server) return false;
    Traffic traffic{.openRequests = _transfers->CountTo("//127.0.0.1:" + std::to_string(server->port()))};
    if (_sockets) {
        for (const auto& connection : _sockets->connections()) {
            if (connection->port != server->port()) continue;
            ++traffic.sockets;
            traffic.textsToServer += connection->sentCount;
            traffic.textsToClient += connection->receivedCount;
        }
    }
    return traffic != server->traffic();
}

void Network::RunFrame() {
    if (_clock.isStepped()) {
        // The time that this program has had: a busy machine changes nothing.
        const std::clock_t end = std::clock() + CLOCKS_PER_SEC;
        do Move();
        while (isAnythingOnItsWay() && std::clock() < end);
    } else {
        // A web socket needs several turns for one text.
        for (int turn = 0; turn < 4; ++turn) Move();
    }
    _transfers->Tell();
    if (_sockets) _sockets->Tell();
}

void Network::WaitUntil(steady_clock::time_point nextFrame) {
    // Sockets have no part in the waiting of requests, so they are looked after this often.
    constexpr milliseconds turn{4};
    while (_transfers->areAny() || _sockets || server) {
        const auto left = duration_cast<milliseconds>(nextFrame - steady_clock::now());
        if (left <= milliseconds::zero()) break;
        _transfers->Wait(static_cast<int>(std::min(left, turn).count()));
        Move();
    }
    std::this_thread::sleep_until(nextFrame);
}

}  // namespace engine
