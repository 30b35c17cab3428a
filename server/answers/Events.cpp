/*
 * Lets a client poll for news, bringing its time-dependent state up to date first, and lets the
 * console plant such news by hand.
 */
#include "backend/records/EventsUpdate.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"

namespace game::practice {

/// What has happened comes with any answer; this one brings nothing else.
static const Answer<GetEventMessagesRequest> events([](Call& call, const GetEventMessagesRequest&) {
    LookAfterTime(call.server, *call.player);
});

static const Command event("event {\"upd_l\":true}", "what the next answer carries besides",
                           [](PracticeServer&, Player& player, const Command::Words& words) {
                               // The words are joined again because JSON may contain spaces. The
                               // result replaces the whole pending update, including flags set
                               // earlier.
                               player.Get<EventsUpdate>() = ReadJson<EventsUpdate>(Command::Join(words));
                           });

}  // namespace game::practice
