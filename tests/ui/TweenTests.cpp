/*
 * Follows tweens from their start to their removal, as the rules see them. A frame moves them on,
 * calls the callback of one whose time is up and marks it completed; the feature's Cleanup then
 * removes it. Cleanup has to come after the rules have looked, since nothing of a completed tween
 * is left afterwards.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Tween.h"
#include "engine/Views.h"
#include "ui/tween/TweenFeature.h"

namespace game {

FeatureRules TweenFeature;

TEST_F(Views, RulesSeeATweenUntilItHasEnded) {
    Contexts contexts;
    TweenContext& tweens = contexts.tween();
    ecs::Feature feature;
    TweenFeature(feature, contexts);
    std::string told;
    // A frame, as the rules see it.
    const auto see = [&] {
        Frame();
        for (const TweenEntity& tween : tweens.GetGroup(TweenMatcher::MainTween()).entities())
            told += tween.isCompleted() ? "completed " : "running ";
        feature.Cleanup();
        told += std::to_string(tweens.count()) + ", ";
    };
    engine::SceneObject &first = Load("<View/>"), &second = Load("<View/>");
    const auto start = [&](engine::SceneObject& target) {
        StartTween(tweens, TweenType::MoveChecker, target, {{.2f, {}}}, [&] { told += "landed "; });
    };
    start(first);
    see();
    see();
    // The tween lasts 0.2 seconds, two frames. In the second one the callback comes before the
    // rules see the mark, hence landed before completed, and then the count drops to 0.
    EXPECT_EQ(std::exchange(told, {}), "running 1, landed completed 0, ");
    start(first);
    start(second);
    engine::CancelTweens(first);
    second.Destroy();
    see();
    // A cancelled tween and one whose target is destroyed are seen once more, still running, and
    // then removed. Neither calls its callback.
    EXPECT_EQ(told, "running running 0, ");
}

TEST_F(Views, ATweenWhoseEndFailsStopsNoOther) {
    Contexts contexts;
    ecs::Feature feature;
    TweenFeature(feature, contexts);
    engine::SceneObject& target = Load("<View/>");
    int ended = 0;
    for (int i = 0; i < 3; ++i)
        StartTween(contexts.tween(), TweenType::MoveChecker, target, {{.1f, {}}}, [&] {
            // Only the first callback throws. The other two must still be called, and the failed
            // tween counts as completed too.
            if (++ended == 1) throw std::runtime_error("the first");
        });
    Frame();
    EXPECT_EQ(ended, 3);
    EXPECT_EQ(contexts.tween().GetGroup(TweenMatcher::Completed()).count(), 3u) << "rules needn't wait for it";
    feature.Cleanup();
    EXPECT_EQ(contexts.tween().count(), 0u);
}

}  // namespace game
