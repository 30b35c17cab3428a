#pragma once

#include <string>

namespace game {

class InputContext;

/// Keeps all elements from reporting anything for that many passes of the systems, or until a popup opens: a double tap
/// opens nothing twice.
void BlockInput(InputContext& input, const std::string& caller, int frames);
bool IsInputBlocked(InputContext& input);

// Elements are switched off for longer: all while there is an Input entity with BlockEverything, all but those named
// while there are some with BlockEverythingBut. Their owners mark them DontDestroy, and destroy them when it is over;
// RemoveAllBlocks ends every block.

}  // namespace game
