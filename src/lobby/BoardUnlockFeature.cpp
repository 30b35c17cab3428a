#include "lobby/BoardUnlockFeature.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/LevelInfos.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "util/Logger.h"
#include "util/SoundsEnum.h"

namespace game {
namespace {

/// Boards that have gone from the list can't be announced.
class CleanupBoardUnlockedForMissingLevelInfosSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit CleanupBoardUnlockedForMissingLevelInfosSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::LevelInfo()}),
          _gameInfo(contexts.gameInfo()),
          _unlocked(contexts.gameFlow().GetGroup(GameFlowMatcher::BoardUnlocked())) {}

private:
    bool Filter(GameInfoEntity&) override { return true; }

    void Execute(const Entities&) override {
        for (GameFlowEntity& unlocked : _unlocked.entities())
            if (!GetLevelInfo(_gameInfo, unlocked.boardUnlocked().Index)) unlocked.Destroy();
    }

    GameInfoContext& _gameInfo;
    ecs::GroupOf<GameFlowEntity> _unlocked;
};

class ShowLevelUnlockedAfterPopupClosedSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        return IsIn(gameFlow, GameState::Lobby) && !gameFlow.hasStartLevel() &&
               gameFlow.GetGroup(GameFlowMatcher::BoardUnlocked()).count() > 0;
    }

    void OnNotice() override {
        _contexts.gameFlow().isTryShowBoardUnlockPopup(true);
        _contexts.gameInfo().isUpdateLevelInfos(true);
    }
};

class ShowLevelUnlockedPopupSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit ShowLevelUnlockedPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::TryShowBoardUnlockPopup()}),
          _contexts(contexts),
          _unlocked(contexts.gameFlow().GetGroup(GameFlowMatcher::BoardUnlocked())) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        gameFlow.isTryShowBoardUnlockPopup(false);
        if (gameFlow.isQuestUnlockedEvent() || IsShowingNowOrPending(_contexts.popup(), PopupAlias::Any) ||
            !IsIn(gameFlow, GameState::Lobby) || _unlocked.count() == 0)
            return;
        const auto all = _unlocked.entities();
        if (!Show(all[all.size() - 1].boardUnlocked())) return;
        for (GameFlowEntity& unlocked : all) unlocked.Destroy();
    }

    /// Only the newest is announced.
    bool Show(const BoardUnlockedComponent& unlocked) {
        _log.Debug("Board Unlocked index '{0}'", unlocked.Index);
        const GameInfoEntity* board = GetLevelInfo(_contexts.gameInfo(), unlocked.Index);
        const LevelIconResourceComponent* icon = FindIcon(unlocked.Index);
        if (!board || !icon) {
            _log.Error(board ? "Icon is null" : "Info is null");
            return false;
        }
        PopupEntity* popup = OpenPopup(_contexts.popup(), PopupAlias::LevelUnlocked, *this);
        if (!popup) return false;
        popup->Put(board->levelInfo());
        popup->Put(*icon);
        popup->Put(unlocked);
        return true;
    }

    const LevelIconResourceComponent* FindIcon(const std::string& index) {
        for (const GameResourcesEntity& entity :
             _contexts.gameResources().GetGroup(GameResourcesMatcher::LevelIconResource()).entities())
            if (entity.levelIconResource().LevelIndex == index) return &entity.levelIconResource();
        return nullptr;
    }

    Logger _log{typeid(ShowLevelUnlockedPopupSystem)};
    Contexts& _contexts;
    ecs::GroupOf<GameFlowEntity> _unlocked;
};

class PlayLevelUnlockedSoundSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override { return alias == PopupAlias::LevelUnlocked; }
    void OnNotice() override {
        _contexts.dI().soundManager()->PlayOnce(SoundsEnum::LevelUnlockedPopup, SoundGroup::SoundEffect);
    }
};

}  // namespace

BoardUnlockFeature::BoardUnlockFeature(Contexts& contexts) {
    Add<CleanupBoardUnlockedForMissingLevelInfosSystem>(contexts);
    Add<ShowLevelUnlockedAfterPopupClosedSystem>(contexts);
    Add<ShowLevelUnlockedPopupSystem>(contexts);
    Add<PlayLevelUnlockedSoundSystem>(contexts);
}

}  // namespace game
