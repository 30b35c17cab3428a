#pragma once

#include <cstdint>

#include "progression/QuestType.h"

namespace game {

class PlayerDataContext;
struct QuestInfoComponent;

bool IsReadyToCollect(const QuestInfoComponent& quest);
/// Unknown too for kinds that only newer versions of the game know.
QuestType TypeOf(const QuestInfoComponent& quest);

/// What the player played for last or usually does, if the purse still has it; else the least for the quest.
std::int64_t GetQuestPreferredBet(PlayerDataContext& player, std::int64_t questMinBet);

}  // namespace game
