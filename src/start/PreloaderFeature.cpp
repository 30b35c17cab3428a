#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "resources/IResourceLoader.h"

namespace game {

static void ShowLobbyBackground(const engine::SpritePtr& picture, LobbyBackgroundType type,
                                GameResourcesContext& resources) {
    for (GameResourcesEntity& old : resources.GetGroup(GameResourcesMatcher::LobbyBackground()).entities())
        if (old.lobbyBackground().BackgroundType == type) return old.ReplaceLobbyBackground(type, picture);
    resources.CreateEntity().AddLobbyBackground(type, picture);
}

static engine::Subscription LoadLobbyBackground(const std::string& url, LobbyBackgroundType type, Contexts& contexts) {
    if (url.empty()) return {};
    return contexts.dI().spriteLoader()->LoadFromUrl(url, {})([&contexts, type](const engine::SpritePtr& picture) {
        if (picture) ShowLobbyBackground(picture, type, contexts.gameResources());
    });
}

static void OnFilled(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (IsIn(gameFlow, GameState::CustomPreloader) && contexts.gameResources().hasPreloaderBackgroundConfig())
        gameFlow.ReplaceGameState(GameState::Preloader);
}

FeatureRules PreloadingCompleteFeature, CustomPreloaderFeature;

/// From the server's configuration until the lobby opens.
void PreloaderFeature(ecs::Feature& preloader, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    auto& pictures = preloader.Keep<engine::Subscriptions>();
    auto& filling = preloader.Keep<engine::Subscription>();

    OnConfig(preloader, "PreloadingStartSystem", contexts, [&](const ConfigSignature&) {
        // Later configurations change a game that is open already.
        if (IsIn(gameFlow, GameState::Preloader) && gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).count() == 0)
            gameFlow.CreateEntity().isPreloaderLoading(true);
    });
    OnConfig(preloader, "LoadLobbyBackgroundSystem", contexts, [&](const ConfigSignature& config) {
        if (!IsLobbyBackgroundFeatureOn(contexts.gameInfo())) return;
        const auto& background = config.Ftrs->LobbyBackground;
        if (background.RegularUrl.empty()) return;
        pictures.End();
        pictures += LoadLobbyBackground(background.RegularUrl, LobbyBackgroundType::Regular, contexts);
        pictures += LoadLobbyBackground(background.SpecialUrl, LobbyBackgroundType::Special, contexts);
    });
    // The bar fills while the lobby gets ready: nobody waits for one after the other.
    preloader.On("CompletePreloaderLoadingOnGameSettingsSystem", gameFlow, {GameFlowMatcher::GameSettings()}, [&] {
        for (GameFlowEntity& loading : gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).entities())
            loading.Destroy();
    });
    preloader.Add(PreloadingCompleteFeature, contexts);
    // The preloader's bar takes a second to show how much of the server's picture is there, and then the next part of
    // the start may begin. It does so too where there is no bar.
    preloader.On("FillPreloaderSystem", gameFlow, {GameFlowMatcher::PreloadedPercent()},
                 [&] { filling = engine::Stage::current().After(1, [&] { OnFilled(contexts); }); });
    preloader.Add(CustomPreloaderFeature, contexts);
}

}  // namespace game
