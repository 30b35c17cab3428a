#pragma once

#include "events/treasure_portal/module/ITreasurePortalService.h"

namespace game {

class Contexts;

/// Answers the portal from what the game knows of the event, and from the server.
class TreasurePortalService final : public treasureportal::ITreasurePortalService {
public:
    explicit TreasurePortalService(Contexts& contexts) : _contexts(contexts) {}

    /// At once, with the time that is left now.
    void Initialize(Callback<treasureportal::TreasurePortalResponse> callback) override;
    void CollectWelcomeBonus(Callback<treasureportal::TreasurePortalCollectWelcomeBonusResponse> callback) override;
    void ClickTile(const treasureportal::Point& openedPosition,
                   Callback<treasureportal::TreasurePortalClickResponse> callback) override;

private:
    Contexts& _contexts;
};

}  // namespace game
