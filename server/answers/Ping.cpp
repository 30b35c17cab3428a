/*
 * Answers pings on both hubs with the server's time in milliseconds.
 */
#include "backend/records/PingTO.h"
#include "backend/records/PongTO.h"
#include "server/HubAnswer.h"
#include "server/PracticeServer.h"
#include "util/DateTime.h"

namespace game::practice {

static const HubAnswer<PingTO, PongTO> gameplayPing("GameplayHub", "Ping", [](HubClient&, const PingTO&) {
    return PongTO{UtcNow().milliseconds};
});

static const HubAnswer<PingTO, PongTO> playerPing("PlayerHub", "Ping", [](HubClient& client, const PingTO&) {
    // Read once, so that the Pong message and the returned answer carry the same time.
    const PongTO pong{UtcNow().milliseconds};
    client.server.hubs.Send(client.player, "PlayerHub", "Pong", pong);
    return pong;
});

}  // namespace game::practice
