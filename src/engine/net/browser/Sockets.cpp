/*
 * Ignores its settings and handler and opens nothing itself.
 */
#include "engine/net/Sockets.h"

namespace engine {

Sockets::Sockets(const Settings&, Handler) {}

Sockets::~Sockets() = default;

}  // namespace engine
