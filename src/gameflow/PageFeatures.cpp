/*
 * Keeps the page around the game in step with it. One feature calls functions of the page when the
 * lobby is first reached, when the state is set and when the config first arrives. The other sets
 * the flag that blocks the page's top buttons; its two rules write the same flag, each from its
 * own source, so the one that ran last decides.
 */
#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Matching.h"
#include "ecs/Systems.h"
#include "gameflow/MatchingFlow.h"

namespace game {

/// Its name on the page; null for what the page needn't know of.
static const char* ViewOf(GameState state) {
    // The inner quotes are part of the text, so the argument is passed on as a quoted string.
    // BlackJack counts as the lobby here.
    switch (state) {
        case GameState::Lobby:
        case GameState::BlackJack: return "\"StateLobbyView\"";
        case GameState::Challenge: return "\"StateChallengeView\"";
        case GameState::Gameplay: return "\"OneOnOneStateGameView\"";
        default: return nullptr;
    }
}

/// Tells the page around the game how far it has come.
void NotifyJsForGameStatesFeature(ecs::Feature& notices, Contexts& contexts) {
    // Both flags are kept by the feature, because the handlers outlive this function.
    auto& isLobbyTold = notices.Keep<bool>();
    auto& isConfigTold = notices.Keep<bool>();
    const auto tell = [&](const char* function, const char* argument = "") {
        contexts.dI().application()->ExternalCall(function, argument);
    };

    notices.On("NotifyJsWhenLobbyLoadedSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()},
               [=, &isLobbyTold](const GameFlowEntity& now) {
                   // The flag is touched only in the lobby, so earlier states don't use up the one
                   // call.
                   if (now.gameState().State == GameState::Lobby && !std::exchange(isLobbyTold, true))
                       tell("page.backgammon.flashLoaded");
               });
    notices.On("NotifyJsWhenGameChangedState", contexts.gameFlow(), {GameFlowMatcher::GameState()},
               [=](const GameFlowEntity& now) {
                   // Tells again when the same state is set again; states without a view are
                   // passed over.
                   if (const char* view = ViewOf(now.gameState().State)) tell("page.backgammon.stateChanged", view);
               });
    notices.On("NotifyJsWhenConfigLoaded", contexts.gameInfo(), {GameInfoMatcher::Config()}, [=, &isConfigTold] {
        if (!std::exchange(isConfigTold, true)) tell("page.backgammon.clientConfigLoaded");
    });
}

/// While the player is on the way to a match or into the lobby, the page's buttons open nothing.
void HtmlTopBarFeature(ecs::Feature& topBar, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    MatchingContext& matching = contexts.matching();

    topBar.On("ControlTopPanelButtonsAvailabilityOnMatchingPopupSystem", matching,
              {MatchingMatcher::MatchingFlow(), Removed(MatchingMatcher::MatchingFlow())}, [&] {
                  // Blocked while a flow exists in any state but Active. The first check matters
                  // on removal: IsInState is false without a flow, so the buttons would otherwise
                  // stay blocked.
                  gameFlow.isBlockJsTopPanelButtons(matching.hasMatchingFlow() &&
                                                    !IsInState(matching, MatchingState::Active));
              });
    topBar.On("ControlTopPanelButtonsAvailabilityOnApplaunchFlowSystem", gameFlow,
              {GameFlowMatcher::AppLaunchInProgress(), Removed(GameFlowMatcher::AppLaunchInProgress())},
              [&] { gameFlow.isBlockJsTopPanelButtons(gameFlow.isAppLaunchInProgress()); });
}

}  // namespace game
