#pragma once

#include <string>

#include "engine/render/Picture.h"

namespace game {

/// Reads a PVR file of version 3 whose texture is in ETC blocks: the first part that its atlas names, or all of it, the
/// right way up. Throws PictureError when the file is damaged or holds something else.
engine::Picture ReadPvr(const std::string& file);

}  // namespace game
