/*
 * Builds the two sets of systems that the game runs: the main one from a fixed list of features,
 * and one for logs that reports errors to the server. Each feature is a function that puts its
 * rules into the ecs::Feature it is given, so this code only names and orders them. The log
 * systems get a callback that turns a report into a request and tells them whether it was sent.
 * Both sets keep using the contexts, and the caller owns what is returned.
 */
#include "start/RootFeatures.h"

#include "app/EngineServices.h"
#include "backend/http/IRequestManager.h"
#include "backend/requests/ErrorReport.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "diagnostics/LogFeatures.h"
#include "start/PlatformFeatures.h"

namespace game {

// FeatureRules is a function type, so this one statement declares functions that are defined
// elsewhere in the same namespace. A new feature needs its name here and in the list of
// CreateSystems; with a declaration alone it compiles but is not added there.
FeatureRules ResourceLoadingFeature, TimersFeature, TweenFeature, DeviceInfoFeature, GameInfoFeatures, InputFeatures,
    LobbyFeatures, GameFlowFeature, GameplayFeature, PopupFeature, InputFeature, LastMatchFeature, BIFeature,
    SocialFeatures, HighOrLowFeatures, SlotsFeature, MiniGamesFeature, BlackjackCasinoFeature, ViewFeature,
    SoundFeature, VirtualItemsFeature, VirtualItemsAssetBundlesFeature, QuestFeature, TimedQuestFeature,
    PlayerDataFeature, OpponentDataFeature, CheckerFeature, ChallengeFeature, ChatFeature, CleanupFeature,
    EngineFeature, WebServiceFeature, PerformanceMonitoringFeature, BackendFeature, BreakTheBoardToggleableFeature,
    AchievementsToggleableFeature, FeaturedQueueFeature, AppStartFeature, PushRewardsFeature, MinigameProgressFeature,
    LuckyHeistFeature, ExtraModuleTransitionFeature, TreasurePortalFeature, PurchasesFeature, MobileFeature,
    BackButtonFeature;

std::unique_ptr<ecs::Feature> CreateSystems(Contexts& contexts) {
    auto systems = std::make_unique<ecs::Feature>();
    // The place in this list is the place in the turn, so moving a line changes which system sees
    // a change first. InputFeature stands last here, though it is declared among the others.
    // OnMobile and InBrowser wrap a feature in a function of the same type and test the platform
    // when it is called: of MobileFeature and BackButtonFeature just one adds its rules.
    AddFeatures(*systems, contexts,
                {
                    ResourceLoadingFeature,
                    TimersFeature,
                    TweenFeature,
                    DeviceInfoFeature,
                    GameInfoFeatures,
                    InputFeatures,
                    LobbyFeatures,
                    GameFlowFeature,
                    LastMatchFeature,
                    GameplayFeature,
                    PopupFeature,
                    BIFeature,
                    SocialFeatures,
                    HighOrLowFeatures,
                    SlotsFeature,
                    MiniGamesFeature,
                    BlackjackCasinoFeature,
                    ViewFeature,
                    SoundFeature,
                    VirtualItemsFeature,
                    VirtualItemsAssetBundlesFeature,
                    QuestFeature,
                    TimedQuestFeature,
                    PlayerDataFeature,
                    OpponentDataFeature,
                    CheckerFeature,
                    ChallengeFeature,
                    ChatFeature,
                    CleanupFeature,
                    EngineFeature,
                    WebServiceFeature,
                    PerformanceMonitoringFeature,
                    BackendFeature,
                    BreakTheBoardToggleableFeature,
                    AchievementsToggleableFeature,
                    FeaturedQueueFeature,
                    AppStartFeature,
                    PushRewardsFeature,
                    MinigameProgressFeature,
                    LuckyHeistFeature,
                    ExtraModuleTransitionFeature,
                    TreasurePortalFeature,
                    PurchasesFeature,
                    OnMobile<MobileFeature>,
                    InBrowser<BackButtonFeature>,
                    InputFeature,
                });
    return systems;
}

std::unique_ptr<ecs::Feature> CreateLogSystems(Contexts& contexts) {
    // The contexts are held by reference and must outlive the systems that keep this callback. The
    // request manager is looked up anew for each report, not once when the systems are made.
    const auto send = [&contexts](const LogReport& report, std::function<void(bool isSent)> done) {
        // Both ways out call done, once with true and once with false, and the contents of the
        // answer or the exception are not used. Each callback holds its own copy of done, because
        // the answer may come after this call has returned.
        contexts.dI()
            .requestManager()
            ->Send(MakeErrorReport(report, contexts, BuildSettings::GetUserDevice()))(
                [done](const auto&) { done(true); }, [done](std::exception_ptr) { done(false); })
            .Forget();
    };
    auto systems = std::make_unique<ecs::Feature>();
    systems->Add(LogFeatures, contexts, send);
    return systems;
}

}  // namespace game
