#include <utility>

#include "engine/Log.h"
#include "engine/net/Http.h"
#include "engine/net/Sockets.h"
#include "engine/net/WebSocket.h"

namespace engine {

void Sockets::Tell() {
    for (const auto& event : std::exchange(_events, {})) {
        try {
            event();
        } catch (...) {
            LogException("a web socket");
        }
    }
}

/// What is still to be told reaches nobody.
WebSocket::~WebSocket() {
    Close();
    _connection->owner = nullptr;
}

}  // namespace engine
