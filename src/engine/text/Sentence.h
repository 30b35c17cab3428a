#pragma once

#include <string>
#include <string_view>

namespace engine {

/// "DOUBLE 2 BET" -> "Double 2 bet", "use" -> "Use": words that shout or whisper are written like all others. Whatever
/// has small letters keeps its capitals, and only begins with one. No letter changes its place.
std::string AsSentence(std::string_view text);

}  // namespace engine
