#pragma once

#include <string>

/// What the cards of boards show, in the lobby and elsewhere.
namespace game {

class GameInfoContext;
struct LevelInfoComponent;

/// "mossford": its pictures are named after the bundle that the board comes in.
std::string PlaceOf(const LevelInfoComponent& board);
/// The quest on top names boards, or what a match must cost at least.
bool IsForTopQuest(GameInfoContext& gameInfo, const LevelInfoComponent& board);

}  // namespace game
