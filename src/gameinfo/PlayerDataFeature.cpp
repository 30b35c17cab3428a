#include "gameinfo/PlayerDataFeature.h"

#include "backend/records/ConfigSignature.h"
#include "backend/records/RecordValues.h"
#include "backend/records/RiskData.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserTemplate.h"
#include "backend/requests/GetUserStatsRequest.h"
#include "contexts/Backend.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "gameinfo/Ask.h"
#include "gameinfo/ConfigSystem.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Statistics.h"

namespace game {
namespace {

/// How much the player usually bets, and which bet the lobby should offer first.
class PlayerRiskConfigSystem final : public ConfigSystem {
public:
    using ConfigSystem::ConfigSystem;

private:
    void OnConfig(const ConfigSignature& config) override {
        if (!config.UserInfo || !config.UserInfo->Template || !config.RiskData) return;
        const RiskData& risk = *config.RiskData;
        const auto balance = static_cast<double>(ReadTokens(config.UserInfo->Template->Tokens));
        PlayerDataContext& player = _contexts.playerData();
        player.ReplaceRiskInfo(risk.Risk, static_cast<std::int64_t>(risk.Risk * balance));
        player.ReplaceBetInfo(risk.AverageBet, risk.LastBet);
    }
};

class PlayerXPProgressUpdateSystem final : public ecs::ReactiveSystem<GameInfoEntity> {
public:
    explicit PlayerXPProgressUpdateSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameInfo(), {GameInfoMatcher::PlayerLevelProgress()}),
          _player(contexts.playerData()) {}

private:
    bool Filter(GameInfoEntity& entity) override {
        return entity.hasPlayerLevelProgress() && IsPlayerProfileExist(_player);
    }

    void Execute(const Entities& entities) override {
        const PlayerLevelProgressComponent& progress = entities[0].playerLevelProgress();
        PlayerDataEntity& profile = PlayerProfile(_player);
        profile.ReplaceLevel(progress.Level);
        profile.ReplaceXP(progress.Xp);
        profile.ReplaceNextLevelXpAmount(progress.NextLevelXp);
    }

    PlayerDataContext& _player;
};

class UpdatePlayerStatsSystem final : public ecs::ReactiveSystem<PlayerDataEntity> {
public:
    explicit UpdatePlayerStatsSystem(Contexts& contexts)
        : ReactiveSystem(contexts.playerData(), {PlayerDataMatcher::UpdateStats()}), _contexts(contexts) {}

private:
    bool Filter(PlayerDataEntity& entity) override { return entity.hasUpdateStats() && entity.updateStats().UserId; }

    void Execute(const Entities& entities) override {
        for (PlayerDataEntity& entity : entities) {
            Ask(_contexts, GetUserStatsRequest{.UserId = entity.updateStats().UserId},
                [&contexts = _contexts](const UserStats& stats) { Apply(stats, contexts); });
            entity.Destroy();
        }
    }

    static void Apply(const UserStats& stats, Contexts& contexts) {
        PlayerDataContext& player = contexts.playerData();
        if (!IsPlayerProfileExist(player)) return;
        PlayerDataEntity& profile = PlayerProfile(player);
        profile.ReplaceLevel(static_cast<int>(stats.Level));
        profile.ReplaceWinRatio(stats.WinRatio);
        profile.ReplaceGamesPlayed(static_cast<int>(stats.GamesPlayed));
        profile.ReplaceHighestWinStreak(static_cast<int>(stats.HighestWinStreak));
        profile.ReplaceBiggestWin(stats.BiggestWin);
        if (stats.LastGames) ReplaceLastGames(*stats.LastGames, player);
        ReplaceItems<FavouriteItem>(contexts, player, PlayerDataMatcher::FavouriteItem(), stats.FavouriteItems);
        ReplaceItems<LastAchievedItem>(contexts, player, PlayerDataMatcher::LastAchievedItem(),
                                       stats.LastAchievedItems);
    }

    static void ReplaceLastGames(const std::vector<bool>& games, PlayerDataContext& player) {
        for (PlayerDataEntity& entity : player.GetGroup(PlayerDataMatcher::ResultOfTheLastGame()).entities())
            entity.Destroy();
        for (int order = static_cast<int>(games.size()) - 1; order >= 0; --order)
            player.CreateEntity().AddResultOfTheLastGame(order, games[order]);
    }

    Contexts& _contexts;
};

class UpdatePlayerScoreSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit UpdatePlayerScoreSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::MatchEnded()}), _player(contexts.playerData()) {}

private:
    bool Filter(BackendEntity& entity) override { return entity.hasMatchEnded() && IsPlayerProfileExist(_player); }

    void Execute(const Entities& entities) override {
        for (const BackendEntity& entity : entities)
            PlayerProfile(_player).ReplaceScore(entity.matchEnded().PlayerScore);
    }

    PlayerDataContext& _player;
};

class ResetPlayerScoreSystem final : public ecs::ReactiveSystem<GameplayEntity> {
public:
    explicit ResetPlayerScoreSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameplay(), {GameplayMatcher::Matching()}), _player(contexts.playerData()) {}

private:
    bool Filter(GameplayEntity& entity) override { return entity.hasMatching() && IsPlayerProfileExist(_player); }

    void Execute(const Entities&) override { PlayerProfile(_player).ReplaceScore(0); }

    PlayerDataContext& _player;
};

}  // namespace

PlayerDataFeature::PlayerDataFeature(Contexts& contexts) {
    Add<PlayerRiskConfigSystem>(contexts);
    Add<PlayerXPProgressUpdateSystem>(contexts);
    Add<UpdatePlayerStatsSystem>(contexts);
    Add<UpdatePlayerScoreSystem>(contexts);
    Add<ResetPlayerScoreSystem>(contexts);
}

}  // namespace game
