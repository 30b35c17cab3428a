#pragma once

#include <string>

namespace game {

/// The game was opened by a link, or is called back by one. It may come before the game has begun; a newer one takes
/// the place of one that nobody has looked at.
void ReceiveLink(std::string link);

}  // namespace game
