/*
 * Turns a tracking event into JSON and calls the server with it.
 */
#include "backend/hubs/TrackingHub.h"

#include "backend/records/TrackingEvent.h"

namespace game {

void TrackingHub::Send(const TrackingEvent& event) { CallServer({.method = "Send", .argument = WriteJson(event)}); }

}  // namespace game
