#include "match/TurnStartFeature.h"

#include <algorithm>

#include "contexts/Backend.h"
#include "contexts/GameInfo.h"
#include "ecs/Json.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/MatchLevel.h"
#include "match/MatchSystem.h"
#include "match/Turns.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

class TurnStartSrProcessingSystem final : public MatchSystem<BackendEntity> {
public:
    explicit TurnStartSrProcessingSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnTurnStart()}),
          _waiting(_gameplay.GetGroup(GameplayMatcher::ProcessedStartTurn())) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasOnTurnStart(); }

    void Execute(const Entities& events) override {
        for (const BackendEntity& event : events) {
            const auto [timestamp, userId, timeout] = event.onTurnStart();
            const GameplayPlayerType player = GetPlayerType(_contexts.gameInfo(), userId);
            if (player == GameplayPlayerType::None)
                Log().Warning("Turn start has been received with userId {0} but this player {0} not found!", userId);
            else if (IsKnown(timestamp, player))
                Log().Error("Received turn was determined as duplicate!");
            else
                _gameplay.CreateEntity().AddProcessedStartTurn(timestamp, timeout - timestamp, player);
        }
    }

    bool IsKnown(std::int64_t timestamp, GameplayPlayerType player) {
        for (const GameplayEntity& turn : _gameplay.GetGroup(GameplayMatcher::TurnStart()).entities())
            if (turn.turnStart().Time == timestamp) return true;
        return std::ranges::any_of(_waiting.entities(), [&](const GameplayEntity& turn) {
            return turn.processedStartTurn().Timestamp == timestamp && turn.processedStartTurn().Player == player;
        });
    }

    ecs::GroupOf<GameplayEntity> _waiting;
};

class TurnStartValidateSystem final : public MatchSystem<BackendEntity> {
public:
    explicit TurnStartValidateSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OnTurnStart()}) {}

private:
    bool Filter(BackendEntity& event) override { return event.hasOnTurnStart(); }

    void Execute(const Entities& events) override {
        const LevelInfoComponent* level = LevelInfo(_gameplay);
        if (!level) return Log().Error("TurnStart has been received but no levelInfo exist!");
        if (level->AgainstTheClock) return;
        for (const BackendEntity& event : events) {
            const TimeSpan time{event.onTurnStart().Timeout - event.onTurnStart().Timestamp};
            if (time < level->TimeForMove)
                Log().Error(
                    "Server's time to move doesn't correspond to location config! Server's time: {0} smaller "
                    "than time of location's config: {1} match data: {2}",
                    time.totalSeconds(), level->TimeForMove.totalSeconds(), Report(*level));
        }
    }

    std::string Report(const LevelInfoComponent& level) {
        const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
        const bool hasMatch = _gameplay.hasMatch();
        return ecs::JsonObject({
            {"MatchId", ecs::ToJson(hasMatch ? _gameplay.match().Id : 0)},
            {"MatchStatus", ecs::ToJson(static_cast<int>(hasMatch ? _gameplay.match().Status : MatchStatus::Started))},
            {"PlayerId", ecs::ToJson(std::to_string(player ? player->playerInfo().Id : 0))},
            {"DoubleStep", ecs::ToJson(_gameplay.hasDoubleInfo() ? _gameplay.doubleInfo().Step : 0)},
            {"LevelId", ecs::ToJson(level.Index)},
            {"LevelName", ecs::ToJson(level.Name)},
            {"IsChallenge", ecs::ToJson(level.IsChallenge)},
            {"IsAchievementsLocation", ecs::ToJson(level.IsAchievements)},
            {"IsSpecial", ecs::ToJson(level.IsSpecial)},
            {"LocationBet", ecs::ToJson(level.Bet)},
            {"LocationMaxBet", ecs::ToJson(level.MaxBet)},
        });
    }
};

class TurnStartSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit TurnStartSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::ProcessedStartTurn(), GameplayMatcher::MoveOrder()}),
          _waiting(_gameplay.GetGroup(GameplayMatcher::ProcessedStartTurn())) {}

private:
    bool Filter(GameplayEntity&) override {
        if (!_gameplay.hasMoveOrder() || _waiting.count() == 0) return false;
        const int number = _gameplay.moveOrder().Number;
        const auto completed = _gameplay.GetGroup(GameplayMatcher::TurnComplete()).entities();
        return number == MoveOrderComponent::StartValue ||
               std::ranges::any_of(completed, [number](const GameplayEntity& step) {
                   return step.turnComplete().MoveOrder == number - 1;
               });
    }

    /// What was announced before the turn is over: a double that has been answered already.
    void Execute(const Entities&) override {
        if (HasTurnStart(_gameplay)) return;
        const int number = _gameplay.moveOrder().Number;
        const auto waiting = _waiting.entities();
        // After a match has been taken up again, the server knows whose turn it is.
        if (number == MoveOrderComponent::StartValue)
            _gameplay.ReplaceMoveOrder(waiting[0].processedStartTurn().Player, number);
        const auto isNext = [this](const GameplayEntity& turn) {
            return IsMoveBy(_gameplay, turn.processedStartTurn().Player);
        };
        if (std::ranges::none_of(waiting, isNext)) return;
        for (GameplayEntity& turn : waiting) {
            const auto [timestamp, remaining, player] = turn.processedStartTurn();
            turn.Destroy();
            if (!IsMoveBy(_gameplay, player)) continue;
            Log().Debug("Turn started by player: {0} moveOrder: {1}", player, number);
            _gameplay.CreateEntity().AddTurnStart(timestamp, remaining, number);
            return;
        }
    }

    ecs::GroupOf<GameplayEntity> _waiting;
};

class CheckForRollAbilitySystem final : public MatchSystem<GameplayEntity> {
public:
    explicit CheckForRollAbilitySystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::TurnStart()}) {}

private:
    bool Filter(GameplayEntity&) override {
        return MatchIs(_gameplay, MatchStatus::Started) && IsIn(_contexts.gameFlow(), GameState::Gameplay);
    }

    void Execute(const Entities&) override {
        if (!_gameplay.hasDoubleInfo()) return Log().Error("Attempt to get DoubleInfo but it is missing");
        if (_gameplay.doubleInfo().Status != DoubleStatus::Successful ||
            IsMoveBy(_gameplay, GameplayPlayerType::Opponent))
            _gameplay.isMakeDiceDisabled(true);
        else if (!IsAnyPassAvailable())
            TurnComplete(_gameplay, *this);
        else if (!GetCurrentDice(_gameplay))
            _gameplay.isMakeDiceReadyToRoll(true);
    }

    /// Not with a checker on the bar before six closed points.
    bool IsAnyPassAvailable() {
        const Board board = GetBoard(_gameplay);
        if (board[Board::AllyBarIndex] == 0) return true;
        for (int point = 0; point < 6; ++point)
            if (board[point] > -2) return true;
        return false;
    }
};

}  // namespace

TurnStartFeature::TurnStartFeature(Contexts& contexts) {
    Add<TurnStartSrProcessingSystem>(contexts);
    Add<TurnStartValidateSystem>(contexts);
    Add<TurnStartSystem>(contexts);
    Add<CheckForRollAbilitySystem>(contexts);
}

}  // namespace game
