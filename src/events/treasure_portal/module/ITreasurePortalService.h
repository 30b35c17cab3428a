#pragma once

#include <functional>
#include <memory>

#include "backend/records/treasureportal/Point.h"

namespace game::treasureportal {

struct TreasurePortalClickResponse;
struct TreasurePortalCollectWelcomeBonusResponse;
struct TreasurePortalResponse;

/// The portal's way to the server. Each call is answered once, on the main thread; with null if it has failed.
class ITreasurePortalService {
public:
    template <class TResponse>
    using Callback = std::function<void(std::shared_ptr<const TResponse> response)>;

    /// How the event stands.
    virtual void Initialize(Callback<TreasurePortalResponse> callback) = 0;
    virtual void CollectWelcomeBonus(Callback<TreasurePortalCollectWelcomeBonusResponse> callback) = 0;
    /// One hit on one place.
    virtual void ClickTile(const Point& openedPosition, Callback<TreasurePortalClickResponse> callback) = 0;

protected:
    ~ITreasurePortalService() = default;
};

}  // namespace game::treasureportal
