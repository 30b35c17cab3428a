/*
 * Shows a downloaded picture behind the preloader and decides whether a new one has to be fetched
 * first. At the start Initialize() looks up the remembered address in the asset storage and puts
 * the picture up; once the game info is there, Execute() compares that address with the wanted one
 * and either downloads or moves on to GameState::Preloader. The preferences carry the switch and
 * the address from one start to the next, and the picture is dropped when PreloaderLoading is
 * removed.
 */
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/records/preloader/Config.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "resources/Downloads.h"
#include "resources/IAssetsStorage.h"
#include "resources/IResourceLoader.h"
#include "start/AppManagerUtils.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {
namespace {

using namespace PlayerPrefsEnum;

/// Goes on to the preloader at once, or when a new picture has been downloaded.
class CustomPreloaderSystem final : public ecs::ReactiveSystem<GameInfoEntity>, public ecs::InitializePhase {
public:
    explicit CustomPreloaderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::Initialized()}), _contexts(contexts) {}

    void Initialize() override {
        if (!isOn()) return;
        const std::string url = preferences().GetString(CustomPreloaderUrl);
        const engine::SpritePtr picture = url.empty() ? nullptr : storage().GetSprite(url);
        if (picture) return _contexts.gameResources().ReplacePreloaderBackground(picture);
        // An address kept without its picture would match config.Url in Execute(), and the picture
        // would not be downloaded again.
        preferences().DeleteKey(CustomPreloaderUrl);
        preferences().DeleteKey(CustomPreloaderDays);
    }

private:
    bool Filter(GameInfoEntity& entity) override {
        // The flag alone is not enough: in another state Execute() would pull the game back to the
        // preloader.
        return entity.isInitialized() && IsIn(_contexts.gameFlow(), GameState::CustomPreloader);
    }

    void Execute(const Entities&) override {
        const preloader::Config config{_contexts.dI().appUtils()->HostUrl() + "/art/backgrounds/late.png", 3};
        if (isOn() && preferences().GetString(CustomPreloaderUrl) != config.Url) return Download(config);
        _contexts.gameFlow().ReplaceGameState(GameState::Preloader);
    }

    void Download(const preloader::Config& config) {
        // Stored before the bytes arrive. If the download fails, the next Initialize() with the
        // feature on finds no picture for this address and deletes both keys, so that Execute()
        // tries again.
        preferences().SetString(CustomPreloaderUrl, config.Url);
        preferences().SetInt(CustomPreloaderDays, config.ValidFor);
        _contexts.gameResources().ReplacePreloaderBackgroundConfig(std::make_shared<preloader::Config>(config));
        const auto showProgress = [this](float share) { _contexts.gameFlow().ReplacePreloadedPercent(share); };
        _download = _contexts.dI().bytesLoader()->LoadFromUrl(config.Url, showProgress)(
            [this, url = config.Url](const std::vector<std::uint8_t>& bytes) { OnLoaded(bytes, url); },
            [this](std::exception_ptr failure) { OnFailed(failure); });
    }

    void OnLoaded(const std::vector<std::uint8_t>& bytes, const std::string& url) {
        storage().SaveAsset(bytes, url);
        // Once PreloaderLoading has been removed the config is gone too: a late picture is still
        // saved for the next start, but no longer shown.
        if (_contexts.gameResources().hasPreloaderBackgroundConfig())
            _contexts.gameResources().ReplacePreloaderBackground(ToSprite(url, {bytes.begin(), bytes.end()}));
    }

    void OnFailed(std::exception_ptr failure) {
        static const Logger logger(typeid(CustomPreloaderSystem));
        logger.Warning("Loading of custom preloader background failed: {0}", engine::WhatOf(failure));
        // Full although nothing came, so that whoever follows the percentage does not wait for a
        // picture.
        _contexts.gameFlow().ReplacePreloadedPercent(1);
    }

    // Anything but the exact text that the feature below writes counts as off.
    bool isOn() { return preferences().GetString(CustomPreloaderFeatureOn) == "True"; }
    IPlayerPrefsService& preferences() { return *_contexts.dI().playerPrefs(); }
    IAssetsStorage& storage() { return *_contexts.dI().assetsStorage(); }

    Contexts& _contexts;
    engine::Subscription _download;
};

}  // namespace

static void ForgetPicture(GameResourcesContext& resources) {
    // Either can be missing: a picture from storage comes without a config, and a failed download
    // can leave a config without a picture.
    if (resources.hasPreloaderBackground()) resources.RemovePreloaderBackground();
    if (resources.hasPreloaderBackgroundConfig()) resources.RemovePreloaderBackgroundConfig();
}

/// The server may have a picture of its own shown while the game starts. It is downloaded once and kept on the device.
void CustomPreloaderFeature(ecs::Feature& preloader, Contexts& contexts) {
    OnConfig(preloader, "StoreCustomPreloaderCMSFeatureSystem", contexts, [&](const ConfigSignature&) {
        // The configuration comes after the picture would have been needed: it decides for the next start.
        const bool isOn = IsCustomPreloaderFeatureOn(contexts.gameInfo());
        contexts.dI().playerPrefs()->SetString(CustomPreloaderFeatureOn, isOn ? "True" : "False");
    });
    preloader.Add<CustomPreloaderSystem>(contexts);
    preloader.On("RemoveCustomPreloaderBackgroundSpriteSystem", contexts.gameFlow(),
                 {Removed(GameFlowMatcher::PreloaderLoading())}, [&] { ForgetPicture(contexts.gameResources()); });
}

}  // namespace game
