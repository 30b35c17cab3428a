#pragma once

#include <string_view>
#include <utility>

namespace engine {

/// Width and height of a PNG, JPEG or WebP file, without decoding it. Throws PictureError when it is something else
/// or its end is missing.
std::pair<int, int> SizeOf(std::string_view file);

}  // namespace engine
