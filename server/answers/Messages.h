#pragma once

#include "backend/records/CollectAttachmentData.h"

namespace game::practice {

class Player;
class PracticeServer;

/// Hands over a present, which the player gets on collecting it. Message and attachments are numbered here.
void SendPresent(PracticeServer& server, Player& player, CollectAttachmentData present);

}  // namespace game::practice
