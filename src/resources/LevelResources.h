#pragma once

#include <string>

namespace game {

class GameResourcesContext;

/// Whether the pictures of that board are there.
bool BoardResourcesAvailable(GameResourcesContext& resources, const std::string& locationId);

}  // namespace game
