/*
 * Runs animators, clip players, tweens and eases frame by frame and compares what they did with
 * what was due. The fixture registers an animator as XML text; the popup loaded with it carries
 * components that write to one shared list when states change or clip events fire. Tests set
 * parameters, run frames and take the list, so an expected order covers what came since the
 * previous take. The figures follow from frames of .1 s: a clip of .4 s advances by a quarter in
 * one.
 */
#include "Views.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Shared by the behaviours and panels, which are created from XML and so hold no reference to the
// running test. It outlives a test, which is why the fixture's constructor clears it.
std::vector<std::string> told;

std::vector<std::string> TakeTold() { return std::exchange(told, {}); }

/// Tells what happens to the states, and switches the object off when it gets to one of them.
class Witness : public StateBehaviour {
public:
    static const ComponentClass type;

    void Enter(Animator& animator, const AnimatorState& state) override {
        told.push_back("+" + state.name);
        // With Show set, as in the trigger test, the object stays active, so Hidden can be left
        // again.
        if (state.name == _last && !animator.GetBool("Show")) animator.object().SetActive(false);
    }
    void Exit(Animator&, const AnimatorState& state) override { told.push_back("-" + state.name); }

private:
    std::string _last;
};

// Ties the XML attribute "last" to _last; the initializer of a static member may reach the private
// field.
const ComponentClass Witness::type = Describe<Witness>("Witness", {{"last", &Witness::_last}});

class Panel : public Component {
public:
    static const ComponentClass type;

    void Launch(int count) { told.push_back("launch " + std::to_string(count)); }

    float fill = 0;
    Color color;
};

const ComponentClass Panel::type =
    Describe<Panel>("Panel", {{"fill", &Panel::fill}, {"color", &Panel::color}}, {{"Launch", &Panel::Launch}});

class AnimationTests : public Views {
protected:
    AnimationTests() {
        told.clear();
        // Times in a clip are shares of its length, not seconds: the event at 0.6 of "in" is due
        // after .24 s, thus with the third step of .1 s. The way from Hiding to Hidden lasts as
        // long as the clip "out", two frames.
        files["animators/popup.xml"] = R"(
            <Animator name="popup" start="Initial">
              <Parameter name="Show" type="bool"/>
              <Parameter name="Speed" type="float" value="1"/>
              <Parameter name="Skip" type="trigger"/>
              <State name="Initial" behaviour="Witness"><To state="Shown" when="Show"/></State>
              <State name="Shown" clip="in" speed="Speed" behaviour="Witness"><To state="Hiding" when="!Show"/></State>
              <State name="Hiding" behaviour="Witness"><To state="Hidden" clip="out" at="end"/></State>
              <State name="Hidden"><Witness last="Hidden"/><To state="Shown" when="Show"/></State>
              <Any><To state="Hidden" when="Skip"/></Any>
            </Animator>
            <Clip name="in" length="0.4">
              <Track property="scale"><Key at="0" value="0.5"/><Key at="1" value="1"/></Track>
              <Track of="Inner" property="Panel.fill" ease="in-quad"><Key at="0.5" value="0"/><Key at="1" value="8"/></Track>
              <Track of="Inner" property="Panel.color"><Key at="0" value="brass"/><Key at="1" value="#000000"/></Track>
              <Event at="0" call="Launch 1"/>
              <Event at="0.6" call="Launch 2"/>
              <Event at="1" call="Panel.Launch 3"/>
            </Clip>
            <Clip name="out" length="0.2"/>)";
    }

    SceneObject& LoadPopup() {
        // Two panels: the tracks of Inner must change the inner one, and an event is told once
        // although both have a Launch.
        return Load("<Popup name='Popup' animator='popup'><Panel/><Object name='Inner'><Panel/></Object></Popup>");
    }
};

}  // namespace

TEST_F(AnimationTests, StatesAreLeftAndEnteredInOrder) {
    SceneObject& popup = LoadPopup();
    Animator& animator = *popup.GetComponent<Animator>();
    animator.SetBool("Show", true);
    EXPECT_EQ(animator.currentState(), "");
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("+Initial"));
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("-Initial", "+Shown", "launch 1"));
    Frames(10);
    EXPECT_THAT(TakeTold(), ElementsAre("launch 2", "launch 3"));

    animator.SetBool("Show", false);
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("-Shown", "+Hiding"));
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("-Hiding"));  // on the way, nothing is entered yet
    // Half of "out" has passed, .1 of its .2 s.
    Frame();
    EXPECT_THAT(TakeTold(), IsEmpty());
    Frame();
    EXPECT_THAT(TakeTold(), ElementsAre("+Hidden"));
    EXPECT_FALSE(popup.activeSelf());  // by its own behaviour, which mustn't count as leaving the state

    animator.SetBool("Show", true);  // lost: it isn't running
    popup.SetActive(true);
    // Switched on again, the animator starts over at Initial. Had Show been kept, Shown would
    // follow in the second of these frames.
    Frames(3);
    EXPECT_THAT(TakeTold(), ElementsAre("+Initial"));
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(AnimationTests, ClipsDrivePlacesAndFieldsAtTheSpeedOfTheirState) {
    SceneObject& popup = LoadPopup();
    Animator& animator = *popup.GetComponent<Animator>();
    Panel& panel = *popup.Find("Inner")->GetComponent<Panel>();
    animator.SetBool("Show", true);
    // Enters Shown at a quarter of its clip; Show is set to keep the way to Hiding shut. The first
    // frame applies that place without advancing, so the scale is .5 + .25 * .5 = .625.
    animator.Play("Shown", .25f);
    Frame();
    EXPECT_FLOAT_EQ(popup.transform().localScale().x, .625f);
    EXPECT_FLOAT_EQ(panel.fill, 0);
    Frames(2);
    EXPECT_FLOAT_EQ(animator.normalizedTime(), .75f);
    // Halfway between the keys at .5 and 1, the quadratic ease gives .5 * .5 = .25 of 8. The
    // colour has gone three quarters of its way to black, which leaves a quarter of the red.
    EXPECT_FLOAT_EQ(panel.fill, 2);
    EXPECT_NEAR(panel.color.r, .2, .001);

    animator.SetFloat("Speed", .5f);
    Frame();
    EXPECT_FLOAT_EQ(animator.normalizedTime(), .875f);
    Frames(9);
    EXPECT_FLOAT_EQ(panel.fill, 8);
}

TEST_F(AnimationTests, ATriggerCountsOnce) {
    Animator& animator = *LoadPopup().GetComponent<Animator>();
    animator.SetBool("Show", true);
    Frames(3);
    animator.SetTrigger("Skip");
    TakeTold();
    // Skip leads to Hidden and, as Show is still true, the next frame leads back to Shown. A
    // trigger that wasn't used up would lead to Hidden again in the third.
    Frames(3);
    EXPECT_THAT(TakeTold(), ElementsAre("-Shown", "+Hidden", "-Hidden", "+Shown", "launch 1"));
}

TEST_F(AnimationTests, MistakesInAnimatorsAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"<Animator start='B'>\n<State name='A'/></Animator>", ":1: There is no state 'B'"},
        {"<Animator start='A'>\n<State name='A'><To state='B' at='end'/></State></Animator>",
         ":2: There is no state 'B'"},
        {"<Animator start='A'>\n<State name='A' clip='in'/></Animator>", ":2: There is no clip 'in'"},
        {"<Animator start='A'>\n<State name='A' behaviour='Panel'/></Animator>",
         ":2: There is no state behaviour 'Panel'"},
        {"<Animator start='A'>\n<State name='A'><To state='A' when='Show'/></State></Animator>",
         ":2: There is no parameter 'Show'"},
        {"<Animator start='A'>\n<State name='A'/></Animator><Clip name='c'>\n<Track of='B' property='x'/></Clip>",
         ":3: There is no object 'B'"},
        {"<Animator start='A'>\n<State name='A'/></Animator><Clip name='c'>\n<Track property='xx'/></Clip>",
         ":3: An object has no 'xx'"},
        {"<Animator start='A'>\n<State name='A'/></Animator><Clip name='c'>\n<Track property='Panel.fil'/></Clip>",
         ":3: <Panel> has no 'fil'"},
        {"<Animator start='A'>\n<State name='A'/></Animator><Clip name='c'>\n<Event call='Lunch'/></Clip>",
         ":3: There is no operation 'Lunch'"},
    };
    int number = 0;
    for (const auto& [text, mistake] : cases) {
        // The view has a Panel, so "Panel.fil" and "Lunch" fail at the member and not for lack of
        // the component.
        const std::string name = "a" + std::to_string(++number);
        files["animators/" + name + ".xml"] = text;
        EXPECT_THAT(MistakesOf("<View animator='" + name + "'><Panel/></View>"),
                    HasSubstr("animators/" + name + ".xml" + mistake));
    }
}

TEST_F(AnimationTests, ClipsPlayOneAfterTheOther) {
    files["animators/chest.xml"] = R"(
        <Clip name="open" length="0.2"><Event at="1" call="Launch 1"/></Clip>
        <Clip name="shine" length="0.2" loop="true"><Event at="0" call="Launch 2"/><Event at="0.5" call="Launch 3"/></Clip>)";
    SceneObject& chest =
        Load("<View><Object name='Chest'><Panel/><ClipPlayer clips='chest' play='open'/></Object></View>");
    ClipPlayer& player = *chest.Find("Chest")->GetComponent<ClipPlayer>();
    player.Queue("shine");
    Frames(3);
    EXPECT_THAT(TakeTold(), ElementsAre("launch 1"));
    // The loop is at 0, .5, 0, .5 and 0 in these frames: reaching the end counts as the beginning,
    // whose event fires again.
    Frames(5);
    EXPECT_THAT(TakeTold(), ElementsAre("launch 2", "launch 3", "launch 2", "launch 3", "launch 2"));
    player.Play("open");
    Frames(3);
    EXPECT_FALSE(player.isPlaying());
    EXPECT_THAT(player.names(), ElementsAre("open", "shine"));
}

TEST_F(AnimationTests, TweensRunTheirStepsAndEndWithTheirTarget) {
    SceneObject& target = SceneObject::Create("target");
    std::vector<float> shares;
    const auto add = [&](float share) { shares.push_back(share); };
    int completed = 0;
    // Takes seven frames: two for the first step, one for the pause, which has no function to
    // call, and four for the last step, which goes there and back. Halfway there its ease gives .5
    // * .5 = .25, then come 1, .25 and 0.
    StartTween(target, {{.2f, add}, {.1f, {}}, {.4f, add, Ease::InQuad, true}}, [&] { ++completed; });
    Frames(3);
    EXPECT_THAT(shares, ElementsAre(.5f, 1, 0));
    Frames(3);
    EXPECT_EQ(completed, 0);
    Frame();
    EXPECT_THAT(std::vector(shares.begin() + 3, shares.end()),
                testing::Pointwise(testing::FloatNear(.001f), {.25f, 1.f, .25f, 0.f}));
    EXPECT_EQ(completed, 1);

    shares.clear();
    StartTween(target, {{1, add}}, [&] { ++completed; });
    const int other = StartTween(target, {{1, add}}, [&] { ++completed; });
    CancelTween(other);
    Frame();
    EXPECT_EQ(shares.size(), 1u);
    target.DestroyNow();
    // Twice the time the tween would need, so a step or completion that outlived the target would
    // show.
    Frames(20);
    EXPECT_EQ(shares.size(), 1u);
    EXPECT_EQ(completed, 1);
}

TEST_F(AnimationTests, LessMotionIsThereAtOnceAndStaysAsLong) {
    isMotionReduced(true);
    SceneObject& popup = LoadPopup();
    popup.GetComponent<Animator>()->SetBool("Show", true);
    Frames(2);
    // With motion the scale would still be .5, as Shown has just been entered. The events keep
    // their times even so: "launch 2" hasn't come.
    EXPECT_FLOAT_EQ(popup.transform().localScale().x, 1);
    isMotionReduced(false);
    EXPECT_THAT(TakeTold(), ElementsAre("+Initial", "-Initial", "+Shown", "launch 1"));
}

TEST(EaseTests, EveryEaseBeginsAndEndsInPlace) {
    for (const EnumNames::Member& member : EnumTypeOf(Ease()).members) {
        const Ease ease{member.value};
        // Steep curves need the tolerance: InCirc at .9999 is 1 - sqrt(1 - .9999 * .9999), about
        // .986.
        EXPECT_NEAR(Eased(ease, .0001f), 0, .02) << member.name;
        EXPECT_NEAR(Eased(ease, .9999f), 1, .02) << member.name;
    }
    const std::tuple<Ease, float, float> values[] = {
        {Ease::OutCubic, .5f, .875f}, {Ease::InBack, .42f, -.1f},     {Ease::OutBack, .58f, 1.1f},
        {Ease::InCirc, .6f, .2f},     {Ease::InOutSine, .25f, .146f}, {Ease::InOutQuad, .75f, .875f},
        {Ease::Out, .5f, .685f},      {Ease::Popup, .5f, .994f},
    };
    for (const auto& [ease, time, value] : values) EXPECT_NEAR(Eased(ease, time), value, .005) << int(ease);
}

TEST(EaseTests, CurvesPassThroughTheirPoints) {
    const Curve curve({{0, 0}, {.4f, 1.2f}, {1, 1}});
    for (const Vector2 point : {Vector2{-1, 0}, {0, 0}, {.4f, 1.2f}, {1, 1}, {5, 1}})
        EXPECT_NEAR(curve.At(point.x), point.y, .001);
    // A straight line would be at .6 here; the check leaves the curve some freedom in its shape.
    EXPECT_GT(curve.At(.2f), .4f);
}
