/*
 * Guards the single profile that each of the two contexts may hold. A profile is recognised by its
 * Id component, and the same templates serve both contexts through the two overloads of Find.
 * Reading coins or score works without a profile and gives 0, while asking for the profile itself,
 * creating a second one or destroying an absent opponent profile throws. Callers therefore check
 * for existence first, or destroy the old profile before they create a new one.
 */
#include "gameinfo/Profiles.h"

#include <stdexcept>

#include "contexts/Contexts.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "util/Format.h"

namespace game {

// Ids below this belong to bots: 999 is one, 1000 is not.
static constexpr std::int64_t FirstPlayerId = 1000;

// Relies on the profile being the only entity with an Id component; no other entity in the context
// may be given one.
static PlayerDataEntity* Find(PlayerDataContext& context) { return context.GetGroup(PlayerDataMatcher::Id()).single(); }

static OpponentDataEntity* Find(OpponentDataContext& context) {
    return context.GetGroup(OpponentDataMatcher::Id()).single();
}

// For callers who are sure of the profile; the exception names the context in which it is missing.
static auto& Require(auto& context) {
    if (auto* profile = Find(context)) return *profile;
    throw std::logic_error(Format("There is no profile in {0}.", context.name()));
}

// A profile without a wallet counts as 0 coins, just like no profile at all, so 0 does not prove
// that a wallet is there.
static std::int64_t CoinsOf(auto& context) {
    const auto* profile = Find(context);
    return profile && profile->hasWallet() ? profile->wallet().Coins : 0;
}

static int ScoreOf(auto& context) {
    const auto* profile = Find(context);
    return profile && profile->hasScore() ? profile->score().Value : 0;
}

bool IsPlayerProfileExist(PlayerDataContext& context) { return Find(context); }

PlayerDataEntity& PlayerProfile(PlayerDataContext& context) { return Require(context); }

// The new entity has nothing but its id. The caller has to add the rest before code that reads
// level or experience runs, such as UpdateExperience.
PlayerDataEntity& CreatePlayerProfileEntity(PlayerDataContext& context, std::int64_t newPlayerId) {
    if (const PlayerDataEntity* profile = Find(context))
        throw std::logic_error(
            Format("PlayerDataContext.CreatePlayerProfileEntity: Wrong attempt to create Player profile when it "
                   "exists! Exist profile id:{0}, newPlayerId {1}",
                   profile->id().Value, newPlayerId));
    PlayerDataEntity& profile = context.CreateEntity();
    profile.AddId(newPlayerId);
    return profile;
}

std::int64_t Coins(PlayerDataContext& context) { return CoinsOf(context); }

int Score(PlayerDataContext& context) { return ScoreOf(context); }

// Pairs compare by level first and by experience only if the levels are equal. With (4, 900)
// stored, (5, 0) is taken and (4, 850) is ignored as outdated. An equal pair passes, so the amount
// for the next level can still be refreshed. The profile must already have level and experience.
void UpdateExperience(PlayerDataContext& context, int level, int xp, int nextLevelXp) {
    PlayerDataEntity* profile = Find(context);
    if (!profile || std::pair(level, xp) < std::pair(profile->level().Value, profile->xP().Value)) return;
    profile->ReplaceLevel(level);
    profile->ReplaceXP(xp);
    profile->ReplaceNextLevelXpAmount(nextLevelXp);
}

bool IsOpponentProfileExist(OpponentDataContext& context) { return Find(context); }

OpponentDataEntity& OpponentProfile(OpponentDataContext& context) { return Require(context); }

// A new opponent never overwrites the old one silently: DestroyOpponentProfile has to come first.
OpponentDataEntity& CreateOpponentProfileEntity(OpponentDataContext& context, std::int64_t newUserId) {
    if (const OpponentDataEntity* profile = Find(context))
        throw std::logic_error(
            Format("OpponentDataContext.CreateOpponentProfileEntity: Wrong attempt to create Opponent profile when it "
                   "exists! Existing profile id:{0}, newUserId {1}Use DestroyOpponentProfile method before new one "
                   "create!",
                   profile->id().Value, newUserId));
    OpponentDataEntity& profile = context.CreateEntity();
    profile.AddId(newUserId);
    return profile;
}

void DestroyOpponentProfile(OpponentDataContext& context) {
    if (!Find(context))
        throw std::logic_error(
            "OpponentDataContext.DestroyOpponentProfile: Wrong attempt to destroy Opponent profile "
            "when it doesn't exists!Use IsOpponentProfileExist method before use it!");
    Find(context)->Destroy();
}

std::int64_t Coins(OpponentDataContext& context) { return CoinsOf(context); }

int Score(OpponentDataContext& context) { return ScoreOf(context); }

// Goes by the range of ids, not by BotId alone. Without a profile the answer is false.
bool IsBot(OpponentDataContext& context) {
    const OpponentDataEntity* profile = Find(context);
    return profile && profile->id().Value < FirstPlayerId;
}

// Returns the common entity type, so callers can update either side without knowing which it is.
// The player is tried first, and null means that the id belongs to neither.
ecs::Entity* FindProfile(Contexts& contexts, std::int64_t userId) {
    PlayerDataEntity* player = Find(contexts.playerData());
    if (player && player->id().Value == userId) return player;
    OpponentDataEntity* opponent = Find(contexts.opponentData());
    return opponent && opponent->id().Value == userId ? opponent : nullptr;
}

}  // namespace game
