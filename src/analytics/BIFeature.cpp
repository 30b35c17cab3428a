#include "app/Features.h"
#include "backend/requests/TrackBIEventRequest.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "gameinfo/Ask.h"

namespace game {

static TrackBIEventRequest RequestOf(const BIEntity& event) {
    TrackBIEventRequest request{.EventName = event.bIEvent().Name, .Amount = 1};
    if (event.hasBIEventType()) request.Type = event.bIEventType().Value;
    if (event.hasBIEventSubType()) request.SubType = event.bIEventSubType().Value;
    if (event.hasBIEventAmount()) request.Amount = event.bIEventAmount().Value;
    if (event.hasBIEventAttributes()) request.Attributes = event.bIEventAttributes().Attributes;
    return request;
}

/// Tells the server what the player does. Whoever notices something creates a BI entity with BIEvent, and leaves the
/// rest to this.
void BIFeature(ecs::Feature& events, Contexts& contexts) {
    BIContext& bI = contexts.bI();

    events.On("SendBIEventSystem", bI, {BIMatcher::BIEvent()}, [&](BIEntity& event) {
        if (event.isBIEventSended()) return;
        Tell(contexts, RequestOf(event));
        event.isBIEventSended(true);
    });
    events.AtFrameEnd("CleanupBIEventsSystem", [&] {
        for (BIEntity& event : bI.GetGroup(BIMatcher::BIEventSended()).entities()) event.Destroy();
    });
    // Technical milestones, for whoever watches them as they happen.
    events.Add<ecs::NextFrameCleanupSystem>(bI, BIMatcher::GameEvent());
}

}  // namespace game
