#include "resources/ResourceLoadingFeature.h"

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "engine/audio/SoundClip.h"
#include "resources/AssetBundleLoader.h"
#include "resources/ResourceLoader.h"
#include "resources/SpriteAtlas.h"
#include "util/Enum.h"

namespace game {
namespace {

engine::SoundClipPtr ToSound(const std::string& url, const std::string& file) {
    return std::make_shared<engine::SoundClip>(url, file);
}

std::vector<std::uint8_t> ToBytes(const std::string&, const std::string& file) { return {file.begin(), file.end()}; }

class InitResourceLoaderSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit InitResourceLoaderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::BootstrapInitialized()}),
          _dI(contexts.dI()),
          _downloads(contexts) {}

private:
    bool Filter(PluginsEntity&) override { return true; }

    void Execute(const Entities&) override {
        const std::string root = _dI.playerPrefs()->GetString("assetBundle_url_key");
        _bundles =
            std::make_unique<AssetBundleLoader>(_downloads, root + '/' + ToText(BuildSettings::CurrentPlatform()),
                                                _dI.application()->dataPath() + "/bundles");
        _dI.ReplaceSpriteLoaderHolder(&_sprites);
        _dI.ReplaceSoundLoaderHolder(&_sounds);
        _dI.ReplaceBytesLoaderHolder(&_bytes);
        _dI.ReplaceSpriteAtlasLoaderHolder(&_atlases);
        _dI.ReplaceAssetBundleLoaderHolder(_bundles.get());
    }

    DIContext& _dI;
    Downloads _downloads;
    ResourceLoader<engine::SpritePtr> _sprites{_downloads, ToSprite, PackedPicture};
    ResourceLoader<engine::SoundClipPtr> _sounds{_downloads, ToSound};
    ResourceLoader<std::vector<std::uint8_t>> _bytes{_downloads, ToBytes};
    ResourceLoader<std::map<std::string, engine::SpritePtr>> _atlases{_downloads, LoadSpritesFromAtlas};
    std::unique_ptr<AssetBundleLoader> _bundles;
};

}  // namespace

ResourceLoadingFeature::ResourceLoadingFeature(Contexts& contexts) { Add<InitResourceLoaderSystem>(contexts); }

}  // namespace game
