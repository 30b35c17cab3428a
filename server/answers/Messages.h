#pragma once

#include "backend/records/CollectAttachmentData.h"

namespace game::practice {

class Player;
class PracticeServer;

/// Characters that one player may write to another at once.
constexpr int longestMessage = 196;

/// Hands over coins, which the player gets on collecting them.
void SendCoins(PracticeServer& server, Player& player, std::int64_t coins, CollectMessageType reason,
               const std::string& title);

}  // namespace game::practice
