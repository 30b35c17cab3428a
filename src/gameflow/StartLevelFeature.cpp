#include "gameflow/StartLevelFeature.h"

#include <filesystem>

#include "contexts/BreakTheBoard.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/LoadingBoardReportFeature.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/Bubbles.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "resources/LevelResources.h"
#include "util/Logger.h"
#include "util/OutOfCoinsCaseEnum.h"

namespace game {
namespace {

/// Where the lobby has the board: the special ones come after the others and a gap.
int PositionInLobby(GameInfoContext& gameInfo, const std::string& levelKey) {
    std::vector<const LevelInfoComponent*> boards;
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& level = entity.levelInfo();
        if (!level.IsChallenge && !level.Invite && (!level.IsSpecial || gameInfo.isSpecialBoardsEnabled()))
            boards.push_back(&level);
    }
    std::ranges::stable_sort(boards, {}, [](const auto* level) { return std::pair(level->IsSpecial, level->Order); });
    const auto found = std::ranges::find(boards, levelKey, &LevelInfoComponent::Index);
    if (found == boards.end()) return 0;
    return static_cast<int>(found - boards.begin()) + (*found)->IsSpecial;
}

/// Waits for boards that are just being refreshed.
class StartScrollBoardsSystem final : public ecs::ReactiveSystemBase {
public:
    explicit StartScrollBoardsSystem(Contexts& contexts)
        : ReactiveSystemBase(
              {{&contexts.gameFlow().Context::GetGroup(GameFlowMatcher::StartLevel()), Event::Added},
               {&contexts.gameFlow().Context::GetGroup(GameFlowMatcher::GameState()), Event::Added},
               {&contexts.gameInfo().Context::GetGroup(GameInfoMatcher::UpdateLevelInfos()), Event::Removed}}),
          _contexts(contexts) {}

private:
    using Event = ecs::GroupEvent;

    static constexpr double ScrollDuration = .3;

    bool FilterEntity(ecs::Entity&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        return gameFlow.hasStartLevel() && IsIn(gameFlow, GameState::Lobby) &&
               !_contexts.playWithFriends().isPlayWithFriend() && !_contexts.gameInfo().isUpdateLevelInfos();
    }

    void ExecuteEntities(const std::vector<ecs::Entity*>&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        GameInfoContext& gameInfo = _contexts.gameInfo();
        gameInfo.ReplaceSelectedBoard(PositionInLobby(gameInfo, gameFlow.startLevel().LevelKey));
        _scrolling = engine::Stage::current().After(ScrollDuration,
                                                    [&gameFlow] { gameFlow.isBoardScrollAnimationFinished(true); });
    }

    Contexts& _contexts;
    engine::Subscription _scrolling;
};

class StartLevelConditionSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit StartLevelConditionSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::BoardScrollAnimationFinished(),
                                               GameFlowMatcher::StartLevel(), GameFlowMatcher::GameState()}),
          _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        const bool isReady = IsReady();
        if (gameFlow.isBoardScrollAnimationFinished() && !gameFlow.hasStartLevel())
            gameFlow.isOpenLocationInputBlocker(false);
        gameFlow.isBoardScrollAnimationFinished(false);
        if (!gameFlow.hasStartLevel() || !isReady) return;
        const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), gameFlow.startLevel().LevelKey);
        if (IsPossible(level))
            Start(level->levelInfo());
        else
            gameFlow.RemoveStartLevel();
    }

    /// The lobby first brings the board to the middle.
    bool IsReady() {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        return gameFlow.isBoardScrollAnimationFinished() || IsIn(gameFlow, GameState::Challenge) ||
               _contexts.playWithFriends().isPlayWithFriend() || _contexts.increaseBet().isNewLevelPlayClicked();
    }

    bool IsPossible(const GameInfoEntity* level) {
        static const Logger logger(typeid(StartLevelConditionSystem));
        const bool isLaunching = _contexts.gameFlow().isAppLaunchInProgress();
        const bool isPlaying = _contexts.gameplay().GetGroup(GameplayMatcher::LevelInfo()).count() > 0;
        if (!level) logger.Warning("RemoveStartLevel because levelInfoE == null");
        if (isLaunching) logger.Warning("RemoveStartLevel because appLaunch not completed!");
        if (isPlaying) logger.Warning("RemoveStartLevel because game already started");
        return level && !isLaunching && !isPlaying;
    }

    void Start(const LevelInfoComponent& level) {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        const bool hasCoupon = !gameFlow.startLevel().CouponId.empty();
        if (level.Type == LocationTypeEnum::BlackJack) return StartBlackJack(hasCoupon);
        if (level.Type != LocationTypeEnum::Backgammon) return;
        // With a description the player pays there.
        if (gameFlow.startLevel().NeedBoardDescriptionPopup || hasCoupon || CanPay(level))
            gameFlow.isStartLoadLevel(true);
        else
            AskForCoins(level.Bet);
    }

    void StartBlackJack(bool hasCoupon) {
        GameFlowContext& gameFlow = _contexts.gameFlow();
        if (hasCoupon) {
            ShowInfoBubble(_contexts.popup(), "This coupon can't be used at the Blackjack tables");
            return gameFlow.RemoveStartLevel();
        }
        gameFlow.isOpenLocationInputBlocker(false);
        gameFlow.CreateEntity().isOpenBlackJackLocation(true);
    }

    bool CanPay(const LevelInfoComponent& level) {
        return IsPlayerProfileExist(_contexts.playerData()) && Coins(_contexts.playerData()) >= level.Bet;
    }

    void AskForCoins(std::int64_t bet) {
        GameFlowEntity& shortage = _contexts.gameFlow().CreateEntity();
        shortage.AddNotEnoughCoins(bet);
        shortage.AddOOCCallPoint(OutOfCoinsCaseEnum::StartLevelNoPregame);
        _contexts.gameFlow().RemoveStartLevel();
    }

    Contexts& _contexts;
};

class SaveLastPlayedLevelSystem final : public ecs::ReactiveSystem<MatchingEntity> {
public:
    explicit SaveLastPlayedLevelSystem(Contexts& contexts)
        : ReactiveSystem(contexts.matching(), {MatchingMatcher::Matching()}), _contexts(contexts) {}

private:
    bool Filter(MatchingEntity& entity) override {
        return entity.hasMatching() && !_contexts.playWithFriends().isPlayWithFriend();
    }

    void Execute(const Entities& entities) override {
        for (const MatchingEntity& entity : entities) {
            const GameInfoEntity* known = GetLevelInfo(_contexts.gameInfo(), entity.matching().LevelKey);
            if (!known) continue;
            const LevelInfoComponent& level = known->levelInfo();
            const std::string name = std::filesystem::path(level.ResourcesAtlasUrl).stem();
            _contexts.gameFlow().ReplaceLastPlayedLevel(name, level.Index, level.Bet, level.IsSpecial);
        }
    }

    Contexts& _contexts;
};

class SaveLastOpenedLocationIndexSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit SaveLastOpenedLocationIndexSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::StartLevel()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity&) override { return _gameFlow.hasStartLevel(); }
    void Execute(const Entities&) override {
        _gameFlow.ReplaceLastOpenedLocationIndex(_gameFlow.startLevel().LevelKey);
    }

    GameFlowContext& _gameFlow;
};

class RemoveStartLevelWhenDescriptionPopupCloseSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit RemoveStartLevelWhenDescriptionPopupCloseSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(PopupEntity& popup) override {
        return popup.hasPopupRequest() && !popup.popupRequest().Show && IsPregamePopup(popup.popupRequest().Alias) &&
               popup.isPopupClosedByCloseButtonClick();
    }
    void Execute(const Entities&) override {
        if (_gameFlow.hasStartLevel()) _gameFlow.RemoveStartLevel();
    }

    GameFlowContext& _gameFlow;
};

class RemoveLoadingBoardScreenBlockerSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit RemoveLoadingBoardScreenBlockerSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::StartLevel())}),
          _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }
    void Execute(const Entities&) override { _gameFlow.isOpenLocationInputBlocker(false); }

    GameFlowContext& _gameFlow;
};

class RemoveGameplayResourcesLoadingOnBoardDescriptionPopupCloseSystem final : public PopupClosedSystem {
public:
    using PopupClosedSystem::PopupClosedSystem;

private:
    bool Concerns(PopupAlias alias) override { return IsPregamePopup(alias) && !_contexts.gameFlow().hasStartLevel(); }
    void OnNotice() override { _contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Clean); }
};

class RemoveGameplayResourcesLoadingOnGameStateChangeSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit RemoveGameplayResourcesLoadingOnGameStateChangeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _gameFlow(contexts.gameFlow()) {}

private:
    bool Filter(GameFlowEntity&) override { return IsInLobbyExtended(_gameFlow); }
    void Execute(const Entities&) override { _gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean); }

    GameFlowContext& _gameFlow;
};

class WaitForGameplayResourcesSystem final : public ecs::ReactiveSystem<GameResourcesEntity> {
public:
    explicit WaitForGameplayResourcesSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameResources(),
                         {GameResourcesMatcher::BoardResources(), GameResourcesMatcher::CheckersResources(),
                          GameResourcesMatcher::LevelMusicResources()}),
          _contexts(contexts) {}

private:
    bool Filter(GameResourcesEntity&) override {
        const auto count = [this](const auto& matcher) { return _contexts.gameResources().GetGroup(matcher).count(); };
        return count(GameResourcesMatcher::BoardResources()) > 0 &&
               count(GameResourcesMatcher::CheckersResources()) == 2 &&
               count(GameResourcesMatcher::LevelMusicResources()) > 0 && _contexts.gameFlow().hasStartLevel();
    }

    void Execute(const Entities&) override {
        _contexts.gameFlow().ReplaceGameplayResourcesState(ResourceState::Downloaded);
    }

    Contexts& _contexts;
};

}  // namespace

PopupAlias GetPregamePopupAlias(Contexts& contexts) {
    const StartLevelComponent& start = contexts.gameFlow().startLevel();
    BreakTheBoardContext& breakTheBoard = contexts.breakTheBoard();
    if (breakTheBoard.hasBoardId() && breakTheBoard.boardId().Value == start.LevelKey)
        return PopupAlias::BtbPregamePopup;
    if (start.IsAchievements && IsAchievementsFeatureOn(contexts.gameInfo()))
        return PopupAlias::AchievementsPregamePopup;
    return PopupAlias::BoardDescriptionPopup;
}

GameplayResourcesFeature::GameplayResourcesFeature(Contexts& contexts) {
    Add<WaitForGameplayResourcesSystem>(contexts);
    Add<CleanupGameplayResourcesSystem>(contexts);
}

StartLevelFeature::StartLevelFeature(Contexts& contexts) {
    Add<StartScrollBoardsSystem>(contexts);
    Add<StartLevelConditionSystem>(contexts);
    Add<SaveLastPlayedLevelSystem>(contexts);
    Add<StartLoadLevelSystem>(contexts);
    Add<SaveLastOpenedLocationIndexSystem>(contexts);
    Add<LoadingBoardReportFeature>(contexts);
    Add<RemoveStartLevelWhenDescriptionPopupCloseSystem>(contexts);
    Add<RemoveLoadingBoardScreenBlockerSystem>(contexts);
    Add<RemoveGameplayResourcesLoadingOnBoardDescriptionPopupCloseSystem>(contexts);
    Add<RemoveGameplayResourcesLoadingOnGameStateChangeSystem>(contexts);
}

}  // namespace game
