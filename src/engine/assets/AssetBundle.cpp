/*
 * Unpacks a bundle in one go: the constructor opens the zip, walks the manifest and copies the
 * bytes of each listed file into an Asset, after which the zip is closed again. The Load methods
 * look their asset up through Find, by name and type together. Pictures and sounds are built at
 * the first request and take the bytes with them, so later requests share the same object. This
 * changes mutable parts of an Asset inside const methods and without a lock, so calls from several
 * threads would have to be kept apart by the caller.
 */
#include "engine/assets/AssetBundle.h"

#include <algorithm>
#include <boost/json.hpp>
#include <stdexcept>

#include "engine/assets/Zip.h"
#include "engine/audio/SoundClip.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"

namespace engine {
namespace {

// Find uses the number of a Type as an index into this table, so the entries must stay in the
// order of the enum: Type::Text is 2, and "text" stands at index 2.
constexpr std::pair<std::string_view, AssetBundle::Type> typeNames[] = {{"sprite", AssetBundle::Type::Sprite},
                                                                        {"sound", AssetBundle::Type::Sound},
                                                                        {"text", AssetBundle::Type::Text},
                                                                        {"view", AssetBundle::Type::View}};

AssetBundle::Type TypeNamed(std::string_view name) {
    const auto found = std::ranges::find(typeNames, name, [](const auto& each) { return each.first; });
    if (found == std::end(typeNames)) throw std::runtime_error("nothing is of type '" + std::string(name) + "'");
    return found->second;
}

// A key that isn't there gives an empty text, but a value that is no string throws, which the
// callers' catch blocks turn into an error naming the bundle.
std::string TextOf(const boost::json::object& object, std::string_view key) {
    const boost::json::value* value = object.if_contains(key);
    return value ? std::string(value->as_string()) : "";
}

}  // namespace

AssetBundle::AssetBundle(std::string name, const std::string& file) : _name(std::move(name)) {
    try {
        const Zip zip(file);
        const boost::json::value manifest = boost::json::parse(zip.Read("manifest.json"));
        for (const boost::json::value& entry : manifest.at("assets").as_array()) {
            const boost::json::object& asset = entry.as_object();
            _assets.push_back({TextOf(asset, "name"), TypeNamed(TextOf(asset, "type")), zip.Read(TextOf(asset, "file")),
                               TextOf(asset, "picture")});
        }
    } catch (const std::exception& exception) {
        throw std::runtime_error("The bundle '" + _name + "' is damaged: " + exception.what());
    }
}

std::vector<std::string> AssetBundle::names(Type type) const {
    std::vector<std::string> names;
    for (const Asset& asset : _assets)
        if (asset.type == type) names.push_back(asset.name);
    return names;
}

const AssetBundle::Asset& AssetBundle::Find(const std::string& name, Type type) const {
    for (const Asset& asset : _assets)
        if (asset.type == type && asset.name == name) return asset;
    throw std::runtime_error("The bundle '" + _name + "' has no " +
                             std::string(typeNames[static_cast<std::size_t>(type)].first) + " '" + name + "'.");
}

SpritePtr AssetBundle::LoadSprite(const std::string& name) const {
    const Asset& asset = Find(name, Type::Sprite);
    // The content is moved out only while there is no sprite yet. The callback ignores the file
    // name it is asked for, because the bytes are already here.
    if (!asset.sprite) {
        asset.sprite = Sprite::Listed(asset.line, [&](const std::string&) {
            return PictureFile{"", std::move(asset.content)};
        });
    }
    if (!asset.sprite) throw std::runtime_error("The bundle '" + _name + "' has a damaged picture '" + name + "'.");
    return asset.sprite;
}

SoundClipPtr AssetBundle::LoadSound(const std::string& name) const {
    const Asset& asset = Find(name, Type::Sound);
    // The clip's name gets the bundle's in front, so "click" from the bundle "menu" becomes
    // "menu/click".
    if (!asset.sound) asset.sound = std::make_shared<SoundClip>(_name + '/' + name, std::move(asset.content));
    return asset.sound;
}

const std::string& AssetBundle::LoadText(const std::string& name) const { return Find(name, Type::Text).content; }

SceneObject& AssetBundle::LoadView(const std::string& name, SceneObject* parent, bool isActive) const {
    return engine::LoadView(Find(name, Type::View).content, parent, isActive);
}

std::vector<BundleInfo> ReadBundleList(const AssetBundle& list) {
    std::vector<BundleInfo> bundles;
    try {
        const boost::json::value entries = boost::json::parse(list.LoadText("assetbundlemanifest"));
        for (const boost::json::value& entry : entries.as_array()) {
            const boost::json::object& bundle = entry.as_object();
            // The reference stays valid because only the dependencies grow until the next entry is
            // added. A missing name or hash is left empty, while missing dependencies throw.
            BundleInfo& info = bundles.emplace_back(BundleInfo{TextOf(bundle, "name"), TextOf(bundle, "hash"), {}});
            for (const boost::json::value& name : bundle.at("dependencies").as_array())
                info.dependencies.emplace_back(name.as_string());
        }
    } catch (const std::exception& exception) {
        throw std::runtime_error("The list of bundles '" + list.name() + "' is damaged: " + exception.what());
    }
    return bundles;
}

}  // namespace engine
