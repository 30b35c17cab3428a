#pragma once

#include <string>
#include <string_view>

namespace engine {

/// "DOUBLE 2 BET" -> "Double 2 bet", "use" -> "Use": words that shout or whisper are written like all others. A text
/// with small letters begins with a capital and keeps those that it has, but for long words that shout. No letter
/// changes its place.
std::string AsSentence(std::string_view text);

}  // namespace engine
