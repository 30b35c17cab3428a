#include "app/Features.h"
#include "contexts/Featured.h"
#include "contexts/PlayerData.h"
#include "gameflow/OnGameState.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameinfo/OnConfig.h"

namespace game {

/// A way into the lobby, under way while its flag is up.
struct LobbyFlow {
    FlowType Type;
    bool (GameFlowContext::*isInProgress)();
    void (GameFlowContext::*setInProgress)(bool);
    const char *InitiateName, *CompleteName;
};

static void ShowQueueInLobby(ecs::Feature& feature, Contexts& contexts, const LobbyFlow& flow) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    FeaturedContext& featured = contexts.featured();

    OnGameState(feature, flow.InitiateName, contexts, GameState::Lobby, [&gameFlow, &featured, flow] {
        if ((gameFlow.*flow.isInProgress)()) featured.CreateEntity().AddFeaturedQueue(flow.Type);
    });
    feature.On(flow.CompleteName, featured, {FeaturedMatcher::OperationStatus()}, [&gameFlow, &featured, flow] {
        if (!(gameFlow.*flow.isInProgress)() || GetCurrentStepAlias(featured) != FeaturedQueueStepAlias::Finished)
            return;
        (gameFlow.*flow.setInProgress)(false);
        FinishFeaturedStep(featured);
    });
}

static void AppLaunchFeature(ecs::Feature& launch, Contexts& contexts) {
    OnConfig(launch, "InitALFSystem", contexts,
             [&](const ConfigSignature&) { contexts.gameFlow().isAppLaunchInProgress(true); });
    ShowQueueInLobby(launch, contexts,
                     {FlowType::AppLaunch, &GameFlowContext::isAppLaunchInProgress,
                      &GameFlowContext::isAppLaunchInProgress, "InitiateAlfFeaturedQueueSystem", "AlfCompleteSystem"});
    // The offer belongs to the launch.
    launch.On("CancelVaultLastChanceOnAlfCompleteSystem", contexts.gameFlow(),
              {Removed(GameFlowMatcher::AppLaunchInProgress())},
              [&] { contexts.playerData().isHasPendingVaultLastChance(false); });
}

static void BackToLobbyFeature(ecs::Feature& back, Contexts& contexts) {
    ShowQueueInLobby(
        back, contexts,
        {FlowType::BackToLobby, &GameFlowContext::isBackToLobbyInProgress, &GameFlowContext::isBackToLobbyInProgress,
         "InitiateBackToLobbyFeaturedQueueSystem", "BackToLobbyCompleteSystem"});
}

FeatureRules BackToChallengeFeature, EndMatchFlowFeature;

/// What happens around the lobby: after the launch, when the player comes back, and at the end of a match.
///
/// To bring the player back, raise isBackToLobbyInProgress and then set the state Lobby.
void ShowGameContextUpdateFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts,
                {AppLaunchFeature, BackToLobbyFeature, BackToChallengeFeature, EndMatchFlowFeature});
}

}  // namespace game
