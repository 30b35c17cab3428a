/*
 * Takes the game through the preloader states while parts of the start load. A configuration marks
 * the loading as begun and fetches the lobby's pictures, and a change of the preloaded percent
 * starts a one-second wait. When it is over, the state moves from CustomPreloader to Preloader, or
 * the loading marks are destroyed. The systems here don't call each other: they meet in the
 * gameFlow, gameInfo and gameResources contexts.
 */
#include "app/preloader/PreloaderFeature.h"

#include "app/Features.h"
#include "app/preloader/CustomPreloaderFeature.h"
#include "backend/records/ConfigSignature.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "resources/IResourceLoader.h"

namespace game {
namespace {

/// Later configurations change a game that is open already.
class PreloadingStartSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        // One mark is enough, so a second configuration during the preloader adds none. In any
        // other state a configuration adds no mark either.
        if (IsIn(gameFlow, GameState::Preloader) && gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).count() == 0)
            gameFlow.CreateEntity().isPreloaderLoading(true);
    }
};

class LoadLobbyBackgroundSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    // The regular picture is the condition for both: without its address the special one isn't
    // loaded either. An empty SpecialUrl skips only its own download.
    void OnConfig(const ConfigSignature& config) override {
        if (!IsLobbyBackgroundFeatureOn(_contexts.gameInfo()) || config.Ftrs->LobbyBackground.RegularUrl.empty())
            return;
        // Downloads begun for an earlier configuration must not deliver after this, or an old
        // picture could replace a newer one.
        _pictures.End();
        Load(config.Ftrs->LobbyBackground.RegularUrl, LobbyBackgroundType::Regular);
        Load(config.Ftrs->LobbyBackground.SpecialUrl, LobbyBackgroundType::Special);
    }

    void Load(const std::string& url, LobbyBackgroundType type) {
        if (url.empty()) return;
        _pictures +=
            _contexts.dI().spriteLoader()->LoadFromUrl(url, {})([this, type](const engine::SpritePtr& picture) {
                // A null picture changes nothing, so an earlier one of that type stays in the
                // context.
                if (picture) Show(picture, type);
            });
    }

    // Keeps one entity for each background type: an entity of the same type gets the new picture,
    // and a new entity is made when there is none.
    void Show(const engine::SpritePtr& picture, LobbyBackgroundType type) {
        GameResourcesContext& resources = _contexts.gameResources();
        for (GameResourcesEntity& old : resources.GetGroup(GameResourcesMatcher::LobbyBackground()).entities())
            if (old.lobbyBackground().BackgroundType == type) return old.ReplaceLobbyBackground(type, picture);
        resources.CreateEntity().AddLobbyBackground(type, picture);
    }

    engine::Subscriptions _pictures;
};

/// The preloader's bar takes a second to reach a new value, and then the next part of the start may begin. It does so
/// too where there is no bar.
class FillPreloaderSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit FillPreloaderSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::PreloadedPercent()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities&) override {
        _filling = engine::Stage::current().After(1, [this] { OnFilled(); });
    }

    // Looks at the state as it is when the wait ends, not when it began. If the data for the next
    // step isn't there yet, nothing happens, and only another change of the percent leads here
    // again.
    void OnFilled() {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (IsIn(gameFlow, GameState::CustomPreloader) && _contexts.gameResources().hasPreloaderBackgroundConfig())
            gameFlow.ReplaceGameState(GameState::Preloader);
        else if (IsIn(gameFlow, GameState::Preloader) && _contexts.gameInfo().hasConfig())
            for (GameFlowEntity& loading : gameFlow.GetGroup(GameFlowMatcher::PreloaderLoading()).entities())
                loading.Destroy();
    }

    Contexts& _contexts;
    // Holds the latest wait: another percent within the second puts a new one in its place.
    engine::Subscription _filling;
};

}  // namespace

FeatureRules PreloadingCompleteFeature;

PreloaderFeature::PreloaderFeature(Contexts& contexts) {
    Add<PreloadingStartSystem>(contexts);
    Add<LoadLobbyBackgroundSystem>(contexts);
    Add(PreloadingCompleteFeature, contexts);
    Add<FillPreloaderSystem>(contexts);
    Add<CustomPreloaderFeature>(contexts);
}

}  // namespace game
