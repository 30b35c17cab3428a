#pragma once

#include <string>

namespace game {

/// The server writes as for a web page: the same in the tags of our texts. A link gets its address or, after "event:",
/// its name.
std::string ConvertTagsToLinks(std::string text);

}  // namespace game
