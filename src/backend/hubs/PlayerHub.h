#pragma once

#include "backend/hubs/HubBase.h"
#include "backend/records/PlayerRankData.h"
#include "backend/records/PongTO.h"
#include "util/Guid.h"

namespace game {

/// Tells what changes for the player: features hear of it by OnMessage.
class PlayerHub final : public HubBase {
public:
    PlayerHub();

    /// The answer comes as OnPong.
    void Ping(std::int64_t time);
    /// The answer comes as OnRankUpdate.
    void GetOpponentData(const Guid& matchingId);

    engine::Subject<PlayerRankData> OnRankUpdate;
    engine::Subject<PongTO> OnPong;
};

}  // namespace game
