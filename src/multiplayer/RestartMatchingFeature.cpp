#include "app/Timers.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "gameflow/StartLevelFeature.h"
#include "gameinfo/LevelInfos.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/LevelResources.h"
#include "util/Logger.h"

namespace game {

static constexpr PopupAlias results[] = {MatchPopup::YouLost, MatchPopup::EndGameYouWon};

static void LimitSearch(Contexts& contexts) {
    if (!contexts.gameInfo().hasConfig() || IsTimerRunning(contexts.timers(), TimerName::MatchingTimeOut)) return;
    const auto config = contexts.gameInfo().config().Config;
    if (config->ExtraArgs && config->ExtraArgs->MatchingTimeOut > 0)
        StartTimer(contexts.timers(), TimerName::MatchingTimeOut,
                   TimeSpan::FromSeconds(config->ExtraArgs->MatchingTimeOut));
}

/// When the next board can't be had, the last result leads nowhere any more: from an empty table the player goes home.
static void LeaveWithoutNextBoard(Contexts& contexts) {
    const bool isTableEmpty = !LevelInfo(contexts.gameplay()) && !contexts.matching().hasMatchingFlow();
    if (contexts.gameFlow().hasStartLevel() || !isTableEmpty) return;
    CancelTimer(contexts.timers(), TimerName::MatchingTimeOut);
    contexts.increaseBet().isNewLevelPlayClicked(false);
    ClosePopup(contexts.popup(), MatchPopup::IncreaseBetPopup);
    for (const PopupAlias result : results) ClosePopup(contexts.popup(), result);
}

/// Waits until the search for the last opponent has ended.
static void RestartIfFree(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (!gameFlow.hasRestartMatching() || contexts.matching().hasMatchingFlow()) return;
    const std::string levelKey = gameFlow.restartMatching().LocationId;
    gameFlow.RemoveRestartMatching();
    for (GameplayEntity& entity : contexts.gameplay().entities()) entity.Destroy();
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), levelKey);
    if (!board) {
        Log().Error("level info entity with id {0} is missing!", levelKey);
        return LeaveWithoutNextBoard(contexts);
    }
    gameFlow.Put(StartLevelComponent{.LevelKey = levelKey, .IsAchievements = board->levelInfo().IsAchievements});
    gameFlow.ReplaceGameplayResourcesState(
        BoardResourcesAvailable(contexts.gameResources(), levelKey) ? ResourceState::Downloaded : ResourceState::Clean);
}

/// Searches again when the match before has been left (RestartMatching): on the same board or on another.
void RestartMatchingFeature(ecs::Feature& restart, Contexts& contexts) {
    // As long as a new opponent is on the way, the result of the last match offers nothing else.
    restart.On("StartMatchingTimeOutTimerSystem", contexts.gameFlow(), {GameFlowMatcher::RestartMatching()},
               [&] { LimitSearch(contexts); });
    OnTimer(restart, "TimeOutMatchingEndGamePopupUpdateSystem", contexts, TimerName::MatchingTimeOut, [&] {
        Log().Error("Rematch time out exception!");
        for (const PopupAlias result : results)
            if (IsShowingNowOrPending(contexts.popup(), result))
                return GetPopupEntity(contexts.popup(), result)->isPopupUpdated(true);
    });
    restart.EachFrame("RestartMatchingSystem", [&] { RestartIfFree(contexts); });
    restart.On("LeaveWithoutNextBoardSystem", contexts.gameFlow(), {Removed(GameFlowMatcher::StartLevel())},
               [&] { LeaveWithoutNextBoard(contexts); });
    // The result of the last match stays until the next board is there.
    OnBoardLoaded(restart, "CloseEndgamePopupWhenRestartMatchingSystem", contexts, [&] {
        if (!contexts.gameFlow().hasStartLevel()) return;
        for (const PopupAlias result : results) ClosePopup(contexts.popup(), result);
    });
}

}  // namespace game
