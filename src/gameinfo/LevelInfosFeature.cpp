#include "gameinfo/LevelInfosFeature.h"

#include "backend/http/IRequestManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/requests/GetLevelInfosRequest.h"
#include "contexts/Achievements.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"

namespace game {
namespace {

void UpdateLevels(Contexts& contexts, const std::vector<Level>& levels) {
    UpdateLevelInfos(contexts.gameInfo(), levels);
    UpdateLevelInfos(contexts.achievements(), levels);
}

class InitLevelInfosSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override { UpdateLevels(_contexts, config.Levels); }
};

class InitJackpotsSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        for (GameInfoEntity& old : gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).entities()) old.Destroy();
        for (const Level& level : config.Levels) {
            const JackpotInfo& jackpot = level.Jackpot;
            if (jackpot.Id.empty()) continue;
            gameInfo.CreateEntity().AddJackpotInfo(jackpot.Id, std::to_string(level.LevelId), jackpot.StartAmount,
                                                   jackpot.Amount, jackpot.Duration, jackpot.Increase, jackpot.Max, 0);
        }
    }
};

/// Waits until the lobby's boards stand still.
class UpdateLevelInfosSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UpdateLevelInfosSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(),
                         {GameInfoMatcher::UpdateLevelInfos(), Removed(GameInfoMatcher::SlideAnimationInProgress())}),
          _contexts(contexts) {}

private:
    bool Filter(GameInfoEntity&) override {
        return _contexts.gameInfo().isUpdateLevelInfos() && !_contexts.gameInfo().isSlideAnimationInProgress();
    }

    void Execute(const Entities&) override {
        const auto onAnswer = [this](const Request<GetLevelInfosRequest>& request) {
            if (!request.Response.Levels.empty()) UpdateLevels(_contexts, request.Response.Levels);
            _contexts.gameInfo().isUpdateLevelInfos(false);
        };
        const auto onFailure = [this](std::exception_ptr) { _contexts.gameInfo().isUpdateLevelInfos(false); };
        _answer = _contexts.dI().requestManager()->Send(GetLevelInfosRequest())(onAnswer, onFailure);
    }

    Contexts& _contexts;
    engine::Subscription _answer;
};

class UpdateLevelJackpotInfosSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit UpdateLevelJackpotInfosSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameTime()}),
          _jackpots(contexts.gameInfo().GetGroup(GameInfoMatcher::JackpotInfo())) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    /// Each second.
    void Execute(const Entities&) override {
        for (GameInfoEntity& entity : _jackpots.entities()) {
            JackpotInfoComponent jackpot = entity.jackpotInfo();
            if (jackpot.CurrentTime >= jackpot.Duration) continue;
            jackpot.Amount = std::min(jackpot.Amount + jackpot.Increase, jackpot.Max);
            ++jackpot.CurrentTime;
            entity.Put(jackpot);
        }
    }

    ecs::GroupOf<GameInfoEntity> _jackpots;
};

void UpdateLock(GameInfoEntity& level, int playerLevel) {
    if (!IsLevelUnlocked(level, playerLevel))
        level.ReplaceLevelInfoLock(LockType::Level, level.levelInfo().MinXPLevel);
    else if (level.hasLevelInfoLock())
        level.RemoveLevelInfoLock();
}

void UpdateLocks(Contexts& contexts) {
    const int playerLevel = PlayerProfile(contexts.playerData()).level().Value;
    for (GameInfoEntity& level : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        UpdateLock(level, playerLevel);
}

class UpdateLevelsLockStatWhenAddSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UpdateLevelsLockStatWhenAddSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::LevelInfo()}), _player(contexts.playerData()) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasLevelInfo() && IsPlayerProfileExist(_player); }

    void Execute(const Entities& levels) override {
        for (GameInfoEntity& level : levels) UpdateLock(level, PlayerProfile(_player).level().Value);
    }

    PlayerDataContext& _player;
};

class UpdateLevelsLockStateAtLobbySystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit UpdateLevelsLockStateAtLobbySystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasGameState() && entity.gameState().State == GameState::Lobby &&
               IsPlayerProfileExist(_contexts.playerData());
    }

    void Execute(const Entities&) override { UpdateLocks(_contexts); }

    Contexts& _contexts;
};

/// So that the boards are right when the player is back in the lobby.
class UpdateLevelsLockStateOnLevelUpWhileInGameplaySystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit UpdateLevelsLockStateOnLevelUpWhileInGameplaySystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& entity) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        return gameFlow.hasGameState() && gameFlow.gameState().State == GameState::Gameplay &&
               entity.hasPopupRequest() && entity.popupRequest().Show &&
               entity.popupRequest().Alias == PopupAlias::LevelUp && IsPlayerProfileExist(_contexts.playerData());
    }

    void Execute(const Entities&) override { UpdateLocks(_contexts); }

    Contexts& _contexts;
};

}  // namespace

LevelInfosFeature::LevelInfosFeature(Contexts& contexts) {
    Add<InitLevelInfosSystem>(contexts);
    Add<InitJackpotsSystem>(contexts);
    Add<UpdateLevelInfosSystem>(contexts);
    Add<UpdateLevelJackpotInfosSystem>(contexts);
}

LevelsLockUpdatingFeature::LevelsLockUpdatingFeature(Contexts& contexts) {
    Add<UpdateLevelsLockStatWhenAddSystem>(contexts);
    Add<UpdateLevelsLockStateAtLobbySystem>(contexts);
    Add<UpdateLevelsLockStateOnLevelUpWhileInGameplaySystem>(contexts);
}

}  // namespace game
