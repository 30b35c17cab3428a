/*
 * Answers questions about where the player is and makes the few changes that need more than one
 * component. The questions read the game flow and cope with a missing state. The fullscreen
 * functions share NextFullscreenSwitch, a moment before which SwitchFullScreen ignores the player.
 */
#include "gameflow/GameStates.h"

#include <random>

#include "contexts/GameFlow.h"
#include "engine/scene/Stage.h"

namespace game {

bool IsIn(GameFlowContext& gameFlow, GameState state) {
    return gameFlow.hasGameState() && gameFlow.gameState().State == state;
}

// Also true before the first state has been set.
bool IsNotIn(GameFlowContext& gameFlow, GameState state) { return !IsIn(gameFlow, state); }

bool IsIn(GameFlowContext& gameFlow, BackToChallengeState state) {
    return gameFlow.hasBackToChallengeFlow() && gameFlow.backToChallengeFlow().State == state;
}

bool IsNotIn(GameFlowContext& gameFlow, BackToChallengeState state) { return !IsIn(gameFlow, state); }

void ReturnToLobby(GameFlowContext& gameFlow) {
    // Set before the state changes, so that IsLobbyQuiet doesn't take the lobby for quiet on
    // arrival.
    gameFlow.isBackToLobbyInProgress(true);
    gameFlow.ReplaceGameState(GameState::Lobby);
}

bool IsLobbyExtended(GameState state) {
    return state == GameState::Lobby || state == GameState::Challenge || state == GameState::BlackJack;
}

bool IsInLobbyExtended(GameFlowContext& gameFlow) {
    return gameFlow.hasGameState() && IsLobbyExtended(gameFlow.gameState().State);
}

bool IsLobbyQuiet(GameFlowContext& gameFlow) {
    return IsIn(gameFlow, GameState::Lobby) && !gameFlow.isAppLaunchInProgress() &&
           !gameFlow.isBackToLobbyInProgress() && !gameFlow.hasStartLevel();
}

bool IsInGame(GameState state) { return state == GameState::Gameplay || state == GameState::BlackJack; }

// A level that is about to start counts already, before the state has changed.
bool HasSatDown(GameFlowContext& gameFlow) {
    return gameFlow.hasStartLevel() || (gameFlow.hasGameState() && IsInGame(gameFlow.gameState().State));
}

bool IsPreparingBoard(GameFlowContext& gameFlow) {
    return gameFlow.hasGameplayResourcesState() && gameFlow.gameplayResourcesState().State != ResourceState::Clean;
}

static float ShareOf(Graduate milestone) {
    switch (milestone) {
        case Graduate::Init: return 0;
        case Graduate::SignIn: return .36f;
        case Graduate::LoggedIn: return .67f;
        case Graduate::ConfigCatched: break;
    }
    return 1;
}

void ReplacePreloadedPercent(GameFlowContext& gameFlow, Graduate milestone) {
    static std::minstd_rand random{std::random_device()()};
    const float low = gameFlow.hasPreloadedPercent() ? gameFlow.preloadedPercent().Value : 0;
    // Draws a value between the present one and the milestone: from .2, LoggedIn gives something
    // from .2 to .67. The distribution needs its bounds in order, and minmax with a list returns
    // copies, not references to a temporary.
    const auto [from, to] = std::minmax({low, ShareOf(milestone)});
    gameFlow.ReplacePreloadedPercent(std::uniform_real_distribution(from, to)(random));
}

static void KeepScreenMode(GameFlowContext& gameFlow) {
    static constexpr double Cooldown = 1;
    gameFlow.ReplaceNextFullscreenSwitch(engine::Stage::current().clock().time() + Cooldown);
}

void SwitchFullScreen(GameFlowContext& gameFlow) {
    if (gameFlow.hasNextFullscreenSwitch() &&
        !engine::Stage::current().clock().isPast(gameFlow.nextFullscreenSwitch().Time))
        return;
    // Only a wish, the opposite of the recorded mode; RecordScreenMode notes the result when the
    // screen has changed.
    gameFlow.ReplaceControlFullscreen(!gameFlow.isFullscreenModeEnabled());
    KeepScreenMode(gameFlow);
}

void RecordScreenMode(GameFlowContext& gameFlow, bool isFullscreen) {
    // This is called in each frame. Without the early return the cooldown would be renewed each
    // time, and SwitchFullScreen would never get through.
    if (isFullscreen == gameFlow.isFullscreenModeEnabled()) return;
    gameFlow.isFullscreenModeEnabled(isFullscreen);
    KeepScreenMode(gameFlow);
}

}  // namespace game
