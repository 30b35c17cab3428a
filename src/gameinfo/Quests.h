#pragma once

#include <cstdint>
#include <string_view>

#include "progression/QuestType.h"

namespace game {

class Contexts;
class GameInfoContext;
struct QuestInfoComponent;

/// Null without such a quest.
const QuestInfoComponent* FindQuestInfo(GameInfoContext& gameInfo, std::string_view key);
bool IsReadyToCollect(const QuestInfoComponent& quest);
/// Unknown too for kinds that only newer versions of the game know.
QuestType TypeOf(const QuestInfoComponent& quest);

/// The first that the player can afford: the last bet, the usual one, the least for this quest.
std::int64_t GetQuestPreferredBet(Contexts& contexts, std::string_view questKey, std::int64_t lastPlayedBet,
                                  std::int64_t lastFiveAverageBet);

}  // namespace game
