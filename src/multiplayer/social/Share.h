#pragma once

#include <string>
#include <vector>

namespace game {

/// Something to tell the player's friends, as the service knows it where they see it.
struct Share {
    std::string Event;
    std::vector<int> Details{};
};

}  // namespace game
