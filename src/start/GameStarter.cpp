/*
 * Assembles the game for one main scene and takes it apart again. Prepare() builds the services
 * and puts their addresses into the contexts, OnStarted() creates the systems, and Run() gives
 * both sets of systems one turn per call. The start of a pause and the quit bypass Run() for one
 * last turn, in which the systems can react before the game rests. OnDestroyed() undoes all this
 * in an order that leaves no address pointing at a service that has gone.
 */
#include "start/GameStarter.h"

#include "analytics/ads/PracticeAds.h"
#include "app/EngineServices.h"
#include "backend/http/RequestManager.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/Ads.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "engine/FrameLoop.h"
#include "engine/scene/Fields.h"
#include "platform/identity/PracticeAccounts.h"
#include "platform/login/LoginService.h"
#include "platform/mobile/PracticeAttribution.h"
#include "platform/notifications/PracticeNotifications.h"
#include "platform/page/JsActionsCatcher.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "resources/ISoundManager.h"
#include "resources/MobileAssetStorage.h"
#include "start/AppManagerUtils.h"
#include "start/BootstrapService.h"
#include "start/RootFeatures.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass GameStarter::type = engine::Describe<GameStarter>("GameStarter");

static const Logger logger(typeid(GameStarter));

/// Those that live as long as the main scene.
struct GameStarter::Services {
    Services(Contexts& contexts, const Ground& ground)
        : engine(contexts, ground.preferences, &ground.loop, ground.dataFolder),
          webRequestCore(contexts),
          requestManager(contexts, webRequestCore, ground.appUtils.HostUrl()),
          signalrManager(ground.appUtils.HostUrl()),
          assetStorage(ground.dataFolder),
          gdprService(contexts),
          loginService(contexts),
          facebook(contexts, LoginType::Facebook),
          google(contexts, LoginType::GoogleGameServices),
          apple(contexts, LoginType::AppleSignIn),
          facebookService(contexts, facebook),
          googleGameService(contexts, google),
          appleService(contexts, apple),
          notifications(contexts),
          attribution(contexts),
          ads(contexts),
          jsActionsCatcher(contexts),
          bootstrapService(contexts, ground.appUtils) {
        // The contexts are given bare addresses of the members, so this object must stay where it
        // is until Contexts::Reset() has run.
        DIContext& dI = contexts.dI();
        dI.ReplaceAppUtilsHolder(&ground.appUtils);
        dI.ReplaceRequestManagerHolder(&requestManager);
        dI.ReplaceSignalRManagerHolder(&signalrManager);
        dI.ReplaceAssetsStorageHolder(&assetStorage);
        PluginsContext& plugins = contexts.plugins();
        plugins.ReplaceGdprServiceHolder(&gdprService);
        plugins.ReplaceLoginServiceHolder(&loginService);
        plugins.ReplaceFacebookServiceHolder(&facebookService);
        plugins.ReplaceGoogleGameServiceHolder(&googleGameService);
        plugins.ReplaceAppleServiceHolder(&appleService);
        plugins.ReplaceNotificationServiceHolder(&notifications);
        plugins.ReplaceAttributionServiceHolder(&attribution);
        plugins.ReplaceBootstrapServiceHolder(&bootstrapService);
        contexts.ads().ReplaceAdsService(&ads);
    }

    // Members are built in this order, whatever the list above says: webRequestCore must precede
    // requestManager, and the three accounts the services that take them. They are destroyed in
    // reverse, for the same reason.
    EngineServices engine;
    WebRequestCore webRequestCore;
    RequestManager requestManager;
    SignalrManager signalrManager;
    MobileAssetStorage assetStorage;
    GdprService gdprService;
    LoginService loginService;
    PracticeAccounts facebook, google, apple;
    FacebookService facebookService;
    GoogleGameService googleGameService;
    AppleService appleService;
    PracticeNotifications notifications;
    PracticeAttribution attribution;
    PracticeAds ads;
    JsActionsCatcher jsActionsCatcher;
    BootstrapService bootstrapService;
};

GameStarter::GameStarter() : _contexts(Contexts::sharedInstance()) {}

GameStarter::~GameStarter() = default;

void GameStarter::Prepare(const Ground& ground) {
    _services = std::make_unique<Services>(_contexts, ground);
    _contexts.dI().ReplaceSoundManagerHolder(object().GetComponent<ISoundManager>());
}

/// Runs both, whatever becomes of the first, whose failure is passed on.
template <class TFirst, class TSecond>
static void RunBoth(TFirst first, TSecond second) {
    // Keeps the first failure while second() runs. If second() throws as well, its exception
    // leaves at once and the kept one is lost.
    std::exception_ptr failure;
    try {
        first();
    } catch (...) {
        failure = std::current_exception();
    }
    second();
    if (failure) std::rethrow_exception(failure);
}

void GameStarter::OnStarted() {
    _systems = CreateSystems(_contexts);
    _logSystems = CreateLogSystems(_contexts);
    // `_systems` is already set, so even after a failed Initialize() OnDestroyed() takes the
    // systems apart.
    RunBoth([this] { _systems->Initialize(); }, [this] { _logSystems->Initialize(); });
}

void GameStarter::Run() {
    if (_systems && !_isPaused && !_isQuitting) UpdateSystems();
}

void GameStarter::UpdateSystems() {
    // If the game's Execute() throws, its Cleanup(), the log's Execute() and the log's Cleanup()
    // still run, and then the exception goes to the caller.
    const auto update = [](ecs::Feature& systems) { RunBoth([&] { systems.Execute(); }, [&] { systems.Cleanup(); }); };
    RunBoth([&] { update(*_systems); }, [&] { update(*_logSystems); });
}

static std::int64_t RealSeconds() { return static_cast<std::int64_t>(engine::Stage::current().clock().realTime()); }

/// The systems hear of a pause at once, and of its end with the next frame.
void GameStarter::OnApplicationPause(bool paused) {
    logger.Debug("GameStarter.OnApplicationPause: {0}; Time: {1}", paused, RealSeconds());
    // A pause that is passed over here leaves `_isPaused` false, so the end that belongs to it is
    // passed over as well.
    if (paused == _isPaused || !_contexts.gameInfo().isInitialized() || !_contexts.gameFlow().hasGameTime()) return;
    _isPaused = paused;
    InputContext& input = _contexts.input();
    if (paused) {
        InputEntity& pause = input.CreateEntity();
        pause.AddApplicationPause(true, RealSeconds(), 0);
        // The entity has to last until the pause ends, when the loop below looks for it.
        pause.isDontDestroy(true);
        // Called directly, because Run() already refuses while `_isPaused` is set.
        UpdateSystems();
        return;
    }
    for (InputEntity& pause : input.GetGroup(InputMatcher::ApplicationPause()).entities()) {
        // Pauses that are already over keep their times. One begun at 100 and ended at 160 goes
        // from (true, 100, 0) to (false, 100, 160).
        if (!pause.applicationPause().Value) continue;
        pause.ReplaceApplicationPause(false, pause.applicationPause().TimeIn, RealSeconds());
        pause.isDontDestroy(false);
    }
}

void GameStarter::OnApplicationQuit() {
    // Set before the test, so Run() stops even when there is nobody to tell.
    _isQuitting = true;
    if (!_systems || !_contexts.gameInfo().isInitialized()) return;
    logger.Debug("GameStarter.OnApplicationQuit() Time: {0} ", RealSeconds());
    _contexts.input().CreateEntity().isApplicationQuit(true);
    UpdateSystems();
}

static void TakeApart(ecs::Feature& systems) {
    systems.TearDown();
    systems.Deactivate();
    systems.Clear();
}

/// Whatever fails, the next start finds nothing of this one.
void GameStarter::OnDestroyed() {
    const auto clear = [this] {
        _systems.reset();
        _logSystems.reset();
        // Has its place between the two: the systems that use the contexts have gone, and the
        // services that the contexts point at are still alive.
        _contexts.Reset();
        _services.reset();
        logger.Debug("GameStarter.OnDestroy!");
    };
    // Without systems there may still be services from Prepare(), and they have to go too.
    if (!_systems) return clear();
    // Nested so that the log's systems and then clear() get their turn whichever step before them
    // fails.
    RunBoth([this] { TakeApart(*_systems); }, [&] { RunBoth([this] { TakeApart(*_logSystems); }, clear); });
}

}  // namespace game
