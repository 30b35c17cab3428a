#pragma once

#include <string>

#include "engine/scene/ViewNode.h"

namespace engine {

/// How many elements may stand in each other.
constexpr int DeepestElement = 100;

/// The elements at the top of a view file. Throws ViewError with the place of the first mistake.
ViewNodes ParseView(const std::string& path, const std::string& text);

}  // namespace engine
