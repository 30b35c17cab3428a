#include "gameinfo/GameConfigFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "backend/records/Settings.h"
#include "backend/requests/GetConfigRequest.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

class GameConfigSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit GameConfigSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && entity.gameState().State == GameState::Preloader &&
               _contexts.gameInfo().isInitialized();
    }

    void Execute(const Entities&) override {
        const auto onAnswer = [this](const Request<GetConfigRequest>& answered) {
            OnConfigReceive(answered.Response.Config, answered.Response.CustomInitInfo);
        };
        const auto onFailure = [this](std::exception_ptr) { OnNothingReceived(); };
        _answer = _contexts.dI().requestManager()->Send(GetConfigRequest())(onAnswer, onFailure);
    }

    void OnNothingReceived() {
        if (!_contexts.gameFlow().hasSessionExpired()) ShowNoInternetPopup(_contexts.popup(), *this);
    }

    void OnConfigReceive(const std::shared_ptr<ConfigSignature>& config,
                         const std::shared_ptr<CustomInitInfo>& customInfo) {
        static const Logger logger(typeid(GameConfigSystem));
        logger.Debug("OnConfigReceive: {0}", config != nullptr);
        // Without a board there is nothing to play.
        if (!config || config->Levels.empty()) return OnNothingReceived();
        _contexts.gameFlow().ReplacePreloadedPercent(1);
        _contexts.gameInfo().ReplaceConfig(config);
        if (customInfo) _contexts.gameInfo().ReplaceCustomInitInfo(customInfo);
        _contexts.gameResources().ReplaceGameplayNecessariesPopups(
            {PopupAlias::QuestProgress, PopupAlias::VaultProgress, PopupAlias::TimedQuestProgress});
    }

    Contexts& _contexts;
    engine::Subscription _answer;
};

class GameConfigReceiveSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override {
        const Settings settings = config.Settings ? *config.Settings : Settings();
        _contexts.gameFlow().ReplaceSoundSettings(settings.MusicEnabled, settings.SoundsEnabled);
        _contexts.gameFlow().ReplaceGameSettings(false);

        GameInfoContext& gameInfo = _contexts.gameInfo();
        gameInfo.isMiniGamesUnlocked(config.MiniGamesPopup && config.MiniGamesPopup->Enabled);
        const bool hasMiniGame = IsHolMinigameFeatureOn(gameInfo) || IsBlackjackMinigameFeatureOn(gameInfo) ||
                                 IsSlotsMinigameFeatureOn(gameInfo) || IsRouletteMinigameFeatureOn(gameInfo);
        gameInfo.isMiniGamesFeatureEnabled(IsMinigamesFeatureOn(gameInfo) && hasMiniGame);
        gameInfo.isSpecialBoardsEnabled(IsSpecialBoardsFeatureOn(gameInfo) &&
                                        std::ranges::any_of(config.Levels, &Level::IsSpecial));
    }
};

}  // namespace

GameConfigFeature::GameConfigFeature(Contexts& contexts) {
    Add<GameConfigSystem>(contexts);
    Add<GameConfigReceiveSystem>(contexts);
}

}  // namespace game
