#include "engine/net/Network.h"

#include <algorithm>
#include <csignal>
#include <thread>

#include "engine/Clock.h"
#include "engine/net/HttpTransfers.h"
#include "engine/net/Sockets.h"

using namespace std::chrono;

namespace engine {

static Network* running = nullptr;

Network& Network::current() { return *running; }

Network::Network(const Clock& clock)
    : _clock(clock), _transfers(new HttpTransfers(clock, settings)) {
    // Writing to a connection that the other end has closed is an error, not the end of the game.
    std::signal(SIGPIPE, SIG_IGN);
    running = this;
}

Network::~Network() {
    _transfers.reset();
    _sockets.reset();
    running = nullptr;
}

bool Network::Move() {
    // All take their turn, whatever the others say.
    const bool moved[] = {_transfers->Move(), _sockets && _sockets->Move(), runServer && runServer()};
    return std::ranges::find(moved, true) != std::end(moved);
}

void Network::RunFrame() {
    // Data on its way between two ends in this process may take a turn to show. A stalled answer from elsewhere must not
    // hold up a stepped frame for ever.
    constexpr int quietTurns = 3, turnsOfARealFrame = 4;
    const auto end = steady_clock::now() + seconds(1);
    for (int quiet = 0, turns = 0; quiet < quietTurns; ++turns) {
        if (_clock.isStepped() ? steady_clock::now() > end : turns == turnsOfARealFrame) break;
        quiet = Move() ? 0 : quiet + 1;
    }
    _transfers->Tell();
    if (_sockets) _sockets->Tell();
}

void Network::WaitUntil(steady_clock::time_point nextFrame) {
    // Sockets have no part in the waiting of requests, so they are looked after this often.
    constexpr milliseconds turn{4};
    while (_transfers->areAny() || _sockets || runServer) {
        const auto left = duration_cast<milliseconds>(nextFrame - steady_clock::now());
        if (left <= milliseconds::zero()) break;
        _transfers->Wait(static_cast<int>(std::min(left, turn).count()));
        Move();
    }
    std::this_thread::sleep_until(nextFrame);
}

}  // namespace engine
