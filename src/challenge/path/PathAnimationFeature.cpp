#include "app/Features.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {

/// Seconds that the light takes to the next stop, and that stop to open, whether or not anybody sees it.
constexpr double walkTime = 1, unlockTime = .9;

static bool IsWalk(ChallengeContext& challenge, ChallengePathAnimationState state) {
    return challenge.hasPathAnimation() && challenge.pathAnimation().AnimationState == state;
}

static void ReplaceState(ChallengeContext& challenge, ChallengePathAnimationState state) {
    PathAnimationComponent walk = challenge.pathAnimation();
    walk.AnimationState = state;
    challenge.Put(std::move(walk));
}

/// Nothing opens behind the last step.
static bool IsFromLast(ChallengeContext& challenge) {
    const ChallengeEntity* from = FindBenchmark(challenge, challenge.pathAnimation().FromBenchmarkId);
    return !from || from->benchmark().Order == challenge.challengeProgress().Total - 1;
}

/// The way that the player has come since, as soon as the road is to be seen. Others wait until it is over.
void PathAnimationFeature(ecs::Feature& path, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    auto& end = path.Keep<engine::Subscription>();

    const auto endWalk = [&] {
        if (!IsWalk(challenge, ChallengePathAnimationState::Play)) return;
        ReplaceState(challenge, ChallengePathAnimationState::Ended);
        if (IsFromLast(challenge)) return;
        challenge.isPlayingUnlockAnimation(true);
        end = engine::Stage::current().After(unlockTime, [&] { challenge.isPlayingUnlockAnimation(false); });
    };
    path.EachFrame("PlayPathAnimationSystem", [&, endWalk] {
        if (!IsWalk(challenge, ChallengePathAnimationState::Pending) ||
            IsNotIn(contexts.gameFlow(), GameState::Challenge) || challenge.isBlockBenchmarkUpdateInChallengeScreen())
            return;
        challenge.isPlayingUnlockAnimation(false);
        ReplaceState(challenge, ChallengePathAnimationState::Play);
        contexts.dI().soundManager()->PlayOnce(SoundsEnum::ChallengeProgression, SoundGroup::SoundEffect);
        end = engine::Stage::current().After(walkTime, endWalk);
    });
}

}  // namespace game
