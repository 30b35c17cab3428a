/*
 * Builds two separate trees of systems, the main one and one for log reports. CreateSystems adds
 * the features in a fixed order, some as classes and some as rule functions, hands a few of them
 * callbacks into the frame loop, and at the end drops what the platform doesn't have.
 * CreateLogSystems supplies the function that sends a report. The caller owns the returned trees,
 * but their callbacks hold references to the contexts and the loop, which must therefore outlive
 * them.
 */
#include "app/RootFeatures.h"

#include "analytics/BIFeature.h"
#include "app/BuildSettings.h"
#include "app/CleanupFeature.h"
#include "app/EngineFeature.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "app/PlatformFeatures.h"
#include "app/TimersFeature.h"
#include "app/ViewFeature.h"
#include "app/start/AppStartFeature.h"
#include "backend/http/IRequestManager.h"
#include "backend/http/WebServiceFeature.h"
#include "backend/hubs/BackendFeature.h"
#include "backend/requests/ErrorReport.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/FrameLoop.h"
#include "gameinfo/DeviceInfoFeature.h"
#include "gameinfo/GameInfoFeatures.h"
#include "gameinfo/OpponentDataFeature.h"
#include "gameinfo/PlayerDataFeature.h"
#include "platform/mobile/MobileFeature.h"
#include "resources/ResourceLoadingFeature.h"
#include "resources/SoundFeature.h"
#include "util/LogFeatures.h"
#include "util/PerformanceMonitoringFeature.h"

namespace game {

// FeatureRules is a function type, so this declares functions, not variables. Their definitions
// are found by the linker, so a wrong name here shows only when linking.
FeatureRules TweenFeature, InputFeatures, LobbyFeatures, GameFlowFeature, LastMatchFeature, GameplayFeature,
    PopupFeature, FeaturedQueueFeature, InputFeature;

std::unique_ptr<ecs::Feature> CreateSystems(Contexts& contexts, engine::FrameLoop& loop) {
    auto systems = std::make_unique<ecs::Feature>();
    // The order is behaviour.
    systems->Add<ResourceLoadingFeature>(contexts);
    systems->Add<TimersFeature>(contexts);
    systems->Add(TweenFeature, contexts);
    // The loop may have no window, hence the check. The network state is passed as a function, so
    // that each call asks the application anew.
    systems->Add<DeviceInfoFeature>(contexts, loop.window() ? loop.window()->graphicsName() : "",
                                    [&contexts] { return contexts.dI().application()->GetNetworkState(); });
    systems->Add<GameInfoFeatures>(contexts);
    systems->Add(InputFeatures, contexts);
    systems->Add(LobbyFeatures, contexts);
    systems->Add(GameFlowFeature, contexts);
    systems->Add(LastMatchFeature, contexts);
    systems->Add(GameplayFeature, contexts);
    systems->Add(PopupFeature, contexts);
    systems->Add<BIFeature>(contexts);
    systems->Add<ViewFeature>(contexts);
    systems->Add<SoundFeature>(contexts);
    systems->Add<PlayerDataFeature>(contexts);
    systems->Add<OpponentDataFeature>(contexts);
    systems->Add<CleanupFeature>(contexts);
    systems->Add<EngineFeature>(contexts, [&loop](int value) { loop.framesPerSecond = value; });
    systems->Add<WebServiceFeature>(contexts);
    systems->Add<PerformanceMonitoringFeature>(contexts, loop.stage().clock());
    systems->Add<BackendFeature>(contexts);
    systems->Add(FeaturedQueueFeature, contexts);
    systems->Add<AppStartFeature>(contexts);
    systems->Add<MobileFeature>(contexts, [&loop] { loop.Stop(); });
    systems->Add(InputFeature, contexts);
    // This has to follow the last Add, since it removes only systems that are already in the tree.
    DisableNotSupportedByPlatformSystems(*systems, BuildSettings::IsMobilePlatform());
    return systems;
}

std::unique_ptr<ecs::Feature> CreateLogSystems(Contexts& contexts) {
    // The request manager is looked up at each send, not when the systems are created. The
    // report's sender learns only whether it worked: done gets false on failure, and the exception
    // is dropped.
    const auto send = [&contexts](const LogReport& report, std::function<void(bool isSent)> done) {
        contexts.dI()
            .requestManager()
            ->Send(MakeErrorReport(report, contexts, BuildSettings::GetUserDevice()))(
                [done](const auto&) { done(true); }, [done](std::exception_ptr) { done(false); })
            .Forget();
    };
    auto systems = std::make_unique<ecs::Feature>();
    systems->Add<LogFeatures>(contexts, send);
    return systems;
}

}  // namespace game
