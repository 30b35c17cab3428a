#include "server/answers/EventItems.h"

#include <algorithm>

#include "backend/records/ProgressAttachmentData.h"
#include "server/PracticeServer.h"

namespace game::practice {

int ItemsOf(int boardId) {
    const auto found = std::ranges::find(boardsWithItems, boardId, &ItemsOfBoard::board);
    return found == std::end(boardsWithItems) ? 0 : found->items;
}

void ShowItems(PracticeServer& server, const Player& player, const std::string& game, int items) {
    server.hubs.Send(player, "PlayerHub", "UpdateMinigamesProgress",
                     std::vector<ProgressAttachmentData>{{game, items}});
}

}  // namespace game::practice
