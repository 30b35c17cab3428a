#pragma once

#include "backend/hubs/HubCalls.h"
#include "contexts/Contexts.h"
#include "multiplayer/MatchingFlow.h"

/// Calls whose answer says nothing but that the server has heard them. Each has a TAnswer of its own.
namespace game {

template <class TAnswer, class TMethod, class TArgument>
void CallAndHear(BackendContext& backend, TMethod method, const TArgument& argument) {
    MakeCall(backend, HubOf(method), ToText(method), WriteJson(argument),
             [](const boost::json::value&) -> std::any { return TAnswer(); });
}

/// Goes on when the server has answered a call.
template <class TAnswer, MatchingState state>
class HandleAcknowledgeSystem final : public ecs::ReactiveSystem<BackendEntity> {
public:
    explicit HandleAcknowledgeSystem(Contexts& contexts)
        : ReactiveSystem(contexts.backend(), {BackendMatcher::ResponseData()}), _matching(contexts.matching()) {}

private:
    bool Filter(BackendEntity& call) override { return ResponseOf<TAnswer>(call); }

    void Execute(const Entities& calls) override {
        for (BackendEntity& call : calls) call.isReadyToDestroy(true);
        if (IsInState(_matching, state)) ReadyToNextStep(_matching);
    }

    MatchingContext& _matching;
};

}  // namespace game
