#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/assets/Assets.h"

namespace engine {

class SceneObject;

/// Pictures, sounds, texts and views that are delivered together: a zip file made by tools/pack_bundles.py. What was
/// loaded from it is released with it, or when nobody uses it any more.
class AssetBundle {
public:
    enum class Type { Sprite, Sound, Text, View };

    /// Reads the whole file, so that a damaged one is found now; throws std::runtime_error with the bundle's name.
    AssetBundle(std::string name, const std::string& file);

    const std::string& name() const { return _name; }
    /// In the order of the manifest.
    std::vector<std::string> names(Type type) const;

    /// Each throws std::runtime_error when the bundle has no such thing.
    SpritePtr LoadSprite(const std::string& name) const;
    SoundClipPtr LoadSound(const std::string& name) const;
    const std::string& LoadText(const std::string& name) const;
    SceneObject& LoadView(const std::string& name, SceneObject* parent = nullptr, bool isActive = true) const;

private:
    struct Asset {
        std::string name;
        Type type;
        /// A picture and a sound take it with them.
        mutable std::string content;
        /// Of a picture, its line in the list of packed pictures.
        std::string line;
        mutable SpritePtr sprite{};
        mutable SoundClipPtr sound{};
    };

    const Asset& Find(const std::string& name, Type type) const;

    std::string _name;
    std::vector<Asset> _assets;
};

/// What there is to download.
struct BundleInfo {
    std::string name;
    /// Of the file: 32 hexadecimal digits.
    std::string hash;
    /// Other bundles that must be loaded first.
    std::vector<std::string> dependencies;
};

/// Reads the object "assetbundlemanifest" of a bundle that lists the others. Throws like the bundle does.
std::vector<BundleInfo> ReadBundleList(const AssetBundle& list);

}  // namespace engine
