/*
 * Keeps downloaded files in one folder on disk, each named by the MD5 of its address. Saving,
 * checking, reading and deleting all go through PathOf, so they agree on a file's name without
 * keeping a list.
 */
#include "resources/MobileAssetStorage.h"

#include <filesystem>

#include "engine/platform/Codecs.h"
#include "engine/platform/Files.h"
#include "resources/Downloads.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(MobileAssetStorage));

/// Two addresses may end in the same file name.
std::string MobileAssetStorage::PathOf(const std::string& url) const { return _folder + engine::Md5(url); }

bool MobileAssetStorage::AssetExists(const std::string& url) const { return std::filesystem::exists(PathOf(url)); }

// A failed write is logged and goes no further, so the caller isn't told.
void MobileAssetStorage::SaveAsset(const std::vector<std::uint8_t>& bytes, const std::string& url) {
    try {
        engine::WriteFile(PathOf(url), {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    } catch (const std::exception& exception) {
        logger.Error(exception, "Error writing bytes to file: {0}", PathOf(url));
    }
}

void MobileAssetStorage::DeleteAsset(const std::string& url) { std::filesystem::remove(PathOf(url)); }

// A missing file gives an empty vector, just as an empty file does; AssetExists tells the two
// apart.
std::vector<std::uint8_t> MobileAssetStorage::GetBytes(const std::string& url) const {
    const std::string file = engine::ReadFile(PathOf(url)).value_or("");
    return {file.begin(), file.end()};
}

// Null stands for both a missing file and one that can't be decoded; only the log level differs.
engine::SpritePtr MobileAssetStorage::GetSprite(const std::string& url) const {
    try {
        if (const auto file = engine::ReadFile(PathOf(url))) return ToSprite(url, *file);
        logger.Info("resource is not available {0}", url);
    } catch (const std::exception& exception) {
        logger.Warning("resource is damaged: {0}", exception.what());
    }
    return nullptr;
}

}  // namespace game
