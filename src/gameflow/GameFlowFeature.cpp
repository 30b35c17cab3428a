#include "gameflow/GameFlowFeature.h"

#include "app/AbstractListenerSystem.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "backend/http/NetworkFeatures.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/AppStart.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Timers.h"
#include "engine/scene/Stage.h"
#include "gameflow/FullscreenFeature.h"
#include "gameflow/GameStates.h"
#include "gameflow/IdleFeature.h"
#include "gameflow/NotEnoughCoinsSystem.h"
#include "gameflow/PlayBoardActionSystem.h"
#include "gameflow/PreloadFirstBoardForNewUserSystem.h"
#include "gameflow/SceneName.h"
#include "gameflow/SessionSystems.h"
#include "gameflow/ShowGameContextUpdateFeature.h"
#include "gameflow/SoundSettings.h"
#include "gameflow/StartLevelFeature.h"
#include "gameflow/aftermatch/ShowLevelUpFeature.h"
#include "platform/login/SignInFeature.h"
#include "popups/PopupRequests.h"
#include "resources/LoadResourcesFeature.h"
#include "ui/IAbstractListener.h"
#include "ui/particles/ParticlesFeature.h"
#include "util/Logger.h"

namespace game {
namespace {

double RealTime() { return engine::Stage::current().clock().realTime(); }

class TimeTickExecuteSystem final : public ecs::System, public ecs::InitializePhase, public ecs::ExecutePhase {
public:
    explicit TimeTickExecuteSystem(Contexts& contexts) : _gameFlow(contexts.gameFlow()) {}

    void Initialize() override {
        _gameFlow.ReplaceGameTime(0);
        _gameFlow.ReplaceGameTimeMilliseconds(0);
        _gameFlow.ReplaceGameDeltaTime(0, static_cast<float>(RealTime()));
    }

    void Execute() override {
        const double now = RealTime();
        _gameFlow.ReplaceGameTimeMilliseconds(static_cast<std::int64_t>(now * 1000));
        if (now - static_cast<double>(_gameFlow.gameTime().Time) >= 1)
            _gameFlow.ReplaceGameTime(static_cast<std::int64_t>(now));
        const auto seconds = static_cast<float>(now);
        _gameFlow.ReplaceGameDeltaTime(seconds - _gameFlow.gameDeltaTime().TimeSinceStartup, seconds);
    }

private:
    GameFlowContext& _gameFlow;
};

class InitGameFlowSystem final : public ecs::ReactiveSystem<AppStartEntity>, public ecs::InitializePhase {
public:
    explicit InitGameFlowSystem(Contexts& contexts)
        : ReactiveSystem(contexts.appStart(), {AppStartMatcher::CurrentState()}), _contexts(contexts) {}

    void Initialize() override {
        static const Logger logger(typeid(InitGameFlowSystem));
        logger.Debug("Initialize");
        _contexts.gameFlow().ReplaceGameState(GameState::Initialising);
        _contexts.gameFlow().ReplacePreloadedPercent(0);
    }

private:
    bool Filter(AppStartEntity&) override {
        AppStartContext& appStart = _contexts.appStart();
        return appStart.hasCurrentState() && appStart.currentState().Value == StartState::ThirdPartyReady;
    }

    void Execute(const Entities&) override { _contexts.gameFlow().ReplaceGameState(GameState::SignIn); }

    Contexts& _contexts;
};

/// Lets the player ask for another match again.
class CompleteEndGameTimerButtonBlockSystem final : public TimerCompletedSystem {
public:
    explicit CompleteEndGameTimerButtonBlockSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::PlayAgainFlowStartedDelay) {}

private:
    void OnCompleted() override { _contexts.gameFlow().isPlayAgainInitiated(false); }
};

class ReloadApplicationSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ReloadApplicationSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::ReloadApplication()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity& entity) override { return entity.isReloadApplication(); }
    void Execute(const Entities&) override { _gameFlow.ReplaceGameState(GameState::ExitGame); }

    GameFlowContext& _gameFlow;
};

class ExitGameSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ExitGameSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return IsIn(_contexts.gameFlow(), GameState::ExitGame); }

    void Execute(const Entities&) override {
        static const Logger logger(typeid(ExitGameSystem));
        logger.Debug("Execute");
        KillAllPopups(_contexts.popup());
        _contexts.gameInfo().isSrApiConnect(false);
        _contexts.dI().signalRManager()->ApiDisconnect();
        _restart = engine::Stage::current().After(.5, [this] {
            ISceneManager& scenes = *_contexts.dI().sceneManager();
            scenes.LoadSceneAsync(SceneName::Splash, engine::SceneLoadMode::Single)([](const auto&) {}).Forget();
        });
    }

    Contexts& _contexts;
    engine::Subscription _restart;
};

/// Tells the listeners of a kind each time the component is set.
template <class TGet, class TGetListener>
std::unique_ptr<ecs::System> Notify(Contexts& contexts, const ecs::MatcherOf<GameFlowEntity>& component, TGet get,
                                    const ecs::MatcherOf<EventHandlersEntity>& listeners, TGetListener getListener) {
    const auto notify = [get, getListener, component](EventHandlersEntity& listener, GameFlowEntity& source) {
        if (component.Matches(source)) (listener.*getListener)().Listener->Updated((source.*get)());
    };
    return std::make_unique<AbstractListenerSystem<GameFlowEntity>>(contexts.gameFlow(), component,
                                                                    contexts.eventHandlers(), listeners, notify);
}

}  // namespace

FeatureRules FirstTimeUxFeature;

GameFlowFeature::GameFlowFeature(Contexts& contexts) {
    // The order is behaviour.
    Add<ParticlesFeature>(contexts);
    Add<TimeTickExecuteSystem>(contexts);
    Add<SessionExpiredRethrowOnGameStateChangedSystem>(contexts);
    Add<InitGameFlowSystem>(contexts);
    Add<SignInFeature>(contexts);
    Add<GameplayResourcesFeature>(contexts);
    Add<SaveSettingsToBackendSystem>(contexts);
    Add<FullscreenFeature>(contexts);
    Add(Notify(contexts, GameFlowMatcher::GameState(), &GameFlowEntity::gameState,
               EventHandlersMatcher::GameStateListeners(), &EventHandlersEntity::gameStateListeners));
    Add(Notify(contexts, GameFlowMatcher::GameSettings(), &GameFlowEntity::gameSettings,
               EventHandlersMatcher::GameSettingsListener(), &EventHandlersEntity::gameSettingsListener));
    Add(Notify(contexts, GameFlowMatcher::SoundSettings(), &GameFlowEntity::soundSettings,
               EventHandlersMatcher::SoundSettingsListener(), &EventHandlersEntity::soundSettingsListener));
    Add<StartLevelFeature>(contexts);
    Add<ShowGameContextUpdateFeature>(contexts);
    Add<CompleteEndGameTimerButtonBlockSystem>(contexts);
    Add<PreloadFirstBoardForNewUserSystem>(contexts);
    Add(Notify(contexts, GameFlowMatcher::SwitchMiniGame(), &GameFlowEntity::switchMiniGame,
               EventHandlersMatcher::SwitchMiniGameListener(), &EventHandlersEntity::switchMiniGameListener));
    Add<PlayBoardActionSystem>(contexts);
    Add<NotEnoughCoinsSystem>(contexts);
    Add<HandleSessionExpiredSystem>(contexts);
    Add<ReloadApplicationSystem>(contexts);
    Add(FirstTimeUxFeature, contexts);
    Add<IdleFeature>(contexts);
    Add<SwitchSessionEventSystem>(contexts);
    Add<ShowLevelUpFeature>(contexts);
    Add<ExitGameSystem>(contexts);
    Add<NetworkDisconnectFeature>(contexts);
    Add<LoadResourcesFeature>(contexts);
}

}  // namespace game
