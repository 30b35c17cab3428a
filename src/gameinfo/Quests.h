#pragma once

#include <cstdint>
#include <string_view>

#include "progression/QuestType.h"

namespace game {

class GameInfoContext;
class PlayerDataContext;
struct QuestInfoComponent;

/// Null without such a quest.
const QuestInfoComponent* FindQuestInfo(GameInfoContext& gameInfo, std::string_view key);
bool IsReadyToCollect(const QuestInfoComponent& quest);
/// Unknown too for kinds that only newer versions of the game know.
QuestType TypeOf(const QuestInfoComponent& quest);

/// What the player played for last or usually does, if the purse still has it; else the least for the quest.
std::int64_t GetQuestPreferredBet(PlayerDataContext& player, std::int64_t questMinBet);

}  // namespace game
