/*
 * Declares storage of assets on disk, with the address as the only key.
 */
#pragma once

#include "resources/IAssetsStorage.h"

namespace game {

class MobileAssetStorage final : public IAssetsStorage {
public:
    // The path comes without a slash at its end: "/data" gives "/data/downloads/".
    explicit MobileAssetStorage(const std::string& dataPath) : _folder(dataPath + "/downloads/") {}

    bool AssetExists(const std::string& url) const override;
    void SaveAsset(const std::vector<std::uint8_t>& bytes, const std::string& url) override;
    void DeleteAsset(const std::string& url) override;
    std::vector<std::uint8_t> GetBytes(const std::string& url) const override;
    engine::SpritePtr GetSprite(const std::string& url) const override;

private:
    std::string PathOf(const std::string& url) const;

    // Must end in a slash, as PathOf simply appends the hash.
    const std::string _folder;
};

}  // namespace game
