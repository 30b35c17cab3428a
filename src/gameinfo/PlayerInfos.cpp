/*
 * Finds the two sides among the entities with PlayerInfo, and the entity that carries the server's
 * data about the opponent. Nothing is cached: each call searches the group again, so the answer
 * fits the current state, and callers must expect null.
 */
#include "gameinfo/PlayerInfos.h"

#include "contexts/GameInfo.h"

namespace game {

// A side counts as the opponent if its type is anything but Player. The first match wins, so there
// should be one entity for each side.
static GameInfoEntity* FindSide(GameInfoContext& gameInfo, bool isPlayer) {
    for (GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::PlayerInfo()).entities())
        if ((entity.playerInfo().Type == GameplayPlayerType::Player) == isPlayer) return &entity;
    return nullptr;
}

GameInfoEntity* PlayerEntity(GameInfoContext& gameInfo) { return FindSide(gameInfo, true); }

GameInfoEntity* OpponentEntity(GameInfoContext& gameInfo) { return FindSide(gameInfo, false); }

// Blanks only name and pictures. The entity keeps its id and type, so OpponentEntity still finds
// the seat for the next opponent.
void ForgetOpponent(GameInfoContext& gameInfo) {
    GameInfoEntity* opponent = OpponentEntity(gameInfo);
    if (!opponent) return;
    PlayerInfoComponent info = opponent->playerInfo();
    info.Name.clear();
    info.Avatar = info.CounrtyBage = nullptr;
    opponent->Put(info);
}

GameplayPlayerType GetPlayerType(GameInfoContext& gameInfo, std::int64_t playerId) {
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::PlayerInfo()).entities())
        if (entity.playerInfo().Id == playerId) return entity.playerInfo().Type;
    return GameplayPlayerType::None;
}

GameInfoEntity* OpponentData(GameInfoContext& gameInfo) {
    const auto holders = gameInfo.GetGroup(GameInfoMatcher::PlayerData()).entities();
    return holders.size() > 0 ? &holders[0] : nullptr;
}

// The entity may exist while its player is still null, so both are checked.
bool HasOpponentData(GameInfoContext& gameInfo) {
    const GameInfoEntity* holder = OpponentData(gameInfo);
    return holder && holder->playerData().Player;
}

}  // namespace game
