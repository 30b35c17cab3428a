#pragma once

#include "backend/chathub/Method.h"
#include "backend/gameplayhub/Method.h"
#include "backend/hubs/ResponseReader.h"
#include "backend/matchinghub/Method.h"
#include "backend/playerhub/Method.h"
#include "backend/records/Json.h"
#include "contexts/Backend.h"
#include "util/Enum.h"

/// Calls of the server's hubs as entities of the Backend context. Each is sent until the server has answered, also
/// after the connection was lost; only those of a match end with its connection.
namespace game {

constexpr HubName HubOf(playerhub::Method) { return HubName::Player; }
constexpr HubName HubOf(matchinghub::Method) { return HubName::Matching; }
constexpr HubName HubOf(gameplayhub::Method) { return HubName::Gameplay; }
constexpr HubName HubOf(chathub::Method) { return HubName::Chat; }

BackendEntity& MakeCall(BackendContext& backend, HubName hub, std::string method, std::string argument,
                        ResponseReader read);

/// The answer comes as ResponseData:
///
///     MakeCall<DiceInfo>(_contexts.backend(), gameplayhub::Method::Roll, RollDiceInfo());
///     ...
///     if (const auto* dice = ResponseOf<DiceInfo>(entity)) Show(*dice);
///
/// Whoever has dealt with it marks the entity ReadyToDestroy.
template <class TResponse, class TMethod, class TArgument>
BackendEntity& MakeCall(BackendContext& backend, TMethod method, const TArgument& argument) {
    return MakeCall(backend, HubOf(method), ToText(method), WriteJson(argument),
                    [](const boost::json::value& answer) -> std::any { return ReadJson<TResponse>(answer); });
}

/// Null if it answers something else.
template <class TResponse>
const TResponse* ResponseOf(const BackendEntity& entity) {
    return entity.hasResponseData() ? std::any_cast<TResponse>(&entity.responseData().Response) : nullptr;
}

/// Nobody waits for the answer.
template <class TMethod>
void MakeSimpleCall(BackendContext& backend, TMethod method) {
    MakeCall(backend, HubOf(method), ToText(method), "", nullptr);
}
template <class TMethod, class TArgument>
void MakeSimpleCall(BackendContext& backend, TMethod method, const TArgument& argument) {
    MakeCall(backend, HubOf(method), ToText(method), WriteJson(argument), nullptr);
}

/// What the server tells: an entity that every system sees for one frame.
BackendEntity& CreateEvent(BackendContext& backend);

}  // namespace game
