#include "gameinfo/Quests.h"

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "gameinfo/Profiles.h"
#include "util/Enum.h"

namespace game {

const QuestInfoComponent* FindQuestInfo(GameInfoContext& gameInfo, std::string_view key) {
    for (const GameInfoEntity& entity : gameInfo.GetGroup(GameInfoMatcher::QuestInfo()).entities())
        if (entity.questInfo().Key == key) return &entity.questInfo();
    return nullptr;
}

bool IsReadyToCollect(const QuestInfoComponent& quest) { return quest.Progress >= quest.ProgressCap; }

QuestType TypeOf(const QuestInfoComponent& quest) {
    const auto& members = EnumTypeOf(QuestType()).members;
    return std::ranges::count(members, quest.Type, &EnumType::Member::value) ? static_cast<QuestType>(quest.Type)
                                                                             : QuestType::Unknown;
}

std::int64_t GetQuestPreferredBet(Contexts& contexts, std::string_view questKey, std::int64_t lastPlayedBet,
                                  std::int64_t lastFiveAverageBet) {
    const std::int64_t coins = Coins(contexts.playerData());
    if (coins >= lastPlayedBet) return lastPlayedBet;
    if (coins >= lastFiveAverageBet) return lastFiveAverageBet;
    const QuestInfoComponent* quest = FindQuestInfo(contexts.gameInfo(), questKey);
    return quest ? quest->MinBet : 0;
}

}  // namespace game
