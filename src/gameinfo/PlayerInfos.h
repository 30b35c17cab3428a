#pragma once

#include <cstdint>

#include "match/GameplayPlayerType.h"

/// Both sides of the table, as entities with PlayerInfo.
namespace game {

class GameInfoContext;
class GameInfoEntity;

/// The server's own player.
inline constexpr std::int64_t BotId = 1;

/// Null until the configuration has come.
GameInfoEntity* PlayerEntity(GameInfoContext& gameInfo);
GameInfoEntity* OpponentEntity(GameInfoContext& gameInfo);
/// What is shown of the last one.
void ForgetOpponent(GameInfoContext& gameInfo);
/// None for a stranger.
GameplayPlayerType GetPlayerType(GameInfoContext& gameInfo, std::int64_t playerId);
/// The point that stands for the bar of a side.
constexpr int BarIndex(GameplayPlayerType type) { return type == GameplayPlayerType::Opponent ? 24 : -1; }

/// The entity with what the server says about the opponent; that is absent until a match was found.
GameInfoEntity* OpponentData(GameInfoContext& gameInfo);
bool HasOpponentData(GameInfoContext& gameInfo);

}  // namespace game
