#include "multiplayer/MatchingFlow.h"

#include "contexts/Matching.h"

namespace game {

void InitiateMatchingFlow(MatchingContext& matching) {
    if (!matching.hasMatchingFlow()) matching.CreateEntity().isReadyToNextFlowStep(true);
}

}  // namespace game
