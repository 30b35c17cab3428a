#pragma once

#include <cstdint>

/// What is known of the player and of the opponent in the current match: an entity each, marked by its Id.
///
///     if (IsPlayerProfileExist(contexts.playerData()))
///         PlayerProfile(contexts.playerData()).ReplaceWallet(coins);
namespace ecs {
class Entity;
}

namespace game {

class Contexts;
class OpponentDataContext;
class OpponentDataEntity;
class PlayerDataContext;
class PlayerDataEntity;

/// Exists from the first configuration on.
bool IsPlayerProfileExist(PlayerDataContext& context);
/// Throws without a profile.
PlayerDataEntity& PlayerProfile(PlayerDataContext& context);
/// Throws if there is one.
PlayerDataEntity& CreatePlayerProfileEntity(PlayerDataContext& context, std::int64_t newPlayerId);
/// 0 without a profile.
std::int64_t Coins(PlayerDataContext& context);
int Score(PlayerDataContext& context);
/// What is older than the profile changes nothing: experience only grows, and its news may overtake each other.
void UpdateExperience(PlayerDataContext& context, int level, int xp, int nextLevelXp);

/// Exists from when a match was found until it is left.
bool IsOpponentProfileExist(OpponentDataContext& context);
OpponentDataEntity& OpponentProfile(OpponentDataContext& context);
OpponentDataEntity& CreateOpponentProfileEntity(OpponentDataContext& context, std::int64_t newUserId);
/// Throws without a profile.
void DestroyOpponentProfile(OpponentDataContext& context);
std::int64_t Coins(OpponentDataContext& context);
int Score(OpponentDataContext& context);
/// Whether the server itself plays.
bool IsBot(OpponentDataContext& context);

/// The profile with this id, whichever side it is; null for strangers.
ecs::Entity* FindProfile(Contexts& contexts, std::int64_t userId);

}  // namespace game
