#include "backend/records/EventsUpdate.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

/// What has happened comes with any answer; this one brings nothing else.
static const Answer<GetEventMessagesRequest> events([](Call&, const GetEventMessagesRequest&) {});

static const Command event("event", [](PracticeServer& server, const Command::Words& words) {  // event {"upd_l":true}
    std::string json;
    for (const std::string& word : words) json += word + ' ';
    for (Player* player : server.players.All()) player->Get<EventsUpdate>() = ReadJson<EventsUpdate>(json);
    server.players.Save();
});

}  // namespace game::practice
