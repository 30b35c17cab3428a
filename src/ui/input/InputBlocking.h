#pragma once

#include <string>

#include "ecs/Systems.h"

namespace game {

class Contexts;
class InputContext;

/// Keeps all elements from reporting anything for that many passes of the systems: a double tap opens nothing twice.
void BlockInput(InputContext& input, const std::string& caller, int frames);
bool IsInputBlocked(InputContext& input);

/// Switches elements off for longer: all while there is an Input entity with BlockEverything, all but those named while
/// there are some with BlockEverythingBut. Their owners mark them DontDestroy, and destroy them when it is over;
/// RemoveAllBlocks ends every block.
class InputBlockFeature final : public ecs::Feature {
public:
    explicit InputBlockFeature(Contexts& contexts);
};

}  // namespace game
