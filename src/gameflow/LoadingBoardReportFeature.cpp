/*
 * Gives a chosen board thirty seconds to arrive, then sends a report and shows the player a popup.
 * Setting the start level starts the timer, and progress in the download winds it back and takes
 * the popup away. Removing the start level, opening a pregame or matching popup, or moving to a
 * state outside the extended lobby cancels both. The rules share one named timer and the last
 * progress value, which the feature keeps.
 */
#include "app/Timers.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"

namespace game {

// Also the mark by which CloseReport tells this popup from other uses of ConnectionLost.
constexpr char Title[] = "SOMETHING WENT WRONG";

static void Report(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    ReportEvent(contexts.bI(), "Loading Board is too long", "",
                gameFlow.hasStartLevel() ? gameFlow.startLevel().LevelKey : "");
    // Without a popup entity the texts are skipped, but the report has already gone out.
    if (PopupEntity* popup = OpenPopup(contexts.popup(), PlatformPopup::ConnectionLost))
        popup->AddTextsInPopup("RELOAD", "Please check your internet connection and reload the Pipvale", Title);
}

static void CloseReport(PopupContext& popups) {
    const PopupEntity* popup = GetPopupEntity(popups, PlatformPopup::ConnectionLost);
    if (popup && popup->hasTextsInPopup() && popup->textsInPopup().TitleText == Title)
        ClosePopup(popups, PlatformPopup::ConnectionLost);
}

// The first progress that isn't exactly 1, so finished downloads are passed over: 1 and 0.4 give
// 0.4. It is 0 when there are none or all are finished.
static float LoadedPart(GameResourcesContext& resources) {
    for (const GameResourcesEntity& entity :
         resources.GetGroup(GameResourcesMatcher::BoardResourcesDownloadProgress()).entities())
        if (entity.boardResourcesDownloadProgress().Value != 1) return entity.boardResourcesDownloadProgress().Value;
    return 0;
}

/// Tells the player, and us, when a board doesn't arrive.
void LoadingBoardReportFeature(ecs::Feature& report, Contexts& contexts) {
    TimersContext& timers = contexts.timers();
    auto& loaded = report.Keep<float>();
    // Handlers take this by copy, because they run after the function has returned.
    const auto cancel = [&] {
        CancelTimer(timers, TimerName::LoadLevelReport);
        CloseReport(contexts.popup());
    };

    report.On("LoadingBoardReportStartTimerSystem", contexts.gameFlow(),
              {AddedOrRemoved(GameFlowMatcher::StartLevel())}, [&, cancel] {
                  // Runs for a removal too, which then only cancels; a new start level gets a
                  // fresh timer.
                  cancel();
                  if (contexts.gameFlow().hasStartLevel())
                      StartTimer(timers, TimerName::LoadLevelReport, TimeSpan::FromSeconds(30));
              });
    OnTimer(report, "LoadingBoardReportTimerCompletedSystem", contexts, TimerName::LoadLevelReport,
            [&] { Report(contexts); });
    // As long as something arrives, there is no reason to worry.
    report.On("LoadingBoardReportUpdateTimerSystem", contexts.gameResources(),
              {AddedOrRemoved(GameResourcesMatcher::BoardResourcesDownloadProgress())}, [&] {
                  const float now = LoadedPart(contexts.gameResources());
                  // Stores the new value and compares it with the old one in one step. Any
                  // difference counts as progress, also the fall from 0.9 to 0 when the last
                  // download finishes.
                  if (now == std::exchange(loaded, now)) return;
                  CloseReport(contexts.popup());
                  // Only a running timer is wound back; once it has completed, progress closes the
                  // popup but starts no new countdown.
                  TimersEntity* timer = GetTimerEntity(timers, TimerName::LoadLevelReport, TimerStatus::Running);
                  if (timer && timer->hasElapsedTime()) timer->ReplaceElapsedTime(TimeSpan());
              });
    report.On("LoadingBoardReportCancelWhenPopupOpenSystem", contexts.popup(), {PopupMatcher::PopupRequest()},
              [cancel](const PopupEntity& popup) {
                  const auto [alias, isShown] = popup.popupRequest();
                  // Requests with isShown false are ignored.
                  if (isShown && (IsPregamePopup(alias) || alias == MultiplayerPopup::Matching)) cancel();
              });
    report.On("LoadingBoardReportCancelWhenGameStateChangeSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()},
              [cancel](const GameFlowEntity& now) {
                  if (!IsLobbyExtended(now.gameState().State)) cancel();
              });
}

}  // namespace game
