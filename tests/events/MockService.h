#pragma once

#include <vector>

#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalLevelConfigurationResponse.h"
#include "events/treasure_portal/module/ITreasurePortalService.h"

namespace game::treasureportal {

/// Plays the server's part where there is none.
class MockService final : public ITreasurePortalService {
public:
    /// How the event stands; its level is the first of those that are left.
    TreasurePortalConfigurationResponse Configuration;
    std::vector<TreasurePortalLevelConfigurationResponse> Levels;
    int ResourceRewards = 2;
    /// Seconds until it answers; at the soonest it does in the next frame.
    double Delay = 0;

    void Initialize(Callback<TreasurePortalResponse> callback) override;
    void CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) override;
    void ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) override;

private:
    template <class TResponse>
    void Answer(const Callback<TResponse>& callback, TResponse response) const;
    TreasurePortalClickResponse Dig(const Point& place);
};

}  // namespace game::treasureportal
