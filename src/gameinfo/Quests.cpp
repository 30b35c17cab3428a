/*
 * Judges a quest by its component and picks a bet for it from the player's data.
 */
#include "gameinfo/Quests.h"

#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "gameinfo/Profiles.h"
#include "util/Enum.h"

namespace game {

bool IsReadyToCollect(const QuestInfoComponent& quest) { return quest.Progress >= quest.ProgressCap; }

QuestType TypeOf(const QuestInfoComponent& quest) {
    const auto& members = EnumTypeOf(QuestType()).members;
    return std::ranges::count(members, quest.Type, &EnumType::Member::value) ? static_cast<QuestType>(quest.Type)
                                                                             : QuestType::Unknown;
}

std::int64_t GetQuestPreferredBet(PlayerDataContext& player, std::int64_t questMinBet) {
    // The last bet goes first: with LastBet 1000 and AverageBet 400, a purse of 500 gives 400, and
    // one of 300 gives questMinBet, which isn't compared with the purse.
    if (player.hasBetInfo())
        for (const std::int64_t bet : {player.betInfo().LastBet, player.betInfo().AverageBet})
            if (Coins(player) >= bet) return bet;
    return questMinBet;
}

}  // namespace game
