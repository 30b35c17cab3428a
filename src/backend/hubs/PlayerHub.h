#pragma once

#include "backend/hubs/HubBase.h"
#include "backend/records/CheckersProgress.h"
#include "backend/records/CollectAttachmentData.h"
#include "backend/records/JackpotWinSystemUpdate.h"
#include "backend/records/MegaBonusUpdate.h"
#include "backend/records/PlayerRankData.h"
#include "backend/records/PongTO.h"
#include "backend/records/ProgressAttachmentData.h"
#include "backend/records/RiskData.h"
#include "backend/records/VaultProgressUpdate.h"
#include "backend/records/WalletData.h"
#include "util/Guid.h"

namespace game {

/// Tells what changes for the player.
class PlayerHub final : public HubBase {
public:
    PlayerHub();

    /// The answer comes as OnPong.
    void Ping(std::int64_t time);
    /// The answer comes as OnRankUpdate.
    void GetOpponentData(const Guid& matchingId);

    engine::Subject<WalletData> OnWalletUpdate;
    engine::Subject<PlayerRankData> OnRankUpdate;
    engine::Subject<JackpotWinSystemUpdate> OnJackpotWinUpdate;
    engine::Subject<VaultProgressUpdate> OnVaultProgressUpdate;
    engine::Subject<CheckersProgress> OnCheckersProgressUpdate;
    engine::Subject<PongTO> OnPong;
    engine::Subject<MegaBonusUpdate> OnMegaBonusUpdate;
    engine::Subject<RiskData> OnRiskDataUpdate;
    engine::Subject<std::vector<CollectAttachmentData>> OnCollectNotificationReceived;
    engine::Subject<std::vector<ProgressAttachmentData>> OnMinigamesProgressUpdate;
};

}  // namespace game
