#include "app/Features.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"

namespace game {

FeatureRules ChallengeDataFeature, ChallengeScreenFeature, ChallengeTimeFeature, GiftsFeature, PathAnimationFeature;

/// The challenge: a path of boards, with a prize at its end.
void ChallengeFeature(ecs::Feature& challenge, Contexts& contexts) {
    AddFeatures(
        challenge, contexts,
        {ChallengeDataFeature, ChallengeScreenFeature, GiftsFeature, ChallengeTimeFeature, PathAnimationFeature});
    challenge.Add<ecs::NextFrameCleanupSystem>(contexts.challenge(), ChallengeMatcher::ReadyToDestroy());
}

}  // namespace game
