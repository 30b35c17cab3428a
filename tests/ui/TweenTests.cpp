#include "contexts/Contexts.h"
#include "contexts/Tween.h"
#include "engine/Views.h"
#include "engine/ui/Image.h"
#include "ui/tween/Tween.h"
#include "ui/tween/TweenFeature.h"

namespace game {

using engine::Vector3;
using testing::ElementsAre;

class TweenTests : public Views {
protected:
    /// A tenth of a second.
    void Pass() {
        Frame();
        systems.Execute();
        systems.Cleanup();
    }

    Contexts contexts;
    TweenContext& tweens = contexts.tween();
    TweenFeature systems{contexts};
    engine::SceneObject& object = Load("<View><Image alpha='0.5'/></View>");
    engine::Transform& place = object.transform();
};

TEST_F(TweenTests, AMoveBeginsWhereTheObjectIsAndEndsAtItsTarget) {
    place.position({100, 10, 0});
    std::vector<std::string> told;
    std::vector<float> way;
    Tween(tweens)
        .SetInitialValues(object, .3f)
        .SetMoveX(400)
        .SetOnStart([&] { told.push_back("start"); })
        .SetOnComplete([&] { told.push_back("complete"); })
        .AddOnComplete([&] { told.push_back("before"); });
    for (int i = 0; i < 5; ++i) {
        Pass();
        way.push_back(std::round(place.position().x));
    }
    EXPECT_THAT(way, ElementsAre(100, 200, 300, 400, 400));
    EXPECT_EQ(place.position().y, 10);
    EXPECT_THAT(told, ElementsAre("start", "before", "complete"));
    EXPECT_EQ(tweens.count(), 0u);
}

TEST_F(TweenTests, OneThatFailsStopsNoOther) {
    int ended = 0;
    for (int i = 0; i < 3; ++i)
        Tween(tweens).SetInitialValues(object, .1f).SetOnComplete([&] {
            if (++ended == 1) throw std::runtime_error("the first");
        });
    for (int i = 0; i < 4; ++i) Pass();
    EXPECT_EQ(ended, 3);
    EXPECT_EQ(tweens.count(), 0u);
}

TEST_F(TweenTests, EverythingThatATweenChangesComesToItsEnd) {
    float value = -1;
    Tween(tweens)
        .SetInitialValues(object, 1)
        .SetMove({100, 0, 0})
        .SetPositionAnchor({50, 100, 0})
        .SetScale({2, 2, 1}, true)
        .SetAlphaImage(*object.GetComponent<engine::Image>(), 1)
        .SetLocalRotation({0, 0, 350})
        .SetValue([&](float now) { value = now; }, 0, 100)
        .SetEasing(TweenEasing::OutQuad);
    for (int i = 0; i < 6; ++i) Pass();
    EXPECT_NEAR(place.position().x, 50, .01);  // no easing on a curve
    EXPECT_NEAR(place.position().y, 50, .01);
    EXPECT_NEAR(place.localScale().x, 2, .01);
    EXPECT_NEAR(place.localAngles().z, 352.5, .01);
    EXPECT_NEAR(value, 75, .01);
    for (int i = 0; i < 6; ++i) Pass();
    EXPECT_NEAR(place.position().x, 100, .01);
    EXPECT_NEAR(place.localScale().x, 1, .01);
    EXPECT_NEAR(place.localAngles().z, 350, .01);
    EXPECT_EQ(object.GetComponent<engine::Image>()->alpha(), 1);
    EXPECT_EQ(value, 100);
}

TEST_F(TweenTests, ACancelledOneStopsSilently) {
    bool isComplete = false;
    Tween(tweens, TweenType::MoveChecker).SetInitialValues(object, .1f).SetMoveX(50).SetOnComplete([&] {
        isComplete = true;
    });
    TweenEntity& tween = *GetAnimations(tweens, object).front();
    EXPECT_EQ(GetMainAnimation(tween), TweenType::MoveChecker);
    CancelTweens(tweens, object);
    EXPECT_EQ(GetMainAnimation(tween), TweenType::None);
    for (int i = 0; i < 4; ++i) Pass();
    EXPECT_EQ(place.position().x, 0);
    EXPECT_FALSE(isComplete);
    EXPECT_EQ(tweens.count(), 0u);
}

TEST_F(TweenTests, ATweenEndsWithItsObject) {
    Tween(tweens).SetInitialValues(object, 10).SetMoveX(50);
    Pass();
    object.Destroy();
    Pass();
    EXPECT_EQ(tweens.count(), 0u);
}

TEST_F(TweenTests, TheNextOfASequenceIsMadeWhenTheOneBeforeIsComplete) {
    int made = 0;
    const auto next = [&] {
        ++made;
        Tween tween(tweens);
        tween.SetInitialValues(object, 0);
        return tween;
    };
    TweenSequence().Append(next).Append(next).Append(next).Run();
    std::vector<int> counts;
    for (int i = 0; i < 4; ++i) {
        counts.push_back(made);
        Pass();
    }
    EXPECT_THAT(counts, ElementsAre(1, 2, 3, 3));
}

TEST_F(TweenTests, TurnsTakeTheShortWay) {
    const std::vector<std::array<float, 3>> cases = {
        {350, 10, 370}, {10, 350, -10}, {0, 90, 90}, {0, 180, -180}, {190, 10, 370}};
    for (const auto& [from, to, expected] : cases) EXPECT_EQ(ClosestRot(from, to), expected) << from << " to " << to;
}

}  // namespace game
