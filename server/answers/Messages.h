#pragma once

#include "backend/records/CollectAttachmentData.h"

namespace game::practice {

class Player;
class PracticeServer;

CollectRewardItemData CoinsToCollect(const PracticeServer& server, std::int64_t coins);
CollectRewardItemData ItemToCollect(const PracticeServer& server, int item, int uses);

/// Hands over things that the player gets on collecting them. The source says to analytics what they are for.
void SendReward(PracticeServer& server, Player& player, std::vector<CollectRewardItemData> items,
                CollectMessageType reason, const std::string& title, const std::string& source);

}  // namespace game::practice
