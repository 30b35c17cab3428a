#pragma once

#include <string>
#include <string_view>

namespace game {

/// "Royal Palace" -> "royal_palace", "Level2Boss (old)" -> "level_2_boss": the part of a bundle's name that comes
/// from what players call the thing.
std::string ToBundleAcceptableName(std::string_view name);

/// A name with more characters than this ends in "..." instead.
std::string EllipsisOverflow(std::string_view word, int symbols = 15);

/// Deflated and in Base64, to be sent in a form.
std::string CompressString(std::string_view text);

}  // namespace game
