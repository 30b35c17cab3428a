#pragma once

#include <string>

namespace game {

class Contexts;
struct LevelInfoComponent;

/// What kind of board it is, as events call it: "against_the_clock". Without the board its index may still tell.
std::string LocationType(Contexts& contexts, const std::string& index, const LevelInfoComponent* board);

}  // namespace game
