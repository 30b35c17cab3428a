/*
 * Sets up the loaders for sprites, sounds, raw bytes, sprite atlases and asset bundles, and hands
 * them to the DI context once the plugins context reports its bootstrap as initialized. All of
 * them share one Downloads. The DI context gets plain pointers, so the Loaders object kept by the
 * feature has to live as long as anyone uses them.
 */
#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "engine/audio/SoundClip.h"
#include "resources/AssetBundleLoader.h"
#include "resources/ResourceLoader.h"
#include "resources/SpriteAtlas.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

engine::SoundClipPtr ToSound(const std::string& url, const std::string& file) {
    return std::make_shared<engine::SoundClip>(url, file);
}

// The address is unnamed because bytes need no conversion, but the loader's Convert type demands
// the parameter.
std::vector<std::uint8_t> ToBytes(const std::string&, const std::string& file) { return {file.begin(), file.end()}; }

/// All that fetch something from the content servers.
class Loaders {
public:
    explicit Loaders(Contexts& contexts) : _downloads(contexts) {}

    void Offer(DIContext& dI) {
        const std::string root = dI.playerPrefs()->GetString("assetBundle_url_key");
        // An empty root is only logged; the loaders are offered all the same.
        if (root.empty()) Log().Error("Wrong assets url! root url: ");
        // Made here rather than in the constructor, since the root address is read from the player
        // prefs only now.
        _bundles =
            std::make_unique<AssetBundleLoader>(_downloads, root + '/' + ToText(BuildSettings::CurrentPlatform()),
                                                dI.application()->dataPath() + "/bundles");
        dI.ReplaceSpriteLoaderHolder(&_sprites);
        dI.ReplaceSoundLoaderHolder(&_sounds);
        dI.ReplaceBytesLoaderHolder(&_bytes);
        dI.ReplaceSpriteAtlasLoaderHolder(&_atlases);
        dI.ReplaceAssetBundleLoaderHolder(_bundles.get());
    }

private:
    // Must stay the first member: the loaders below hold a reference to it, and members are
    // destroyed in reverse order.
    Downloads _downloads;
    // The only loader with a finder, so PackedPicture is asked before anything is downloaded.
    ResourceLoader<engine::SpritePtr> _sprites{_downloads, ToSprite, PackedPicture};
    ResourceLoader<engine::SoundClipPtr> _sounds{_downloads, ToSound};
    ResourceLoader<std::vector<std::uint8_t>> _bytes{_downloads, ToBytes};
    ResourceLoader<std::map<std::string, engine::SpritePtr>> _atlases{_downloads, LoadSpritesFromAtlas};
    std::unique_ptr<AssetBundleLoader> _bundles;
};

}  // namespace

/// Puts the loaders into the DI context as soon as the server has told where everything is.
void ResourceLoadingFeature(ecs::Feature& loading, Contexts& contexts) {
    auto& loaders = loading.Keep<Loaders>(contexts);
    loading.On("InitResourceLoaderSystem", contexts.plugins(), {PluginsMatcher::BootstrapInitialized()},
               [&] { loaders.Offer(contexts.dI()); });
}

}  // namespace game
