/*
 * Moves the search for an opponent on by creating entities that ask for the next step, while the
 * current state is read from the matching flow component. Callers ask through the functions here,
 * which check the state first, and rules hooked up with OnMatchingState react when it is set.
 */
#include "gameflow/MatchingFlow.h"

#include "app/Timers.h"
#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Matching.h"
#include "contexts/Timers.h"
#include "ecs/Systems.h"

namespace game {

// Without a flow this asks for the first step; during the leave it notes that another match is
// wanted, and in Finish it also asks for the next step. In the states before Finish it changes
// nothing.
void InitiateMatchingFlow(MatchingContext& matching) {
    if (!matching.hasMatchingFlow())
        matching.CreateEntity().isReadyToNextFlowStep(true);
    else if (IsLeavingMatch(matching))
        matching.isNextMatchingWanted(true);
    if (IsInState(matching, MatchingState::Finish)) ReadyToNextStep(matching);
}

void ReadyToNextStep(MatchingContext& matching) {
    if (matching.hasMatchingFlow()) matching.CreateEntity().isReadyToNextFlowStep(true);
}

void FinishMatchingFlow(MatchingContext& matching) {
    if (IsInState(matching, MatchingState::Active)) ReadyToNextStep(matching);
}

bool IsInState(MatchingContext& matching, MatchingState state) {
    return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState == state;
}

void OnMatchingState(ecs::Feature& feature, std::string name, Contexts& contexts, MatchingState state,
                     std::function<void()> handler) {
    feature.On(std::move(name), contexts.matching(), {MatchingMatcher::MatchingFlow()},
               [state, handler = std::move(handler)](const MatchingEntity& matching) {
                   if (matching.matchingFlow().CurrentState == state) handler();
               });
}

bool IsLeavingMatch(MatchingContext& matching) {
    // Relies on the order of MatchingState: Finish and whatever is declared after it count as
    // leaving.
    return matching.hasMatchingFlow() && matching.matchingFlow().CurrentState >= MatchingState::Finish;
}

void ResetMatching(Contexts& contexts) {
    for (MatchingEntity& entity : contexts.matching().entities()) entity.Destroy();
    ForgetFoundMatches(contexts.backend());
    for (const TimerName timer : {TimerName::Matching, TimerName::OpponentAvatar})
        CancelTimer(contexts.timers(), timer);
}

void ForgetFoundMatches(BackendContext& backend) {
    for (BackendEntity& found : backend.GetGroup(BackendMatcher::MatchingFound()).entities()) found.Destroy();
}

}  // namespace game
