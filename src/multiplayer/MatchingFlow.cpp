/*
 * Moves the search on by creating entities flagged isReadyToNextFlowStep; the state itself isn't
 * written here. The same flag starts a flow where none exists and advances one that does, hence
 * the opposite checks.
 */
#include "multiplayer/MatchingFlow.h"

#include "contexts/Matching.h"

namespace game {

void InitiateMatchingFlow(MatchingContext& matching) {
    if (!matching.hasMatchingFlow()) matching.CreateEntity().isReadyToNextFlowStep(true);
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

}  // namespace game
