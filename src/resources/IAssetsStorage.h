#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"

namespace game {

/// Keeps downloaded files on the device, each under the address that it came from.
class IAssetsStorage {
public:
    virtual ~IAssetsStorage() = default;

    virtual bool AssetExists(const std::string& url) const = 0;
    virtual void SaveAsset(const std::vector<std::uint8_t>& bytes, const std::string& url) = 0;
    virtual void DeleteAsset(const std::string& url) = 0;
    /// Empty when it isn't there.
    virtual std::vector<std::uint8_t> GetBytes(const std::string& url) const = 0;
    /// Null when it isn't there or damaged.
    virtual engine::SpritePtr GetSprite(const std::string& url) const = 0;
};

}  // namespace game
