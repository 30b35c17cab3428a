#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The boards that the lobby offers, each an entity with LevelInfo.
namespace game {

class AchievementsContext;
class Contexts;
class GameInfoContext;
class GameInfoEntity;
struct CustomSetting;
struct Level;
struct LevelInfoComponent;
struct PodiumIndicationData;

/// Takes over the server's list. Boards that stay keep their entities; those of challenges aren't in the list.
void UpdateLevelInfos(GameInfoContext& gameInfo, const std::vector<Level>& boards);
/// What a player has won on each board.
void UpdateLevelInfos(AchievementsContext& achievements, const std::vector<Level>& boards);
/// The same for one of them.
void UpdatePodium(AchievementsContext& achievements, const std::string& index,
                  const std::vector<PodiumIndicationData>& podium);

/// How the checkers stand on a board when a match begins. Null, or what can't be, stands for the usual position.
void UpdateCustomSettings(GameInfoEntity& board, const CustomSetting* settings);

/// Null without such a board.
GameInfoEntity* GetLevelInfo(GameInfoContext& gameInfo, std::string_view index);
/// Where the special boards begin in the lobby's list.
int GetDefaultBoardsAmount(GameInfoContext& gameInfo);
bool IsLevelUnlocked(const GameInfoEntity& board, int playerLevel);
/// Whether the board may be offered to those who want to play for more.
bool IsLevelValidForIncreaseBet(Contexts& contexts, std::string_view index);
/// The board that a challenge is played on; other boards stand for themselves.
std::string GetRealLevelIndex(const LevelInfoComponent& board);

/// Whether matches there count for quests.
bool IsQuestLevel(const LevelInfoComponent& board);
/// The board to play a quest on: the cheapest that reaches the preferred bet, else the dearest. Null without any.
GameInfoEntity* GetQuestPreferredLevel(GameInfoContext& gameInfo, std::int64_t questMinBet,
                                       std::int64_t questPreferredBet, int playerLevel);
/// The same with the special boards.
GameInfoEntity* GetTimedQuestPreferredLevel(GameInfoContext& gameInfo, std::int64_t questMinBet,
                                            std::int64_t questPreferredBet, int playerLevel);

}  // namespace game
