#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/BuildPlatform.h"

/// What the game reads out of values that the server packs together.
namespace game {

struct HandData;
struct ResponseSignature;
struct VaultData;
struct XPMessage;

/// The first number between two colons: 1500 of "a:1500:b:7:"; 0 without any.
std::int64_t ReadTokens(std::string_view tokens);

struct GameCounts {
    int Wins = 0, Loses = 0;
};
/// Of "12,5"; 0 for what is missing.
GameCounts ReadStats(std::string_view stats);

/// The newest experience message of a type, "LevelUp" or "LevelUnlock"; null without one.
const XPMessage* FindXpMessage(const ResponseSignature& answer, std::string_view type);

/// By what the offers of the configuration are bought: mini-games, quests.
template <class TOffer>
const std::string& ItemId(const TOffer& offer, bool isUniqueIdEnabled, BuildPlatform platform) {
    if (isUniqueIdEnabled) return offer.ItemProductId;
    return platform == BuildPlatform::WebGL ? offer.ItemIdWeb : offer.ItemIdMobile;
}
const std::string& ItemId(const VaultData& vault, BuildPlatform platform);

bool HasWinOrTie(const HandData& hand);

}  // namespace game
