#include "lobby/BoardFocusFeature.h"

#include "app/ToggleableFeature.h"
#include "backend/records/FocusData.h"
#include "backend/requests/GetLocationFocusRequest.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Ask.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "lobby/RiskFocusFeature.h"
#include "popups/PopupNoticeSystem.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {
namespace {

using Boards = std::vector<GameInfoEntity*>;

/// Neither for cards nor for a friend or a challenge.
bool IsPlayable(const LevelInfoComponent& level) {
    return level.Type != LocationTypeEnum::BlackJack && !level.Invite && !level.IsChallenge;
}

template <class TCondition>
Boards FindBoards(Contexts& contexts, TCondition condition) {
    Boards found;
    for (GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        if (condition(board)) found.push_back(&board);
    return found;
}

Boards Candidates(Contexts& contexts, bool specialBoardsOnly) {
    const int playerLevel = PlayerProfile(contexts.playerData()).level().Value;
    return FindBoards(contexts, [&](const GameInfoEntity& board) {
        const LevelInfoComponent& level = board.levelInfo();
        return level.IsSpecial == specialBoardsOnly && IsPlayable(level) && level.MinXPLevel <= playerLevel;
    });
}

GameInfoEntity* FindFavorite(const Boards& boards) {
    const auto found = std::ranges::find_if(boards, [](const auto* board) { return board->isFavoriteBoard(); });
    return found == boards.end() ? nullptr : *found;
}

int OrderOf(const GameInfoEntity* board) { return board->levelInfo().Order; }
std::int64_t BetOf(const GameInfoEntity* board) { return board->levelInfo().Bet; }
const std::string& KeyOf(const GameInfoEntity* board) { return board->levelInfo().Index; }

/// Answers a request to choose: the first of these in the lobby's order whose filter passes.
class RecalculateHighlightSystem : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit RecalculateHighlightSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::RecalculateHighlight()}), _contexts(contexts) {}

protected:
    /// Empty when there is no board to choose.
    virtual std::string GetHighlightBoardIndex(bool specialBoardsOnly) = 0;

    bool Filter(GameInfoEntity& entity) override { return entity.hasRecalculateHighlight(); }

    void Execute(const Entities& entities) final {
        const RecalculateHighlightComponent request = entities[0].recalculateHighlight();
        GameInfoContext& gameInfo = _contexts.gameInfo();
        gameInfo.RemoveRecalculateHighlight();
        if (!gameInfo.hasConfig() || !IsPlayerProfileExist(_contexts.playerData())) return;
        gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, GetHighlightBoardIndex(request.SpecialBoardsOnly),
                                   request.IsSmoothTransition);
    }

    Contexts& _contexts;
};

/// The favourite, or among special boards the first, needs no reckoning.
class RecalculateHighlightUsingBetSystem : public RecalculateHighlightSystem {
public:
    using RecalculateHighlightSystem::RecalculateHighlightSystem;

private:
    bool Filter(GameInfoEntity& entity) final {
        return RecalculateHighlightSystem::Filter(entity) && IsPlayerProfileExist(_contexts.playerData());
    }

    std::string GetHighlightBoardIndex(bool specialBoardsOnly) final {
        const Boards candidates = Candidates(_contexts, specialBoardsOnly);
        if (const GameInfoEntity* favorite = FindFavorite(candidates)) return KeyOf(favorite);
        if (candidates.empty()) return {};
        const GameInfoEntity* first = *std::ranges::min_element(candidates, {}, OrderOf);
        return KeyOf(specialBoardsOnly ? first : Choose(candidates, first));
    }

    virtual const GameInfoEntity* Choose(const Boards& candidates, const GameInfoEntity* first) = 0;
};

/// The dearest board that the player can pay.
class RecalculateHighlightUsingWalletDataSystem final : public RecalculateHighlightUsingBetSystem {
public:
    using RecalculateHighlightUsingBetSystem::RecalculateHighlightUsingBetSystem;

private:
    const GameInfoEntity* Choose(const Boards& candidates, const GameInfoEntity* first) override {
        const std::int64_t coins = Coins(_contexts.playerData());
        std::int64_t bet = 0;
        for (const GameInfoEntity* board : candidates) {
            if (BetOf(board) > coins || BetOf(board) < bet) continue;
            first = board;
            bet = BetOf(board);
        }
        return first;
    }
};

/// The cheapest board that reaches what the player should risk, else the dearest.
class RecalculateHighlightUsingRiskInfoDataSystem final : public RecalculateHighlightUsingBetSystem {
public:
    using RecalculateHighlightUsingBetSystem::RecalculateHighlightUsingBetSystem;

private:
    const GameInfoEntity* Choose(const Boards& candidates, const GameInfoEntity* first) override {
        if (!_contexts.playerData().hasRiskInfo()) return first;
        const RiskInfoComponent& risk = _contexts.playerData().riskInfo();
        Boards byBet = candidates;
        std::ranges::stable_sort(byBet, {}, BetOf);
        const auto found = std::ranges::lower_bound(byBet, risk.FocusBet, {}, BetOf);
        _log.Debug("RecalculateHighlightSystem risk: {0} focusBet: {1}", risk.Value, risk.FocusBet);
        return found == byBet.end() ? byBet.back() : *found;
    }

    Logger _log{"RecalculateHighlightUsingRiskInfoDataSystem"};
};

/// The server's board, while the messages after the launch show.
class CheckBoardFocusDuringAppLaunchSystem final : public RecalculateHighlightSystem {
public:
    using RecalculateHighlightSystem::RecalculateHighlightSystem;

private:
    bool Filter(GameInfoEntity& entity) override {
        return RecalculateHighlightSystem::Filter(entity) && _contexts.gameInfo().hasFloatingBoard() &&
               _contexts.gameFlow().isAppLaunchInProgress();
    }

    std::string GetHighlightBoardIndex(bool) override { return _contexts.gameInfo().floatingBoard().Key; }
};

/// The server's board, or one that costs as much.
class RecalculateHighlightWithBoardFocusSystem final : public RecalculateHighlightSystem {
public:
    using RecalculateHighlightSystem::RecalculateHighlightSystem;

private:
    bool Filter(GameInfoEntity& entity) override {
        return RecalculateHighlightSystem::Filter(entity) && _contexts.gameInfo().hasFloatingBoard() &&
               IsPlayerProfileExist(_contexts.playerData());
    }

    std::string GetHighlightBoardIndex(bool specialBoardsOnly) override {
        const FloatingBoardComponent& floating = _contexts.gameInfo().floatingBoard();
        Boards candidates = Candidates(_contexts, specialBoardsOnly);
        if (const GameInfoEntity* favorite = FindFavorite(candidates)) return KeyOf(favorite);
        if (GetLevelInfo(_contexts.gameInfo(), floating.Key)) return floating.Key;
        std::ranges::stable_sort(candidates, {}, OrderOf);
        const auto found = std::ranges::find_if(candidates, [&](auto* board) { return BetOf(board) >= floating.Bet; });
        return found == candidates.end() ? "" : KeyOf(*found);
    }
};

/// Back to the board of the last match, where that is possible.
class RecalculateLastPlayedLevelSystem : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit RecalculateLastPlayedLevelSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::HighlightLastPlayedLevel()}), _contexts(contexts) {}

protected:
    virtual const GameInfoEntity* GetLocationEntityToHighlight() {
        if (!PlayerEntity(_contexts.gameInfo())) {
            _log.Warning("RecalculateLastPlayedLevelSystem.GetLocationEntityToHighlight: PlayerInfo not found!");
            return nullptr;
        }
        if (!IsPlayerProfileExist(_contexts.playerData())) {
            _log.Error("RecalculateLastPlayedLevelSystem.GetLocationEntityToHighlight: Player's Level not found!");
            return nullptr;
        }
        return FindLastPlayed();
    }

    bool Filter(GameInfoEntity&) override { return _contexts.gameFlow().hasLastPlayedLevel(); }

    void Execute(const Entities&) final {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        const bool isSmooth =
            gameInfo.hasHighlightLastPlayedLevel() && gameInfo.highlightLastPlayedLevel().IsSmoothTransition;
        if (gameInfo.hasHighlightLastPlayedLevel()) gameInfo.RemoveHighlightLastPlayedLevel();
        if (const GameInfoEntity* board = GetLocationEntityToHighlight())
            gameInfo.ReplaceLobbyBoard(LobbyBoardsType::RegularBoards, KeyOf(board), isSmooth);
        else
            gameInfo.ReplaceRecalculateHighlight(false, false);
    }

    bool IsOpen(const GameInfoEntity& board) const {
        return IsLevelUnlocked(board, PlayerProfile(_contexts.playerData()).level().Value) &&
               IsPlayable(board.levelInfo());
    }

    const GameInfoEntity* FindLastPlayed() const {
        const GameInfoEntity* board = GetLevelInfo(_contexts.gameInfo(), _contexts.gameFlow().lastPlayedLevel().Index);
        return board && IsOpen(*board) ? board : nullptr;
    }

    Contexts& _contexts;

private:
    Logger _log{"RecalculateLastPlayedLevelSystem"};
};

/// Or to one like it: of the same kind, the first that costs as much, else the last that is open.
class RecalculateLastPlayedLevelExtendedSystem final : public RecalculateLastPlayedLevelSystem {
public:
    using RecalculateLastPlayedLevelSystem::RecalculateLastPlayedLevelSystem;

private:
    bool Filter(GameInfoEntity& entity) override {
        return RecalculateLastPlayedLevelSystem::Filter(entity) && IsPlayerProfileExist(_contexts.playerData());
    }

    const GameInfoEntity* GetLocationEntityToHighlight() override {
        if (!PlayerEntity(_contexts.gameInfo())) return nullptr;
        if (const GameInfoEntity* board = FindLastPlayed()) return board;
        const LastPlayedLevelComponent& last = _contexts.gameFlow().lastPlayedLevel();
        Boards alike = FindBoards(_contexts, [&](const GameInfoEntity& board) {
            return board.levelInfo().IsSpecial == last.IsSpecial && IsOpen(board);
        });
        if (alike.empty()) return nullptr;
        std::ranges::stable_sort(alike, {}, OrderOf);
        const auto found = std::ranges::find_if(alike, [&](auto* board) { return BetOf(board) >= last.Bet; });
        return found == alike.end() ? alike.back() : *found;
    }
};

class UpdateHighlightOnAppLaunchStateChangeSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit UpdateHighlightOnAppLaunchStateChangeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {Removed(GameFlowMatcher::AppLaunchInProgress())}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override { return !_contexts.gameFlow().isAppLaunchInProgress(); }

    void Execute(const Entities&) override {
        GameInfoContext& gameInfo = _contexts.gameInfo();
        if (!gameInfo.hasLobbyBoard()) gameInfo.ReplaceRecalculateHighlight(false, false);
    }

    Contexts& _contexts;
};

class UpdateHighlightWhenWalletUpdatedSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit UpdateHighlightWhenWalletUpdatedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(), {PlayerDataMatcher::Wallet()}), _contexts(contexts) {}

private:
    /// The row stands still around a board that opens.
    bool Filter(PlayerDataEntity&) override {
        return !_contexts.gameFlow().hasStartLevel() && !IsBoardScrollLocked(_contexts.popup());
    }
    void Execute(const Entities&) override { _contexts.gameInfo().ReplaceRecalculateHighlight(true, false); }

    Contexts& _contexts;
};

class HighlightLastPlayedLevelOnLobbyEnterSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit HighlightLastPlayedLevelOnLobbyEnterSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override {
        return IsIn(_contexts.gameFlow(), GameState::Lobby) && _contexts.gameFlow().hasLastPlayedLevel();
    }
    void Execute(const Entities&) override { _contexts.gameInfo().ReplaceHighlightLastPlayedLevel(false); }

    Contexts& _contexts;
};

class UpdateHighlightLastPlayedOnMatchingPopupClosedSystem final : public PopupOpenedSystem {
public:
    using PopupOpenedSystem::PopupOpenedSystem;

private:
    bool Concerns(PopupAlias alias) override {
        return alias == PopupAlias::Matching && IsIn(_contexts.gameFlow(), GameState::Lobby) &&
               _contexts.matching().hasMatchingFlow();
    }
    void OnNotice() override { _contexts.gameInfo().ReplaceHighlightLastPlayedLevel(true); }
};

class InitiateFloatingBoardByByServerDataSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature&) override {
        Ask(_contexts, GetLocationFocusRequest(), [&gameInfo = _contexts.gameInfo()](const FocusData& focus) {
            if (const GameInfoEntity* board = GetLevelInfo(gameInfo, focus.Key))
                gameInfo.ReplaceFloatingBoard(focus.Key, BetOf(board));
        });
    }
};

/// One favourite among the regular boards, and one among the special ones.
class FavoriteBoardAssignSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit FavoriteBoardAssignSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::LastPlayedLevel()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity& entity) override {
        return entity.hasLastPlayedLevel() && IsIn(_contexts.gameFlow(), GameState::Gameplay);
    }

    void Execute(const Entities& entities) override {
        const LastPlayedLevelComponent& last = entities[0].lastPlayedLevel();
        for (GameInfoEntity& board : _contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
            if (board.levelInfo().IsSpecial == last.IsSpecial) board.isFavoriteBoard(KeyOf(&board) == last.Index);
    }

    Contexts& _contexts;
};

void SwitchLobbyType(GameInfoContext& gameInfo, LobbyBoardsType type) {
    if (!gameInfo.hasSwitchLobbyType() || gameInfo.switchLobbyType().Type != type)
        gameInfo.ReplaceSwitchLobbyType(type);
}

class UpdateLobbyStateOnLobbyBoardChangeSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UpdateLobbyStateOnLobbyBoardChangeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::LobbyBoard()}), _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasLobbyBoard(); }

    void Execute(const Entities& entities) override {
        const LobbyBoardComponent& focus = entities[0].lobbyBoard();
        const GameInfoEntity* board = GetLevelInfo(_gameInfo, focus.HighlightBoardId);
        const bool isSpecialHighlighted = board && board->levelInfo().IsSpecial;
        if (focus.Type == LobbyBoardsType::SpecialBoards || !isSpecialHighlighted)
            SwitchLobbyType(_gameInfo, focus.Type);
    }

    GameInfoContext& _gameInfo;
};

/// The side that the player has scrolled to.
class UpdateLobbyStateSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit UpdateLobbyStateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::RecalculateLobbyType()}),
          _gameInfo(contexts.gameInfo()) {}

private:
    bool Filter(GameInfoEntity& entity) override { return entity.hasRecalculateLobbyType(); }

    void Execute(const Entities& entities) override {
        const int regularBoards = GetDefaultBoardsAmount(_gameInfo) - 1;
        const bool isRegular = entities[0].recalculateLobbyType().PointIndex < regularBoards;
        _gameInfo.RemoveRecalculateLobbyType();
        SwitchLobbyType(_gameInfo, isRegular ? LobbyBoardsType::RegularBoards : LobbyBoardsType::SpecialBoards);
    }

    GameInfoContext& _gameInfo;
};

/// Switched by each configuration.
class FocusFeature : public ToggleableFeature {
protected:
    FocusFeature(Contexts& contexts, std::string name, bool isActiveByDefault, bool (*isOn)(GameInfoContext&))
        : ToggleableFeature(std::move(name), isActiveByDefault, contexts.gameInfo(), {GameInfoMatcher::Config()},
                            [&gameInfo = contexts.gameInfo(), isOn](GameInfoEntity&) { return isOn(gameInfo); }) {}
};

class MaxAvailableBoardFocusIsOnFeature final : public FocusFeature {
public:
    explicit MaxAvailableBoardFocusIsOnFeature(Contexts& contexts)
        : FocusFeature(contexts, "MaxAvailableBoardFocus Is ON Feature", false, [](GameInfoContext& gameInfo) {
              return IsMaxAvailableBoardFocusFeatureOn(gameInfo) && !IsFloatingBoardsFocusFeatureOn(gameInfo);
          }) {
        Add<RecalculateHighlightUsingWalletDataSystem>(contexts);
        Add<UpdateHighlightWhenWalletUpdatedSystem>(contexts);
    }
};

class MaxAvailableBoardFocusIsOffFeature final : public FocusFeature {
public:
    explicit MaxAvailableBoardFocusIsOffFeature(Contexts& contexts)
        : FocusFeature(contexts, "MaxAvailableBoardFocus Is OFF Feature", true, [](GameInfoContext& gameInfo) {
              return !IsMaxAvailableBoardFocusFeatureOn(gameInfo) && !IsFloatingBoardsFocusFeatureOn(gameInfo);
          }) {
        Add<RiskFocusFeature>(contexts);
        Add<RecalculateHighlightUsingRiskInfoDataSystem>(contexts);
        Add<RecalculateLastPlayedLevelSystem>(contexts);
        Add<HighlightLastPlayedLevelOnLobbyEnterSystem>(contexts);
        Add<UpdateHighlightLastPlayedOnMatchingPopupClosedSystem>(contexts);
    }
};

class FloatingBoardsFocusIsOnFeature final : public FocusFeature {
public:
    explicit FloatingBoardsFocusIsOnFeature(Contexts& contexts)
        : FocusFeature(contexts, "FloatingBoardsFocus Is On Feature", true,
                       [](GameInfoContext& gameInfo) { return IsFloatingBoardsFocusFeatureOn(gameInfo); }) {
        Add<InitiateFloatingBoardByByServerDataSystem>(contexts);
        Add<CheckBoardFocusDuringAppLaunchSystem>(contexts);
        Add<RecalculateHighlightWithBoardFocusSystem>(contexts);
        Add<HighlightLastPlayedLevelOnLobbyEnterSystem>(contexts);
        Add<RecalculateLastPlayedLevelExtendedSystem>(contexts);
    }
};

}  // namespace

BoardFocusFeature::BoardFocusFeature(Contexts& contexts) {
    Add<UpdateLobbyStateOnLobbyBoardChangeSystem>(contexts);
    Add<UpdateLobbyStateSystem>(contexts);
    Add<UpdateHighlightOnAppLaunchStateChangeSystem>(contexts);
    Add<MaxAvailableBoardFocusIsOnFeature>(contexts);
    Add<MaxAvailableBoardFocusIsOffFeature>(contexts);
    Add<FloatingBoardsFocusIsOnFeature>(contexts);
    Add<FavoriteBoardAssignSystem>(contexts);
}

}  // namespace game
