/*
 * Keeps the player's profile current from several sources: the configuration, level progress,
 * statistics, and the start and end of a match. Each source has its own system, and they meet only
 * in the player context. Level and experience go through UpdateExperience, which refuses steps
 * backwards, so the order in which progress and statistics arrive does not matter to them.
 * Statistics and scores are dropped while there is no profile.
 */
#include "app/Features.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/RecordValues.h"
#include "backend/records/RiskData.h"
#include "backend/records/UserInfo.h"
#include "backend/records/UserStats.h"
#include "backend/records/UserTemplate.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/Statistics.h"

namespace game {

/// How much the player usually bets, and which bet the lobby should offer first.
static void ShowRisk(const ConfigSignature& config, PlayerDataContext& player) {
    // Without risk data the values from an earlier configuration stay.
    if (!config.RiskData) return;
    const RiskData& risk = *config.RiskData;
    const auto balance = static_cast<double>(ReadTokens(config.UserInfo->Template->Tokens));
    // The second value is the share of the balance in coins, cut to a whole number: a risk of 0.25
    // with 1001 coins gives 250.25, stored as 250.
    player.ReplaceRiskInfo(risk.Risk, static_cast<std::int64_t>(risk.Risk * balance));
    player.ReplaceBetInfo(risk.AverageBet, risk.LastBet);
}

// Replaces the whole list, because the entities carry their position and old ones would clash with
// new. For three games the entities are created with order 2, 1, 0, each with the result at that
// index. An empty list just clears.
static void ReplaceLastGames(const std::vector<bool>& games, PlayerDataContext& player) {
    for (PlayerDataEntity& entity : player.GetGroup(PlayerDataMatcher::ResultOfTheLastGame()).entities())
        entity.Destroy();
    for (int order = static_cast<int>(games.size()) - 1; order >= 0; --order)
        player.CreateEntity().AddResultOfTheLastGame(order, games[order]);
}

// The level is passed on with 0 experience. With level 5 and 300 experience in the profile,
// statistics for level 5 compare as (5, 0) and change nothing there, while level 6 is taken and
// starts at 0. The profile must already have its next level amount, as it is read here.
static void ShowStats(const UserStats& stats, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();
    if (!IsPlayerProfileExist(player)) return;
    PlayerDataEntity& profile = PlayerProfile(player);
    // A new level begins without experience, until that is told.
    UpdateExperience(player, static_cast<int>(stats.Level), 0, profile.nextLevelXpAmount().Value);
    profile.ReplaceWinRatio(stats.WinRatio);
    profile.ReplaceGamesPlayed(static_cast<int>(stats.GamesPlayed));
    profile.ReplaceHighestWinStreak(static_cast<int>(stats.HighestWinStreak));
    profile.ReplaceBiggestWin(stats.BiggestWin);
    // No list means nothing was said about the last games, so the old ones stay; an empty list
    // removes them.
    if (stats.LastGames) ReplaceLastGames(*stats.LastGames, player);
    ReplaceItems<FavouriteItem>(contexts, player, PlayerDataMatcher::FavouriteItem(), stats.FavouriteItems);
    ReplaceItems<LastAchievedItem>(contexts, player, PlayerDataMatcher::LastAchievedItem(), stats.LastAchievedItems);
}

/// Keeps the player's profile up to date: bets, experience, statistics, score.
void PlayerDataFeature(ecs::Feature& profile, Contexts& contexts) {
    PlayerDataContext& player = contexts.playerData();

    OnConfig(profile, "PlayerRiskConfigSystem", contexts,
             [&](const ConfigSignature& config) { ShowRisk(config, player); });
    profile.On("PlayerXPProgressUpdateSystem", contexts.gameInfo(), {GameInfoMatcher::PlayerLevelProgress()}, [&] {
        const PlayerLevelProgressComponent& progress = contexts.gameInfo().playerLevelProgress();
        UpdateExperience(player, progress.Level, progress.Xp, progress.NextLevelXp);
    });
    profile.On("UpdatePlayerStatsSystem", player, {PlayerDataMatcher::UpdateStats()}, [&](PlayerDataEntity& entity) {
        // Copied first, as the request entity is gone by the time the question is sent. An id of 0
        // leaves the request where it is.
        const std::int64_t userId = entity.updateStats().UserId;
        if (!userId) return;
        entity.Destroy();
        AskForStats(contexts, userId, [&](const UserStats& stats) { ShowStats(stats, contexts); });
    });
    profile.On("UpdatePlayerScoreSystem", contexts.backend(), {BackendMatcher::MatchEnded()},
               [&](const BackendEntity& entity) {
                   if (IsPlayerProfileExist(player))
                       PlayerProfile(player).ReplaceScore(entity.matchEnded().PlayerScore);
               });
    // The score of the last match stays visible until the next matching begins, and only then goes
    // back to 0.
    profile.On("ResetPlayerScoreSystem", contexts.gameplay(), {GameplayMatcher::Matching()}, [&] {
        if (IsPlayerProfileExist(player)) PlayerProfile(player).ReplaceScore(0);
    });
}

}  // namespace game
