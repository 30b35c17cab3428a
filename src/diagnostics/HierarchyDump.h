#pragma once

#include <string>

namespace game {

/// Everything active in the scenes as XML, for testers: where it is on the screen, its text, whether it can be clicked.
std::string DumpHierarchy();

}  // namespace game
