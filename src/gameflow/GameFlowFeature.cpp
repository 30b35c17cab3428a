/*
 * Puts the features of the game flow into one ordered list and holds the small ones itself: the
 * clock, the first states, the block on playing again, the reload and the exit. They work together
 * through components on the game flow. The clock writes the time that others read, the start leads
 * from Initialising to SignIn, and a reload that the page can't do becomes the state ExitGame,
 * which closes everything and loads the splash scene.
 */
#include "app/EngineServices.h"
#include "app/Timers.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/AppStart.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Stage.h"
#include "gameflow/OnGameState.h"
#include "gameflow/SceneName.h"
#include "popups/PopupRequests.h"
#include "start/PlatformFeatures.h"
#include "util/Logger.h"

namespace game {

static double RealTime() { return engine::Stage::current().clock().realTime(); }

static void GameTimeFeature(ecs::Feature& time, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    time.AtStart("TimeTickExecuteSystem", [&] {
        gameFlow.ReplaceGameTime(0);
        gameFlow.ReplaceGameTimeMilliseconds(0);
        // The present time is the base for the first difference. If the game starts at 8 seconds
        // and the first frame comes at 8.25, the delta is .25 and not 8.25.
        gameFlow.ReplaceGameDeltaTime(0, static_cast<float>(RealTime()));
    });
    time.EachFrame("TimeTickExecuteSystem", [&] {
        const double now = RealTime();
        gameFlow.ReplaceGameTimeMilliseconds(static_cast<std::int64_t>(now * 1000));
        // Whoever follows GameTime is woken about once a second, not in each frame. From 5, a time
        // of 5.9 changes nothing and 6.3 gives 6; since the fraction is cut off, the next change
        // is due at 7 and no delay adds up.
        if (now - static_cast<double>(gameFlow.gameTime().Time) >= 1)
            gameFlow.ReplaceGameTime(static_cast<std::int64_t>(now));
        const auto seconds = static_cast<float>(now);
        // The old TimeSinceStartup is read before the call replaces it: after 8.5, a frame at 8.75
        // gives a delta of .25.
        gameFlow.ReplaceGameDeltaTime(seconds - gameFlow.gameDeltaTime().TimeSinceStartup, seconds);
    });
}

/// The first states, until the player signs in.
static void InitGameFlowFeature(ecs::Feature& start, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();

    start.AtStart("InitGameFlowSystem", [&] {
        Log().Debug("Initialize");
        gameFlow.ReplaceGameState(GameState::Initialising);
        gameFlow.ReplacePreloadedPercent(0);
    });
    // Signing in has to wait for ThirdPartyReady; other start states leave the game state as it
    // is.
    start.On("InitGameFlowSystem", contexts.appStart(), {AppStartMatcher::CurrentState()},
             [&](const AppStartEntity& start) {
                 if (start.currentState().Value == StartState::ThirdPartyReady)
                     gameFlow.ReplaceGameState(GameState::SignIn);
             });
}

/// Lets the player ask for another match again.
static void PlayAgainFeature(ecs::Feature& again, Contexts& contexts) {
    OnTimer(again, "CompleteEndGameTimerButtonBlockSystem", contexts, TimerName::PlayAgainFlowStartedDelay,
            [&] { contexts.gameFlow().isPlayAgainInitiated(false); });
}

static void ReloadApplicationFeature(ecs::Feature& reload, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    reload.On("ReloadApplicationSystem", gameFlow, {GameFlowMatcher::ReloadApplication()}, [&] {
        const bool isPageReloaded = contexts.dI().application()->ExternalCall("page.backgammon.reloadPage");
        // Without a page that can reload itself, the game starts over from within, through
        // ExitGameFeature.
        if (!isPageReloaded) gameFlow.ReplaceGameState(GameState::ExitGame);
    });
}

/// The game ends by starting over.
static void ExitGameFeature(ecs::Feature& exit, Contexts& contexts) {
    // Kept in the feature, because the delayed restart has to outlast the handler that sets it up.
    auto& restart = exit.Keep<engine::Subscription>();

    OnGameState(exit, "ExitGameSystem", contexts, GameState::ExitGame, [&] {
        Log().Debug("Execute");
        KillAllPopups(contexts.popup());
        contexts.gameInfo().isSrApiConnect(false);
        contexts.dI().signalRManager()->ApiDisconnect();
        // The splash scene comes half a second after the popups are closed and the connection is
        // given up.
        restart = engine::Stage::current().After(.5, [&] {
            ISceneManager& scenes = *contexts.dI().sceneManager();
            // Single and not Additive: the splash scene takes the place of what was loaded.
            scenes.LoadSceneAsync(SceneName::Splash, engine::SceneLoadMode::Single)([](const auto&) {}).Forget();
        });
    });
}

// Declares the functions that the list below needs; their signature is that of GameFlowFeature
// itself.
FeatureRules ParticlesFeature, FirstTimeUxFeature, SessionExpiredRethrowFeature, SignInFeature,
    GameplayResourcesFeature, SaveSettingsFeature, FullscreenFeature, RateUsFeature, StartLevelFeature,
    ShowGameContextUpdateFeature, OpenMiniGamesPopupFeature, OpenPendingCouponFeature, FlowActionsFeature,
    NotEnoughCoinsFeature, SessionExpiredFeature, IdleFeature, SwitchSessionFeature, ShowLevelUpFeature, JackpotFeature,
    ForceUpdateFeature, CollectMessageFeature, NetworkDisconnectFeature, LoadResourcesFeature, PreloadFirstBoardFeature,
    NotifyJsForGameStatesFeature, HtmlTopBarFeature;

/// Moves the game between its screens and runs what happens on the way. The order decides who sees a change in the same
/// frame.
void GameFlowFeature(ecs::Feature& features, Contexts& contexts) {
    // GameTimeFeature stands near the top, so the features after it read the time of this frame.
    // ReloadApplicationFeature comes before ExitGameFeature, which can then answer its change to
    // ExitGame without waiting for another frame. Keep such pairs in order when you add or move an
    // entry.
    AddFeatures(features, contexts,
                {
                    ParticlesFeature,
                    GameTimeFeature,
                    SessionExpiredRethrowFeature,
                    InitGameFlowFeature,
                    SignInFeature,
                    GameplayResourcesFeature,
                    SaveSettingsFeature,
                    FullscreenFeature,
                    RateUsFeature,
                    StartLevelFeature,
                    ShowGameContextUpdateFeature,
                    PlayAgainFeature,
                    InBrowser<NotifyJsForGameStatesFeature>,
                    HtmlTopBarFeature,
                    InBrowser<PreloadFirstBoardFeature>,
                    OpenMiniGamesPopupFeature,
                    OpenPendingCouponFeature,
                    FlowActionsFeature,
                    NotEnoughCoinsFeature,
                    SessionExpiredFeature,
                    ReloadApplicationFeature,
                    FirstTimeUxFeature,
                    IdleFeature,
                    SwitchSessionFeature,
                    ShowLevelUpFeature,
                    ExitGameFeature,
                    NetworkDisconnectFeature,
                    LoadResourcesFeature,
                    JackpotFeature,
                    ForceUpdateFeature,
                    CollectMessageFeature,
                });
}

}  // namespace game
