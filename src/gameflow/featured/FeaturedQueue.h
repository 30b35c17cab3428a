#pragma once

#include "gameflow/FeaturedQueueStepAlias.h"

/// The news and offers that the player finds in the lobby, one after the other, in the order that the server wants.
namespace game {

class Contexts;
class FeaturedContext;

/// None while the queue is empty or on its way.
FeaturedQueueStepAlias GetCurrentStepAlias(FeaturedContext& featured);
/// The player is in the lobby, and has opened nothing while the server took its time.
bool IsMomentForFeaturedStep(Contexts& contexts);
/// The current step is over.
void FinishFeaturedStep(FeaturedContext& featured);
/// The current step begins anew, at the next such moment.
void RepeatFeaturedStep(FeaturedContext& featured);
/// The player went elsewhere: the current step is over, and the others are left out.
void ForceFinishQueue(FeaturedContext& featured);
/// Adds a last step to a queue that is under way. Throws without one.
void Enqueue(FeaturedContext& featured, FeaturedQueueStepAlias stepAlias);

}  // namespace game
