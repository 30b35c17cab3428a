#include "contexts/Contexts.h"
#include "contexts/Tween.h"
#include "engine/Views.h"
#include "ui/tween/TweenFeature.h"

namespace game {

TEST_F(Views, RulesSeeATweenUntilItHasEnded) {
    Contexts contexts;
    TweenContext& tweens = contexts.tween();
    TweenFeature feature(contexts);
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
    EXPECT_EQ(std::exchange(told, {}), "running 1, landed completed 0, ");
    start(first);
    start(second);
    engine::CancelTweens(first);
    second.Destroy();
    see();
    EXPECT_EQ(told, "running running 0, ");
}

}  // namespace game
