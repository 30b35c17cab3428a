#pragma once

#include <string_view>

namespace game::practice {

/// Whether the client shows a feature.
bool IsOn(std::string_view feature);

}  // namespace game::practice
