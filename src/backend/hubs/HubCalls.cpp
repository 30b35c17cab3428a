/*
 * Builds Backend entities for hub calls and for events; a call carries its request and reader,
 * while an event starts out marked for removal.
 */
#include "backend/hubs/HubCalls.h"

namespace game {

BackendEntity& MakeCall(BackendContext& backend, HubName hub, std::string method, std::string argument,
                        ResponseReader read) {
    BackendEntity& call = backend.CreateEntity();
    call.AddHubInfo(hub, std::move(method));
    call.AddRequestData(std::move(argument), read);
    return call;
}

BackendEntity& CreateEvent(BackendContext& backend) {
    BackendEntity& event = backend.CreateEntity();
    event.isReadyToDestroy(true);
    return event;
}

}  // namespace game
