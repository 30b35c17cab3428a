/*
 * Sends its questions without result handlers; the answers come back as messages of their own,
 * which the constructor ties to the subjects.
 */
#include "backend/hubs/PlayerHub.h"

#include "backend/records/MatchingData.h"
#include "backend/records/PingTO.h"

namespace game {

PlayerHub::PlayerHub() : HubBase("PlayerHub") {
    Register("Pong", OnPong);
    Register("OpponentDataReceived", OnRankUpdate);
}

void PlayerHub::Ping(std::int64_t time) { CallServer({.method = "Ping", .argument = WriteJson(PingTO{time})}); }

void PlayerHub::GetOpponentData(const Guid& matchingId) {
    CallServer({.method = "GetOpponentData", .argument = WriteJson(MatchingData{matchingId})});
}

}  // namespace game
