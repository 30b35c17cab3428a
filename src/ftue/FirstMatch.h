#pragma once

namespace game {

class FtueContext;
struct ActionComponent;

/// Leaves a newcomer who is being led only the pass that the hints show, if that is one of the legal ones.
void LeadFirstMove(FtueContext& ftue, ActionComponent& step);

}  // namespace game
