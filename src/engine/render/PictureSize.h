#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace engine {

/// Throws PictureError for a picture that nobody would send: it is taken for damaged.
void CheckSize(std::int64_t width, std::int64_t height);

/// Width and height of a PNG, JPEG or WebP file, without decoding it. Throws PictureError when it is something else
/// or its end is missing.
std::pair<int, int> SizeOf(std::string_view file);

}  // namespace engine
