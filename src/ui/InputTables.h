#pragma once

#include <string_view>

namespace game {

/// How many frames all input stops after a tap on the element: 0 for most.
int FramesToBlockAfter(std::string_view element);

}  // namespace game
