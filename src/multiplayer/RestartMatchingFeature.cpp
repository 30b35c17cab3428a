#include "multiplayer/RestartMatchingFeature.h"

#include "app/TimerCompletedSystem.h"
#include "app/Timers.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameflow/GameStates.h"
#include "gameflow/StartLevelFeature.h"
#include "gameinfo/LevelInfos.h"
#include "popups/PopupRequests.h"
#include "resources/LevelResources.h"
#include "util/Logger.h"

namespace game {
namespace {

/// As long as a new opponent is on the way, the result of the last match offers nothing else.
class StartMatchingTimeOutTimerSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit StartMatchingTimeOutTimerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::RestartMatching()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasRestartMatching() && _contexts.gameInfo().hasConfig() &&
               !IsTimerRunning(_contexts.timers(), TimerName::MatchingTimeOut);
    }

    void Execute(const Entities&) override {
        const auto config = _contexts.gameInfo().config().Config;
        if (config->ExtraArgs && config->ExtraArgs->MatchingTimeOut > 0)
            StartTimer(_contexts.timers(), TimerName::MatchingTimeOut,
                       TimeSpan::FromSeconds(config->ExtraArgs->MatchingTimeOut));
    }

    Contexts& _contexts;
};

class TimeOutMatchingEndGamePopupUpdateSystem final : public TimerCompletedSystem {
public:
    explicit TimeOutMatchingEndGamePopupUpdateSystem(Contexts& contexts)
        : TimerCompletedSystem(contexts, TimerName::MatchingTimeOut) {}

private:
    void OnCompleted() override {
        static const Logger logger(typeid(TimeOutMatchingEndGamePopupUpdateSystem));
        logger.Error("Rematch time out exception!");
        for (const PopupAlias result : {PopupAlias::YouLost, PopupAlias::EndGameYouWon})
            if (IsShowingNowOrPending(_contexts.popup(), result))
                return GetPopupEntity(_contexts.popup(), result)->isPopupUpdated(true);
    }
};

/// Waits until the search for the last opponent has ended.
class RestartMatchingSystem final : public ecs::System, public ecs::ExecutePhase {
public:
    explicit RestartMatchingSystem(Contexts& contexts) : _contexts(contexts) {}

    void Execute() override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (!gameFlow.hasRestartMatching() || _contexts.matching().hasMatchingFlow()) return;
        const std::string levelKey = gameFlow.restartMatching().LocationId;
        gameFlow.RemoveRestartMatching();
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), levelKey);
        if (!level) return _log.Error("level info entity with id {0} is missing!", levelKey);
        for (GameplayEntity& entity : _contexts.gameplay().entities()) entity.Destroy();
        gameFlow.ReplaceStartLevel(levelKey, false, "", false, level->levelInfo().IsAchievements, 0, 0);
        gameFlow.ReplaceGameplayResourcesState(BoardResourcesAvailable(_contexts.gameResources(), levelKey)
                                                   ? ResourceState::Downloaded
                                                   : ResourceState::Clean);
    }

private:
    Logger _log{typeid(RestartMatchingSystem)};
    Contexts& _contexts;
};

class BoardLoadedSystem : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit BoardLoadedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameplayResourcesState()}),
          _contexts(contexts),
          _gameFlow(contexts.gameFlow()) {}

protected:
    Contexts& _contexts;
    GameFlowContext& _gameFlow;

private:
    virtual void OnBoardLoaded() = 0;

    bool Filter(GameFlowEntity& entity) final {
        return entity.hasGameplayResourcesState() && entity.gameplayResourcesState().State == ResourceState::Downloaded;
    }
    void Execute(const Entities&) final { OnBoardLoaded(); }
};

/// The result of the last match stays until the next board is there.
class CloseEndgamePopupWhenRestartMatchingSystem final : public BoardLoadedSystem {
public:
    using BoardLoadedSystem::BoardLoadedSystem;

private:
    void OnBoardLoaded() override {
        if (!_gameFlow.hasStartLevel()) return;
        for (const PopupAlias result : {PopupAlias::EndGameYouWon, PopupAlias::YouLost})
            ClosePopup(_contexts.popup(), result, *this);
    }
};

class UnlockLocationInputSystem final : public BoardLoadedSystem {
public:
    using BoardLoadedSystem::BoardLoadedSystem;

private:
    void OnBoardLoaded() override {
        if (!_gameFlow.hasStartLevel() || !_gameFlow.startLevel().NeedBoardDescriptionPopup)
            _gameFlow.isOpenLocationInputBlocker(false);
    }
};

class OpenBoardDescriptionPopupSystem final : public BoardLoadedSystem {
public:
    using BoardLoadedSystem::BoardLoadedSystem;

private:
    void OnBoardLoaded() override {
        if (!_gameFlow.hasStartLevel() || !_gameFlow.startLevel().NeedBoardDescriptionPopup) return;
        const std::string levelKey = _gameFlow.startLevel().LevelKey;
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), levelKey);
        if (!level) {
            _log.Warning("Execute: level info entity with id {0} is missing!", levelKey);
            _gameFlow.isOpenLocationInputBlocker(false);
            return _gameFlow.RemoveStartLevel();
        }
        const PopupAlias alias = GetPregamePopupAlias(_contexts);
        PopupEntity* popup = OpenPopup(_contexts.popup(), alias, *this);
        if (!popup) popup = GetPopupEntity(_contexts.popup(), alias);
        popup->Put(Resources());
        popup->Put(level->levelInfo());
        if (level->hasLevelInfoCustomSettings()) popup->Put(level->levelInfoCustomSettings());
        if (IsIn(_gameFlow, GameState::Challenge)) popup->ReplaceDescriptionPopupBoardPosition(true, 0, true);
    }

    BoardDescriptionPopupResourcesComponent Resources() {
        BoardDescriptionPopupResourcesComponent pictures;
        GameResourcesContext& resources = _contexts.gameResources();
        for (const GameResourcesEntity& board : resources.GetGroup(GameResourcesMatcher::BoardResources()).entities())
            pictures.BoardSprite = board.boardResources().Board;
        for (const GameResourcesEntity& entity :
             resources.GetGroup(GameResourcesMatcher::CheckersResources()).entities()) {
            const CheckersResourcesComponent& checkers = entity.checkersResources();
            const bool isWhite = checkers.CheckerColor == CheckerColor::White;
            (isWhite ? pictures.WhiteCheckerSprite : pictures.BlackCheckerSprite) = checkers.CheckerSprite;
            (isWhite ? pictures.WhiteOutCheckerSprite : pictures.BlackOutCheckerSprite) =
                isWhite ? checkers.CheckerTopSprite : checkers.CheckerBottomSprite;
        }
        return pictures;
    }

    Logger _log{typeid(OpenBoardDescriptionPopupSystem)};
};

}  // namespace

RestartMatchingFeature::RestartMatchingFeature(Contexts& contexts) {
    Add<StartMatchingTimeOutTimerSystem>(contexts);
    Add<TimeOutMatchingEndGamePopupUpdateSystem>(contexts);
    Add<RestartMatchingSystem>(contexts);
    Add<CloseEndgamePopupWhenRestartMatchingSystem>(contexts);
}

OnGameplayLoadResourcesFeature::OnGameplayLoadResourcesFeature(Contexts& contexts) {
    Add<UnlockLocationInputSystem>(contexts);
    Add<OpenBoardDescriptionPopupSystem>(contexts);
}

}  // namespace game
