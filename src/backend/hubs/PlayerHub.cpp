#include "backend/hubs/PlayerHub.h"

#include "backend/records/MatchingData.h"
#include "backend/records/PingTO.h"

namespace game {

PlayerHub::PlayerHub() : HubBase("PlayerHub") {
    Register("UpdateWallet", OnWalletUpdate);
    Register("Pong", OnPong);
    Register("OpponentDataReceived", OnRankUpdate);
    Register("JackpotWin", OnJackpotWinUpdate);
    Register("UpdateVaultProgress", OnVaultProgressUpdate);
    Register("UpdateCheckerProgress", OnCheckersProgressUpdate);
    Register("UpdateMegaBonus", OnMegaBonusUpdate);
    Register("UpdateRiskData", OnRiskDataUpdate);
    Register("UpdateCollectMessages", OnCollectNotificationReceived);
    Register("UpdateMinigamesProgress", OnMinigamesProgressUpdate);
}

void PlayerHub::Ping(std::int64_t time) { CallServer({.method = "Ping", .argument = WriteJson(PingTO{time})}); }

void PlayerHub::GetOpponentData(const Guid& matchingId) {
    CallServer({.method = "GetOpponentData", .argument = WriteJson(MatchingData{matchingId})});
}

}  // namespace game
