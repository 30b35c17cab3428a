#pragma once

#include <cstddef>

namespace engine {

/// What one end knows of its exchange with the other. Both ends know the same when nothing is on its way any more.
struct Traffic {
    std::size_t openRequests = 0, sockets = 0, textsToServer = 0, textsToClient = 0;

    friend bool operator==(const Traffic&, const Traffic&) = default;
};

}  // namespace engine
