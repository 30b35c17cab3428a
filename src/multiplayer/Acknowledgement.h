#pragma once

#include "backend/hubs/HubCalls.h"
#include "contexts/Contexts.h"
#include "ecs/Systems.h"
#include "gameflow/MatchingFlow.h"

/// Calls whose answer says nothing but that the server has heard them. Each has a TAnswer of its own.
namespace game {

template <class TAnswer, class TMethod, class TArgument>
void CallAndHear(BackendContext& backend, TMethod method, const TArgument& argument) {
    MakeCall(backend, HubOf(method), ToText(method), WriteJson(argument),
             [](const boost::json::value&) -> std::any { return TAnswer(); });
}

/// Goes on from the state when the server has answered.
template <class TAnswer>
void GoOnWhenHeard(ecs::Feature& feature, std::string name, Contexts& contexts, MatchingState state) {
    feature.On(std::move(name), contexts.backend(), {BackendMatcher::ResponseData()},
               [&contexts, state](BackendEntity& call) {
                   if (!ResponseOf<TAnswer>(call)) return;
                   call.isReadyToDestroy(true);
                   if (IsInState(contexts.matching(), state)) ReadyToNextStep(contexts.matching());
               });
}

}  // namespace game
