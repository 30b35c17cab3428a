#include "gameflow/LoadingBoardReportFeature.h"

#include "analytics/BIEventNameEnum.h"
#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameflow/GameStates.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class LoadingBoardReportStartTimerSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit LoadingBoardReportStartTimerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {AddedOrRemoved(GameFlowMatcher::StartLevel())}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        CancelTimer(_contexts.timers(), TimerName::LoadLevelReport);
        if (_contexts.gameFlow().hasStartLevel())
            StartTimer(_contexts.timers(), TimerName::LoadLevelReport, TimeSpan::FromSeconds(30));
    }

    Contexts& _contexts;
};

class LoadingBoardReportTimerCompletedSystem final : public TimerCompletedSystem {
public:
    explicit LoadingBoardReportTimerCompletedSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::LoadLevelReport) {}

private:
    void OnCompleted() override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        BIEntity& event = _contexts.bI().CreateEntity();
        event.AddBIEvent(BIEventNameEnum::LoadingBoard);
        event.AddBIEventSubType(gameFlow.hasStartLevel() ? gameFlow.startLevel().LevelKey : "");
        if (PopupEntity* popup = OpenPopup(_contexts.popup(), PopupAlias::ConnectionLost, *this))
            popup->AddTextsInPopup("RELOAD", "Please check your internet connection and reload the Pipvale",
                                   "SOMETHING WENT WRONG");
    }
};

/// As long as something arrives, there is no reason to worry.
class LoadingBoardReportUpdateTimerSystem final : public ecs::ReactiveSystem<GameResourcesEntity> {
public:
    explicit LoadingBoardReportUpdateTimerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameResources(),
                         {AddedOrRemoved(GameResourcesMatcher::BoardResourcesDownloadProgress())}),
          _timers(contexts.timers()) {}

private:
    bool Filter(GameResourcesEntity&) override { return true; }

    void Execute(const Entities& entities) override {
        const float progress = ProgressOf(entities);
        if (progress == std::exchange(_progress, progress)) return;
        TimersEntity* timer = GetTimerEntity(_timers, TimerName::LoadLevelReport, TimerStatus::Running);
        if (timer && timer->hasElapsedTime()) timer->ReplaceElapsedTime(TimeSpan());
    }

    static float ProgressOf(const Entities& entities) {
        for (const GameResourcesEntity& entity : entities)
            if (entity.hasBoardResourcesDownloadProgress() && entity.boardResourcesDownloadProgress().Value != 1)
                return entity.boardResourcesDownloadProgress().Value;
        return 0;
    }

    TimersContext& _timers;
    float _progress = 0;
};

class LoadingBoardReportCancelWhenPopupOpenSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit LoadingBoardReportCancelWhenPopupOpenSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _timers(contexts.timers()) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && popup.popupRequest().Show &&
               (IsPregamePopup(popup.popupRequest().Alias) || popup.popupRequest().Alias == PopupAlias::Matching);
    }
    void Execute(const Entities&) override { CancelTimer(_timers, TimerName::LoadLevelReport); }

    TimersContext& _timers;
};

class LoadingBoardReportCancelWhenGameStateChangeSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit LoadingBoardReportCancelWhenGameStateChangeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _timers(contexts.timers()) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && !IsLobbyExtended(entity.gameState().State);
    }
    void Execute(const Entities&) override { CancelTimer(_timers, TimerName::LoadLevelReport); }

    TimersContext& _timers;
};

}  // namespace

LoadingBoardReportFeature::LoadingBoardReportFeature(Contexts& contexts) {
    Add<LoadingBoardReportStartTimerSystem>(contexts);
    Add<LoadingBoardReportTimerCompletedSystem>(contexts);
    Add<LoadingBoardReportUpdateTimerSystem>(contexts);
    Add<LoadingBoardReportCancelWhenPopupOpenSystem>(contexts);
    Add<LoadingBoardReportCancelWhenGameStateChangeSystem>(contexts);
}

}  // namespace game
