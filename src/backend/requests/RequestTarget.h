#pragma once

#include "backend/CommandAlias.h"
#include "backend/RequestType.h"

namespace game {

/// Where a request goes.
struct RequestTarget {
    RequestType type;
    CommandAlias command;
    /// May have places for values: "/mobile/login{0}".
    const char* path;
};

}  // namespace game
