#include "engine/net/Sockets.h"

#include <utility>

#include "engine/Log.h"

namespace engine {

Sockets::Sockets(const Settings&, Handler) {}

Sockets::~Sockets() = default;

void Sockets::Tell() {
    for (const auto& event : std::exchange(_events, {})) {
        try {
            event();
        } catch (...) {
            LogException("a web socket");
        }
    }
}

}  // namespace engine
