#pragma once

#include <map>
#include <string>

#include "engine/assets/Assets.h"

namespace game {

/// Cuts a PNG file into the pictures that it holds. Where they are stands in its texts "dat0", "dat1" and so on, which
/// together are {"./white-piece": {"frame": {"x": 0, "y": 0, "width": 82, "height": 82}}, ...}, counted from the top.
/// Throws when anything about it is wrong.
std::map<std::string, engine::SpritePtr> LoadSpritesFromAtlas(const std::string& url, const std::string& file);

}  // namespace game
