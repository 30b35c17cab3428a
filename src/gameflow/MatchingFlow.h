#pragma once

#include <functional>
#include <string>

#include "multiplayer/MatchingState.h"

/// The way to an opponent and back, a step at a time.
namespace ecs {
class Feature;
}

namespace game {

class BackendContext;
class Contexts;
class MatchingContext;

/// Does nothing when it is under way. Who is still taking leave of the last match needn't wait for its server.
void InitiateMatchingFlow(MatchingContext& matching);
void ReadyToNextStep(MatchingContext& matching);
/// Leaves the match.
void FinishMatchingFlow(MatchingContext& matching);
bool IsInState(MatchingContext& matching, MatchingState state);
/// Until the server has been told and nothing is left of the last match.
bool IsLeavingMatch(MatchingContext& matching);

/// A rule for when the search for an opponent enters a state.
void OnMatchingState(ecs::Feature& feature, std::string name, Contexts& contexts, MatchingState state,
                     std::function<void()> handler);

/// As if nobody had ever been searched for.
void ResetMatching(Contexts& contexts);
/// Those that the server has told of and nobody has entered.
void ForgetFoundMatches(BackendContext& backend);

}  // namespace game
