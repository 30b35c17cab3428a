/*
 * Follows routines, which are coroutines started on a component, and the stage's timers through
 * stepped frames. Each routine writes what it does to a list of steps, and the tests compare that
 * list after running frames. A guard inside some of them shows when a suspended routine is really
 * destroyed.
 */
#include "Stepped.h"
#include "engine/scene/Fields.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Runner : public Component {
public:
    static const ComponentClass type;
};

const ComponentClass Runner::type = Describe<Runner>("Runner");

using Steps = std::vector<std::string>;

/// Tells when it is destroyed.
struct Guard {
    Steps& steps;
    ~Guard() { steps.push_back("released"); }
};

class RoutineTests : public Stepped {
protected:
    Runner& runner = SceneObject::Create("runner").AddComponent<Runner>();
    Steps steps;
};

Routine Child(Steps& steps, std::string name) {
    steps.push_back(name + " begins");
    co_await NextFrame();
    steps.push_back(name + " ends");
}

Routine Parent(Steps& steps) {
    co_await Child(steps, "first, with a name too long to be kept in place");
    co_await Seconds(.3);
    steps.push_back("after a while");
    co_await EndOfFrame();
    steps.push_back("end of frame");
}

Routine Failing(Steps& steps) {
    co_await NextFrame();
    steps.push_back("fails");
    // Thrown after a wait, so it comes from a later frame and not from the caller's stack; it has
    // to pass through co_await to whoever waits.
    throw std::runtime_error("no luck");
}

Routine Careful(Steps& steps) {
    try {
        co_await Failing(steps);
    } catch (const std::runtime_error&) {
        steps.push_back("caught");
    }
    co_await Failing(steps);
}

Routine Endless(Steps& steps) {
    const Guard guard{steps};
    for (;;) {
        steps.push_back("step");
        co_await NextFrame();
    }
}

Routine StoppingItself(Component& owner, Steps& steps) {
    const Guard guard{steps};
    co_await NextFrame();
    // Ends this routine from within, yet it runs on to its next wait before it is destroyed.
    owner.object().SetActive(false);
    steps.push_back("still here");
    co_await NextFrame();
    steps.push_back("never");
}

}  // namespace

TEST_F(RoutineTests, GoesOnWhenItsWaitIsOver) {
    runner.StartRoutine(Parent(steps));
    EXPECT_EQ(steps.size(), 1u);  // the first step runs at once
    Frame();
    EXPECT_EQ(steps.size(), 2u);
    // The .3 seconds begin in the frame that ended the child. With a tenth of a second a frame,
    // two more aren't enough; the third, taken apart below, is.
    Frames(2);
    EXPECT_EQ(steps.size(), 2u);
    stage.BeginFrame();
    stage.RunHooks();
    EXPECT_EQ(steps.back(), "after a while");
    stage.RunLateHooks();
    EXPECT_EQ(steps.back(), "end of frame");
}

TEST_F(RoutineTests, FailuresReachTheCallerOrTheLog) {
    runner.StartRoutine(Careful(steps));
    Frames(5);
    EXPECT_THAT(steps, ElementsAre("fails", "caught", "fails"));
    EXPECT_THAT(complaints, ElementsAre("runtime_error: no luck"));
}

TEST_F(RoutineTests, EndsWhenStoppedOrDisabled) {
    const int first = runner.StartRoutine(Endless(steps));
    Frame();
    runner.StopRoutine(first);
    // One step at the start and one in the frame; the guard is released inside StopRoutine.
    EXPECT_THAT(steps, ElementsAre("step", "step", "released"));

    steps.clear();
    runner.StartRoutine(Endless(steps));
    runner.object().SetActive(false);
    Frame();
    EXPECT_THAT(steps, ElementsAre("step", "released"));
}

TEST_F(RoutineTests, MayEndItself) {
    runner.StartRoutine(StoppingItself(runner, steps));
    Frames(3);
    EXPECT_THAT(steps, ElementsAre("still here", "released"));
}

TEST_F(RoutineTests, TimersRunOnceInOrderUnlessCancelled) {
    // The step is copied because it is a parameter, gone when add returns.
    const auto add = [&](const char* step) { return [&, step] { steps.push_back(step); }; };
    stage.After(.5, add("late")).Forget();
    stage.After(0, add("next frame")).Forget();
    // A timer set by a timer waits for a later frame, even with no delay.
    stage.After(.2, [&] { stage.After(0, add("a frame after")).Forget(); }).Forget();
    Subscription cancelled = stage.After(.1, add("never"));
    cancelled.End();
    EXPECT_THAT(steps, IsEmpty());
    Frame();
    EXPECT_THAT(steps, ElementsAre("next frame"));
    Frame();
    EXPECT_THAT(steps, ElementsAre("next frame"));
    Frames(2);
    EXPECT_THAT(steps, ElementsAre("next frame", "a frame after"));
    Frames(10);
    EXPECT_THAT(steps, ElementsAre("next frame", "a frame after", "late"));
}
