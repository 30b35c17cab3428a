#pragma once

namespace game {

class Contexts;

/// Hands over the reward on the screen, whatever popup shows it: it flies off, and the next one takes its place.
void CollectShownReward(Contexts& contexts);

}  // namespace game
