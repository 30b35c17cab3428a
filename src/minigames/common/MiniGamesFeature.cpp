#include "app/Features.h"

namespace game {

FeatureRules BlackJackFeature, RouletteFeature;

/// The small games that are ready when the others have been.
void MiniGamesFeature(ecs::Feature& features, Contexts& contexts) {
    AddFeatures(features, contexts, {BlackJackFeature, RouletteFeature});
}

}  // namespace game
