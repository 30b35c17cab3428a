/*
 * Reads each MessageReceived from the server as a ChatMessageTO and passes it on to
 * OnMessageReceived.
 */
#pragma once

#include "backend/hubs/HubBase.h"
#include "backend/records/ChatMessageTO.h"

namespace game {

class ChatHub final : public HubBase {
public:
    ChatHub() : HubBase("ChatHub") { Register("MessageReceived", OnMessageReceived); }

    engine::Subject<ChatMessageTO> OnMessageReceived;
};

}  // namespace game
