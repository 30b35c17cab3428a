#include "app/BuildSettings.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Purchases.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameinfo/FeatureSwitches.h"
#include "util/Logger.h"

namespace game {

static void EndSessionIfIdle(Contexts& contexts, float seconds) {
    if (!IsIdleTimeFeatureOn(contexts.gameInfo()) || contexts.gameFlow().hasSessionExpired()) return;
    if (seconds < static_cast<float>(FindFeatures(contexts.gameInfo())->Idletime.Minutes) * 60) return;
    Log().Warning("Session expire by idle time");
    contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::IdleTime);
}

/// On Android the game starts anew after two minutes in the background, unless a purchase or a login took the player
/// there.
static void StartAnewAfterSleep(GameFlowContext& gameFlow, const ApplicationPauseComponent& pause) {
    if (BuildSettings::CurrentPlatform() != BuildPlatform::Android || pause.Value) return;
    if (pause.TimeOut - pause.TimeIn >= ApplicationPauseComponent::SleepTimeLimit && !gameFlow.isApplicationHovered())
        gameFlow.ReplaceGameState(GameState::ExitGame);
}

/// Ends the session of a player who hasn't touched anything for as long as the server allows, and notices when a store
/// or a login window covers the game.
void IdleFeature(ecs::Feature& idle, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    idle.EachFrame("IdleTickExecuteSystem", [&] {
        const float seconds = gameInfo.hasIdleTime() ? gameInfo.idleTime().Time : 0;
        gameInfo.ReplaceIdleTime(seconds + engine::Stage::current().clock().deltaTime());
    });
    idle.On("IdleAnyInputHandleSystem", contexts.input(), {InputMatcher::InputEvent()},
            [&] { gameInfo.ReplaceIdleTime(0); });
    idle.On("IdleHandleTimeSystem", gameInfo, {GameInfoMatcher::IdleTime()},
            [&](const GameInfoEntity& time) { EndSessionIfIdle(contexts, time.idleTime().Time); });
    idle.On("AppSleepHandlerSystem", contexts.input(), {InputMatcher::ApplicationPause()},
            [&](const InputEntity& entity) { StartAnewAfterSleep(contexts.gameFlow(), entity.applicationPause()); });
    idle.On("DetectStartPurchaseSystem", gameInfo, {GameInfoMatcher::SendPurchaseRequest()},
            [&] { gameInfo.isPurchaseCallInProgress(true); });
    // A purchase that failed leaves a product too.
    idle.On("DetectEndPurchaseSystem", contexts.purchases(), {PurchasesMatcher::PurchasedProduct()},
            [&] { gameInfo.isPurchaseCallInProgress(false); });
    idle.On("DetectIfAppHoveredSystem", gameInfo,
            {AddedOrRemoved(GameInfoMatcher::PurchaseCallInProgress()),
             AddedOrRemoved(GameInfoMatcher::FBCallInProgress())},
            [&] {
                contexts.gameFlow().isApplicationHovered(gameInfo.isPurchaseCallInProgress() ||
                                                         gameInfo.isFBCallInProgress());
            });
}

}  // namespace game
