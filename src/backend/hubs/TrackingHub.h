/*
 * Offers one call to the server, which carries a tracking event.
 */
#pragma once

#include "backend/hubs/HubBase.h"

namespace game {

struct TrackingEvent;

class TrackingHub final : public HubBase {
public:
    TrackingHub() : HubBase("TrackingHub") {}

    void Send(const TrackingEvent& event);
};

}  // namespace game
