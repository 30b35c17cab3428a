/*
 * Counts the items that matches bring for the weekly games. Constructing an ItemGame builds one
 * setter, which stores a new count and sends it to the client. The result handler and the console
 * command both go through that setter, so the stored and the shown count change together.
 */
#include "server/answers/EventItems.h"

#include <algorithm>
#include <map>

#include "backend/records/ProgressAttachmentData.h"
#include "practice/Experience.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Results.h"

namespace game::practice {

/// Sets how many the player has, and shows it. By feature.
static auto& Games() {
    static std::map<std::string, std::function<void(PracticeServer&, Player&, int)>> games;
    return games;
}

ItemGame::ItemGame(const std::string& feature, const std::string& name, int level,
                   const std::function<int&(PracticeServer&, Player&)>& itemsOf) {
    // The name and the accessor are captured by copy, because the setter outlives the
    // constructor's arguments. It takes the new total, not the gain: with 7 items, a match on
    // board 8 brings 10 and passes 17.
    const auto set = [name, itemsOf](PracticeServer& server, Player& player, int items) {
        itemsOf(server, player) = items;
        server.hubs.Send(player, "PlayerHub", "UpdateMinigamesProgress",
                         std::vector<ProgressAttachmentData>{{name, items}});
    };
    Games()[feature] = set;
    ResultPart(feature, [level, itemsOf, set](PracticeServer& server, Player& player, const MatchResult& result) {
        if (player.Get<practice::Experience>().Level < level) return;
        const auto board = std::ranges::find(boardsWithItems, result.boardId, &ItemsOfBoard::board);
        if (board != std::end(boardsWithItems)) set(server, player, itemsOf(server, player) + board->items);
    });
}

static const Command items("items luckyheist 5", "how many dynamites there are, or pickaxes with treasureportal",
                           [](PracticeServer& server, Player& player, const Command::Words& words) {
                               Games().at(words.at(0))(server, player, std::stoi(words.at(1)));
                           });

}  // namespace game::practice
