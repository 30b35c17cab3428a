/*
 * Runs a behaviour of an animator state and checks what it leaves in the game flow context once
 * that state is left. Make writes the animator, loads a view that uses it and runs a frame; Leave
 * then plays the state without behaviours for another frame. Assets come from the files map, so
 * they have to be in it before the view is loaded.
 */
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "engine/Views.h"
#include "engine/animation/Animator.h"

namespace game {

/// An animator whose state First has the behaviours, and Second has none.
class StateTests : public Views {
protected:
    StateTests() {
        contexts.Reset();
        files["animators/next.xml"] = R"(
            <Animator name="next" start="A"><Parameter name="Go" type="bool"/><Parameter name="Stop" type="bool"/>
              <State name="A"/></Animator>)";
    }
    ~StateTests() override { contexts.Reset(); }

    // Both arguments are XML: behaviours goes inside the state First, components into the view
    // beside the object Next.
    engine::Animator& Make(const std::string& behaviours, const std::string& components = "") {
        files["animators/states.xml"] = R"(
            <Animator name="states" start="First"><Parameter name="blinkSyncTime" type="float" value="0.75"/>
              <State name="First" clip="first">)" +
                                        behaviours + R"(</State><State name="Second"/></Animator>
            <Clip name="first" length="2"/>)";
        engine::SceneObject& object =
            Load("<View animator='states'>" + components + "<Object name='Next' animator='next'/></View>");
        // First is played for a frame, so that Leave has a running state to leave.
        Frame();
        return *object.GetComponent<engine::Animator>();
    }
    void Leave(engine::Animator& animator) {
        animator.Play("Second");
        Frame();
    }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(StateTests, ACollectedRewardAsksForTheNext) {
    Leave(Make("<GenericCollectStateMachineBehaviour/>"));
    EXPECT_EQ(contexts.gameFlow().GetGroup(GameFlowMatcher::ShowNextCollectReward()).count(), 1u);
}

}  // namespace game
