/*
 * Derives from a board's data what its card shows: the name of its pictures and whether it counts
 * for the top quest.
 */
#include "lobby/BoardCard.h"

#include <algorithm>

#include "backend/LocationTypeEnum.h"
#include "contexts/GameInfo.h"

namespace game {

std::string PlaceOf(const LevelInfoComponent& board) {
    const std::string& url = board.ResourcesAtlasUrl;
    // Without a slash find_last_of gives npos, and npos + 1 wraps to 0, so the whole text is kept.
    return url.substr(url.find_last_of('/') + 1);
}

bool IsForTopQuest(GameInfoContext& gameInfo, const LevelInfoComponent& board) {
    if (board.Type != LocationTypeEnum::Backgammon) return false;
    // A list with locations decides alone; the least bet counts only when there is none or it is
    // empty.
    if (gameInfo.hasTopQuestLocations() && !gameInfo.topQuestLocations().Locations.empty())
        return std::ranges::any_of(gameInfo.topQuestLocations().Locations,
                                   [&](int location) { return std::to_string(location) == board.Index; });
    return gameInfo.hasQuestsMinBet() && board.Bet >= gameInfo.questsMinBet().Value;
}

}  // namespace game
