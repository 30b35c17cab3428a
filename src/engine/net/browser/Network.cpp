/*
 * Moves the browser build's transfers once per frame and then tells their results and those of the
 * sockets, which exist only once the first WebSocket has made them.
 */
#include "engine/net/Network.h"

#include "engine/net/HttpTransfers.h"
#include "engine/net/Sockets.h"

namespace engine {

static Network* running = nullptr;

Network& Network::current() { return *running; }

Network::Network(const Clock& clock) : _clock(clock), _transfers(new HttpTransfers(clock, settings)) { running = this; }

Network::~Network() {
    _transfers.reset();
    running = nullptr;
}

void Network::RunFrame() {
    _transfers->Move();
    _transfers->Tell();
    if (_sockets) _sockets->Tell();
}

/// The browser says when the next frame is due.
void Network::WaitUntil(std::chrono::steady_clock::time_point) {}

}  // namespace engine
