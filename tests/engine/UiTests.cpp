/*
 * Loads small views from markup, sends window events through the event system, and reads back
 * names, places, values and told events. What the listening components tell is gathered in one
 * list for the whole file, which the tests that use it empty between steps. The event system and
 * the screen are shared as well, so the fixture sets them back before each of its tests. Places
 * that layout rules decide are read only after a layout pass or a frame, and whatever glides,
 * springs or flies is given a counted number of frames.
 */
#include <cmath>
#include <numeric>

#include "Views.h"
#include "engine/FrameLoop.h"
#include "engine/ui/Button.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Fill.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollOptimizeView.h"
#include "engine/ui/ScrollSnap.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Kind = WindowEvent::Kind;

std::vector<std::string> told;

std::vector<std::string> TakeTold() { return std::exchange(told, {}); }

/// Tells the events of the kinds that it is set to.
class Listener : public Component, public EventReceiver {
public:
    static const ComponentClass type;
    std::vector<EventKind> kinds;

    bool Receives(EventKind kind) const override { return std::ranges::find(kinds, kind) != kinds.end(); }
    void OnEvent(EventKind kind, const EventData&) override {
        // Stands in the order of EventKind, whose number picks the word; a kind added there needs
        // its word at the same place here.
        static constexpr const char* names[] = {"enter",     "exit",   "down",   "up",     "click",    "drag",
                                                "drop",      "scroll", "update", "select", "deselect", "move",
                                                "potential", "begin",  "end",    "submit", "cancel"};
        told.push_back(object().name() + " " + names[static_cast<int>(kind)]);
    }
};

const ComponentClass Listener::type = Describe<Listener>("Listener");

class UiTests : public Views {
protected:
    // The list, the event system and the screen outlive a test: without the reset, a selection or
    // another test's screen size could reach into the next one. Back is named before Front, so a
    // canvas sorted into Front lies above.
    UiTests() {
        told.clear();
        EventSystem::current().Reset();
        Screen::current() = {};
        Canvas::SortingLayers({"Back", "Front"});
    }

    /// Points are in the world: (0, 0) is the middle of the screen.
    static WindowEvent At(Kind kind, Vector2 point) {
        // Uses the screen of this moment, so a test that changes the screen must do so before it
        // makes its events.
        return {.kind = kind, .position = Screen::current().ToPixels(point)};
    }
    // One update takes the whole list, and no frame runs; a test of motion that needs time calls
    // Frame itself.
    static void Do(std::vector<WindowEvent> events) { EventSystem::current().Update(events); }
    static void Tap(Vector2 point) { Do({At(Kind::PointerDown, point), At(Kind::PointerUp, point)}); }
    static void Press(Key key, bool isShift = false) { Do({{.kind = Kind::KeyDown, .key = key, .isShift = isShift}}); }
    static void Type(const std::string& text) { Do({{.kind = Kind::Typed, .text = text}}); }
    static std::string Touched(Vector2 point) {
        const SceneObject* object = Canvas::ObjectAt(point);
        return object ? object->name() : "nothing";
    }
};

}  // namespace

TEST_F(UiTests, ThePointerTouchesWhatIsInFront) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Image name="Back" size="800 800"/>
        <Object name="Window" size="400 400"><RectMask/><Image name="Wide" size="900 100"/></Object>
        <Image name="Decoration" size="50 50" hits="false"/>
        <Object name="Frozen" at="0 300"><CanvasGroup hits="false"/><Image name="Ghost" size="100 100"/></Object>
        <Object name="Above" at="-300 -300" size="100 100"><Canvas overrides="true" sorting="Front"/><Image name="Raised"/></Object>
        <Image name="Later" at="-300 -300" size="100 100"/>
        <Image name="Turned" at="300 -300" size="200 20" angle="90"/>
        <Image name="Field" at="90 -360" size="80 80"/>
        <Button name="Small" at="0 -300" size="40 40"><Image hits="true"/></Button>
        <Button name="Next" at="90 -300" size="40 40"><Image hits="true"/></Button>
    </View>)");
    // A receiver of clicks is not passed over for a small button nearby: (90, -330) lies inside
    // Field, and Next, though only 10 away, doesn't take the touch.
    view.Find("Field")->AddComponent<Listener>().kinds = {EventKind::PointerClick};
    EXPECT_EQ(Touched({0, 0}), "Wide");
    EXPECT_EQ(Touched({300, 0}), "Back") << "the mask ends before";
    EXPECT_EQ(Touched({450, 0}), "nothing");
    EXPECT_EQ(Touched({0, 300}), "Back") << "a group may let the pointer through";
    EXPECT_EQ(Touched({-300, -300}), "Raised") << "a canvas of its own stands where its sorting says";
    // Turned by 90 degrees, the bar of 200 by 20 covers x from 290 to 310 and y from -400 to -200.
    // So this point hits, and (380, -300), which the bar would cover unturned, does not.
    EXPECT_EQ(Touched({300, -220}), "Turned");
    EXPECT_EQ(Touched({380, -300}), "Back");
    // Small ends 20 from its middle, so this point is 15 beyond its edges both ways and still
    // counts. At 40 the point is 20 from Small and 30 from Next, so Small wins; at 50 it is the
    // other way round. At -60 it is 40 away, which is too far.
    EXPECT_EQ(Touched({35, -335}), "Small") << "fingers are broad";
    EXPECT_EQ(Touched({40, -300}), "Small") << "it is the nearest";
    EXPECT_EQ(Touched({50, -300}), "Next");
    EXPECT_EQ(Touched({-60, -300}), "Back");
    EXPECT_EQ(Touched({90, -330}), "Field") << "it takes taps, too";
}

TEST_F(UiTests, EventsGoToTheNearestReceiversOfTheirKind) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Object name="Panel" size="600 600"><Object name="Row" size="400 400"><Image name="Icon" size="200 200"/></Object></Object>
        <Image name="Other" at="600 0" size="200 200"/></View>)");
    // Adds another listener with each call, so Row ends up with two that take clicks, and one
    // click is told twice.
    const auto listen = [&](const char* name, std::vector<EventKind> kinds) {
        view.Find(name)->AddComponent<Listener>().kinds = std::move(kinds);
    };
    listen("Row", {EventKind::PointerClick, EventKind::PointerEnter, EventKind::PointerExit, EventKind::Select,
                   EventKind::Deselect});
    listen("Row", {EventKind::PointerClick});
    listen("Panel", {EventKind::PointerClick, EventKind::InitializePotentialDrag, EventKind::BeginDrag, EventKind::Drag,
                     EventKind::EndDrag, EventKind::Scroll});
    listen("Other", {EventKind::Drop});

    // Icon is what is hit, but it receives nothing itself. Row stands nearer than Panel and keeps
    // the click from it; Panel gets the potential drag, because Row doesn't receive that kind.
    Tap({0, 0});
    EXPECT_THAT(TakeTold(), ElementsAre("Row enter", "Row select", "Panel potential", "Row click", "Row click"));
    // Row is still entered and selected, so neither is told again, and 5 units are too little to
    // begin a drag.
    Do({At(Kind::PointerDown, {0, 0}), At(Kind::PointerMoved, {5, 0})});
    EXPECT_THAT(TakeTold(), ElementsAre("Panel potential")) << "a finger trembles";
    Do({At(Kind::PointerMoved, {600, 0})});
    EXPECT_THAT(TakeTold(), ElementsAre("Row exit", "Panel begin", "Panel drag"));
    Do({At(Kind::PointerUp, {600, 0})});
    EXPECT_THAT(TakeTold(), ElementsAre("Other drop", "Panel end"));
    Tap({0, 500});
    EXPECT_THAT(TakeTold(), ElementsAre("Row deselect")) << "a press on nothing ends the selection";
    Do({At(Kind::PointerMoved, {0, 0}), {.kind = Kind::Wheel, .delta = {0, 1}}});
    EXPECT_THAT(TakeTold(), ElementsAre("Row enter", "Panel scroll"));

    const WindowEvent lost{.kind = Kind::PointerLost};
    Do({At(Kind::PointerDown, {0, 0}), lost});
    EXPECT_THAT(TakeTold(), ElementsAre("Row select", "Panel potential")) << "nobody has clicked";
    const WindowEvent leaving{.kind = Kind::Focused, .isOn = false};
    // Losing the focus ends the drag where it is: Other lies under the pointer but is told of no
    // drop, and the later move drags nothing.
    Do({At(Kind::PointerDown, {0, 0}), At(Kind::PointerMoved, {600, 0}), leaving, At(Kind::PointerMoved, {550, 0})});
    EXPECT_THAT(TakeTold(), ElementsAre("Panel potential", "Row exit", "Panel begin", "Panel drag", "Panel end"))
        << "who comes back holds nothing any more";

    // The exit comes with the update after the lift, so what the tap itself tells is taken away
    // first and an empty update follows.
    WindowEvent lift = At(Kind::PointerUp, {0, 0});
    lift.isFinger = true;
    Do({At(Kind::PointerDown, {0, 0}), lift});
    TakeTold();
    Do({});
    EXPECT_THAT(TakeTold(), ElementsAre("Row exit")) << "a finger that is lifted points at nothing";
}

TEST_F(UiTests, ControlsAnswerPointerAndKeyboardUnlessTheyAreOff) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Object name="Group"><CanvasGroup/>
          <Button name="First" at="-300 0" size="200 100"><Image/></Button>
          <Toggle name="Second" size="200 100" on="Mark"><Image/><Object name="Mark"/></Toggle>
          <Slider name="Third" at="300 0" size="200 100" to="10" whole="true" value="5" handle="Handle"><Image/>
            <Object name="Handle" size="10 10"/></Slider></Object></View>)");
    Button& button = *view.Find("First")->GetComponent<Button>();
    Toggle& toggle = *view.Find("Second")->GetComponent<Toggle>();
    Slider& slider = *view.Find("Third")->GetComponent<Slider>();
    int clicks = 0;
    const Subscription click = button.clicked([&](Unit) { ++clicks; });
    EXPECT_EQ(slider.value(), 5);
    EXPECT_FALSE(view.Find("Mark")->activeSelf());

    Tap({-300, 0});
    Tap({0, 0});
    // The slider reaches from 200 to 400, so 380 is nine tenths of the way and gives 9 of 10; the
    // handle's middle then stands at 380, too.
    Tap({380, 0});
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(toggle.isOn() && view.Find("Mark")->activeSelf());
    EXPECT_EQ(slider.value(), 9);
    EXPECT_EQ(view.Find("Handle")->transform().worldRectangle().center(), Vector2(380, 0));

    // With nothing selected, Tab begins at First, where Enter makes the second click. Right moves
    // on to Second, and Space switches it off again.
    EventSystem::current().Select(nullptr);
    Press(Key::Tab);
    Press(Key::Enter);
    Press(Key::Right);
    Press(Key::Space);
    EXPECT_EQ(clicks, 2);
    EXPECT_FALSE(toggle.isOn());

    view.Find("Group")->GetComponent<CanvasGroup>()->isInteractable = false;
    Tap({-300, 0});
    Tap({0, 0});
    EXPECT_EQ(clicks, 2);
    EXPECT_FALSE(toggle.isOn());
}

TEST_F(UiTests, TheKeyboardReachesOnlyWhatCanBeTouched) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Button name="Outside" at="3000 0" size="200 100"><Image/></Button>
        <Button name="Inside" size="200 100"><Image/></Button>
        <Image name="Cover" active="false" size="400 400"/></View>)");
    int clicks = 0;
    const Subscription click = view.Find("Inside")->GetComponent<Button>()->clicked([&](Unit) { ++clicks; });
    Press(Key::Tab);
    Press(Key::Enter);
    EXPECT_EQ(clicks, 1);
    // Cover lies over the whole of Inside, so Enter must not click it any more, even though Tab
    // has chosen it before.
    view.Find("Cover")->SetActive(true);
    Press(Key::Enter);
    EXPECT_EQ(clicks, 1);
}

TEST_F(UiTests, OneTabIsOpen) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Toggle name="Left" at="-200 0" size="100 100" alone="true" is-on="true"><Image/></Toggle>
        <Toggle name="Right" at="200 0" size="100 100" alone="true"><Image/></Toggle></View>)");
    const auto isOpen = [&](const char* name) { return view.Find(name)->GetComponent<Toggle>()->isOn(); };
    // Switching one on switches its neighbour off. A second tap would turn an ordinary toggle off,
    // but one that stands alone stays on, so one tab remains open.
    Tap({200, 0});
    EXPECT_TRUE(!isOpen("Left") && isOpen("Right"));
    Tap({200, 0});
    EXPECT_TRUE(isOpen("Right"));
}

TEST_F(UiTests, LabelsFadeWhileTheirControlCantBeUsed) {
    SceneObject& view =
        Load(R"(<View><Canvas/><Button name="Key" size="100 100" label="Words" disabled-label-color="#FF0000">
        <Image/><Object name="Words"><Text text="Play" color="#00FF00"/></Object></Button></View>)");
    auto& key = *view.Find("Key")->GetComponent<Button>();
    const Graphic& words = *view.Find("Words")->GetComponent<Text>();
    const auto show = [&] { key.OnEvent(EventKind::PointerExit, {}); };
    key.interactable(false);
    show();
    EXPECT_EQ(words.color(), (Color{1, 0, 0, 1}));
    key.interactable(true);
    show();
    EXPECT_EQ(words.color(), (Color{0, 1, 0, 1}));
}

TEST_F(UiTests, LayoutsPlaceTheirChildren) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Object name="Column" size="300 400"><VerticalLayout spacing="10" padding="20" stretch-children="true"/>
          <Object name="A" size="50 60"/><Object name="Hidden" size="50 60" active="false"/>
          <Object name="Vacant" size="50 60"><Object name="ToCome" active="false"/></Object>
          <Object name="B" size="50 40"><LayoutElement flexible="1"/></Object><Object name="C" size="50 30"/></Object>
        <Object name="Row" size="100 50"><HorizontalLayout spacing="10" smallest-spacing="-10" align="0.5 0.5"/>
          <Object name="D" size="40 50"/><Object name="E" size="40 50"/><Object name="F" size="40 50"/></Object>
        <Object name="List" size="250 10"><GridLayout cell="100 40" spacing="10 10"/><ContentFitter/>
          <Object name="G"/><Object name="H"/><Object name="I"/></Object>
        <Object name="Outer" size="500 10"><VerticalLayout fit-children="true" stretch-children="true"/><ContentFitter/>
          <Object name="Inner" size="10 10"><VerticalLayout fit-children="true" stretch-children="true" padding="5"/>
            <Text text="Long enough to take more than one line of such a narrow column, I dare say" fit="wrap" size="10 10"/></Object></Object>
        <Object name="Key" size="100 40"><HorizontalLayout fit-children="true" stretch-children="true" spacing="10"/>
          <Object name="Icon"><LayoutElement width="30"/></Object><Text name="Words" text="Longer than the key is wide"/></Object>
        <Object name="Square" size="300 200"><Object name="Fit" size="1 1"><AspectFitter ratio="1"/></Object></Object></View>)");
    LayoutRule::ArrangeAll();
    const auto area = [&](const char* name) { return view.Find(name)->transform().worldRectangle(); };
    // Within the padding 360 of the 400 are left. A takes 60, C 30 and the two gaps 20, so the
    // flexible B grows from 40 to 250. Hidden, and Vacant with nothing active in it, take neither
    // room nor a gap.
    EXPECT_EQ(area("A"), (Rectangle{-130, 120, 260, 60}));
    EXPECT_EQ(area("B"), (Rectangle{-130, -140, 260, 250}));
    EXPECT_EQ(area("C"), (Rectangle{-130, -180, 260, 30}));
    // Three times 40 is 20 more than the width of 100, so the two gaps shrink to -10 each, which
    // smallest-spacing just allows. That gives -50, -20 and 10.
    EXPECT_EQ(area("D").x, -50);
    EXPECT_EQ(area("E").x, -20) << "closer together to fit";
    EXPECT_EQ(area("F").x, 10);
    EXPECT_EQ(area("Icon"), (Rectangle{-50, -20, 30, 40}));
    EXPECT_EQ(area("Words"), (Rectangle{-10, -20, 60, 40})) << "gives way";
    EXPECT_EQ(area("List").height, 90);
    EXPECT_EQ(area("I"), (Rectangle{-125, -45, 100, 40}));
    EXPECT_EQ(area("Fit").size(), Vector2(200, 200));
    const float text = view.Find("Text") ? area("Text").height : 0;
    EXPECT_GT(text, 50) << "wrapped";
    // The height of the text has to travel up through Inner, which adds its padding of 5 twice,
    // before Outer can fit itself.
    EXPECT_EQ(area("Outer").height, text + 10);
}

TEST_F(UiTests, WordsWrapAtTheirWidestAndATitleGivesWay) {
    SceneObject& view = Load(R"(
        <View><Canvas/>
          <Object name="Title" size="300 50"><CanvasGroup/><GivesWay to="Row"/></Object>
          <Object name="Row" anchor="left" size="0 50"><HorizontalLayout fit-children="true"/><ContentFitter width="true"/>
            <Text name="Words" fit="wrap"><LayoutElement max-width="900"/></Text></Object>
        </View>)");
    auto& words = *view.Find("Words")->GetComponent<Text>();
    const CanvasGroup& title = *view.Find("Title")->GetComponent<CanvasGroup>();
    // Ends with 5 words after 200, so that the text must get narrower again and the title come
    // back, not only give way.
    const struct {
        int count;
        bool isFull, isTitleSeen;
    } cases[] = {{0, false, true}, {5, false, true}, {200, true, false}, {5, false, true}};
    for (const auto& each : cases) {
        std::string text;
        for (int i = 0; i < each.count; ++i) text += "words ";
        words.text(text);
        LayoutRule::ArrangeAll();
        EXPECT_EQ(words.transform().size().x == 900, each.isFull) << each.count;
        EXPECT_EQ(title.alpha == 1, each.isTitleSeen) << each.count;
    }
}

TEST_F(UiTests, WiderScreensGainRoomAndNotchesAreLeftOut) {
    SceneObject& view = Load(R"(<View><Canvas/><Object name="Safe"><SafeArea/></Object></View>)");
    Screen::current() = {2400, 1000, {100, 0, 2200, 1000}};
    LayoutRule::ArrangeAll();
    // The height stays 1080 and the width follows: 2400 * 1080 / 1000 is 2592. The 100 pixels left
    // out at each side are 108 units, so the safe area ends 1296 - 108 = 1188 from the middle.
    EXPECT_EQ(view.transform().size(), Vector2(2592, 1080));
    const Rectangle safe = view.Find("Safe")->transform().worldRectangle();
    EXPECT_NEAR(safe.x, -1188, .01);
    EXPECT_NEAR(safe.right(), 1188, .01);
    const Vector2 point = Screen::current().ToWorld({1200, 500});
    EXPECT_EQ(point, Vector2(0, 0));
}

TEST_F(UiTests, TallScreensHaveAnOrderOfTheirOwnAndGiveItUpAgain) {
    SceneObject& view = Load(R"(<View><Canvas/><Object name="Board" size="200 100">
        <TallScreen place="50 -20" span="100 100" zoom="2"/></Object></View>)");
    // The tall place has its middle at (50, -20), and a span of 100 by 100 at twofold zoom covers
    // 200 by 200, hence the corner at -50 and -120. The last screen has the first one's
    // proportions again and must bring back the usual rectangle.
    const Rectangle usual{-100, -50, 200, 100}, tall{-50, -120, 200, 200};
    for (const auto& [width, height, expected] :
         {std::tuple(1920, 1080, usual), {2048, 1536, tall}, {1280, 720, usual}}) {
        Screen::current() = {width, height, {}};
        LayoutRule::ArrangeAll();
        EXPECT_EQ(view.Find("Board")->transform().worldRectangle(), expected) << width;
    }
}

TEST(FillTests, ShapesCoverTheShareAskedFor) {
    // Adds up the areas of the polygons by the shoelace formula. The remainder joins the last
    // corner to the first, and abs makes the turning direction irrelevant. Overlapping shapes
    // would count twice and so miss the expected share.
    const auto area = [](const std::vector<std::vector<Vector2>>& shapes) {
        float sum = 0;
        for (const auto& shape : shapes) {
            float twice = 0;
            for (std::size_t i = 0; i < shape.size(); ++i) {
                const Vector2 a = shape[i], b = shape[(i + 1) % shape.size()];
                twice += a.x * b.y - b.x * a.y;
            }
            sum += std::abs(twice) / 2;
        }
        return sum;
    };
    for (const bool isReversed : {false, true}) {
        for (const float amount : {0.f, .125f, .25f, .5f, .75f, 1.f}) {
            EXPECT_NEAR(area(FillShapes(FillKind::Horizontal, amount, isReversed)), amount, 1e-5);
            EXPECT_NEAR(area(FillShapes(FillKind::Vertical, amount, isReversed)), amount, 1e-5);
            EXPECT_NEAR(area(FillShapes(FillKind::Radial, amount, isReversed)), amount, 1e-5) << amount;
        }
    }
    // A quarter clockwise is the right top one.
    for (const auto& shape : FillShapes(FillKind::Radial, .25f, false))
        for (const Vector2 point : shape) EXPECT_TRUE(point.x >= .499f && point.y >= .499f);
}

TEST_F(UiTests, TypingKeepsCharactersWholeAndWithinTheLimit) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <TextField name="Field" size="400 80" text="Words" placeholder="Hint" value="Marlow" limit="8"><Image/>
          <Text name="Words"/><Text name="Hint" text="Your name"/></TextField></View>)");
    TextField& field = *view.Find("Field")->GetComponent<TextField>();
    std::vector<std::string> ends;
    const Subscription end = field.endEdit([&](const std::string& text) { ends.push_back(text); });
    Type("x");
    EXPECT_EQ(field.text(), "Marlow") << "nobody has chosen it yet";

    Tap({0, 0});
    EXPECT_EQ(field.keyboardStatus(), KeyboardStatus::Visible);
    Type("é😀");
    EXPECT_EQ(field.text(), "é😀") << "all was selected";
    // Puts the caret between the two characters, so Backspace removes é and the emoji stays behind
    // what is typed. The line break is dropped, and beside five Arabic letters and the emoji just
    // two digits fit into the limit of 8, which counts characters and not bytes.
    Press(Key::Left);
    Press(Key::Backspace);
    Type("مرحبا\n123456");
    EXPECT_EQ(field.text(), "مرحبا12😀");
    Press(Key::End);
    Press(Key::Backspace);
    Press(Key::Enter);
    EXPECT_EQ(field.keyboardStatus(), KeyboardStatus::Done);
    // Choosing the field again selects its text, so Delete empties it and the hint shows. Escape
    // brings the former text back, as the second entry in ends proves.
    Tap({0, 0});
    Press(Key::Delete);
    EXPECT_TRUE(view.Find("Hint")->activeSelf());
    Press(Key::Escape);
    EXPECT_EQ(field.keyboardStatus(), KeyboardStatus::Canceled);
    Tap({0, 0});
    Tap({0, 400});
    EXPECT_EQ(field.keyboardStatus(), KeyboardStatus::LostFocus);
    EXPECT_THAT(ends, ElementsAre("مرحبا12", "مرحبا12", "مرحبا12"));
}

TEST_F(UiTests, WhatPeopleWriteIsNoMarkup) {
    Text& name = SceneObject::Create("name").AddComponent<Text>();
    name.text("<size=3000>Hart</size>");
    // Until isRich is set, the tag is measured as ordinary letters; read as a tag, it sets the
    // size to 3000.
    EXPECT_LT(name.PreferredWidth(), 1000);
    name.isRich = true;
    EXPECT_GT(name.PreferredWidth(), 1000);
}

TEST_F(UiTests, AScrollViewGlidesAndSpringsBack) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <ScrollView name="List" size="400 400" content="Rows"><Object name="Rows" anchor="top" size="400 1000"/></ScrollView></View>)");
    ScrollView& list = *view.Find("List")->GetComponent<ScrollView>();
    EXPECT_EQ(list.normalizedPosition().y, 1);
    // Moves in four steps with a frame after each, because a speed to glide on with needs time to
    // pass between the moves.
    const auto drag = [&](float from, float to) {
        Do({At(Kind::PointerDown, {0, from})});
        for (int i = 1; i <= 4; ++i) {
            Do({At(Kind::PointerMoved, {0, from + (to - from) * i / 4})});
            Frame();
        }
        Do({At(Kind::PointerUp, {0, to})});
    };
    drag(-100, 100);
    const float letGo = list.normalizedPosition().y;
    // 600 of the 1000 are out of sight, so 200 upwards is a third of the way from 1, the top,
    // towards 0.
    EXPECT_NEAR(letGo, 1 - 200 / 600.f, .01);
    EXPECT_GT(list.velocity.y, 100);
    Frames(5);
    EXPECT_LT(list.normalizedPosition().y, letGo - .05f) << "goes on by itself";

    list.normalizedPosition({0, 1});
    // Pulls downwards at the top, where nothing more can come into sight. Above 1.05 the rows have
    // left their place by more than 30 units; 20 frames give them two seconds to return.
    drag(100, -100);
    EXPECT_GT(list.normalizedPosition().y, 1.05f) << "gives a little at the end";
    Frames(20);
    EXPECT_NEAR(list.normalizedPosition().y, 1, .001);

    Do({At(Kind::PointerMoved, {0, 0}), {.kind = Kind::Wheel, .delta = {0, -100}}});
    EXPECT_NEAR(list.normalizedPosition().y, 0, .001);
}

TEST_F(UiTests, AScrollBarShowsWhatIsInSightAndMovesIt) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <ScrollView name="List" size="400 400" content="Rows">
          <Object name="Rows" anchor="top" pivot="top" size="400 1000"/></ScrollView>
        <Object name="Bar" at="300 0" size="20 400"><Image color="brass 0"/><ScrollBar scroll="List" thumb="Thumb"/>
          <Object name="Thumb" stretch="both"/></Object></View>)");
    const Transform& thumb = view.Find("Thumb")->transform();
    // Runs a frame first, so that the thumb has followed the last event or change. A hidden thumb
    // is given as (0, 0).
    const auto shown = [&] {
        Frame();
        const Rectangle place = thumb.worldRectangle();
        return thumb.object().activeSelf() ? std::pair(std::lround(place.y), std::lround(place.top()))
                                           : std::pair(0l, 0l);
    };
    // The view shows 400 of 1000, so the thumb takes 160 of the bar's 400 and begins at its top,
    // from 40 to 200.
    EXPECT_EQ(shown(), std::pair(40l, 200l));
    Do({At(Kind::PointerDown, {300, 0})});
    // A press moves the thumb's middle to the pointer. The thumb has 240 to travel and has gone
    // 120, so the rows have moved by half of their 600.
    EXPECT_EQ(shown(), std::pair(-80l, 80l));
    EXPECT_NEAR(view.Find("Rows")->transform().anchoredPosition().y, 300, .1);
    // Centred on the pointer, the thumb would reach down to -270, so it stops at the bar's end.
    Do({At(Kind::PointerMoved, {300, -190})});
    EXPECT_EQ(shown(), std::pair(-200l, -40l));
    Do({At(Kind::PointerUp, {300, -190})});
    view.Find("Rows")->transform().size({400, 300});
    EXPECT_EQ(shown(), std::pair(0l, 0l)) << "all is in sight";
}

struct Row final : Component {
    void UpdateInfo(int number) { this->number = number; }
    int number = -1;
};
const ComponentClass rowClass = Describe<Row>("TestRow");

TEST_F(UiTests, ALongListHasItemsOnlyForWhatIsInSight) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <ScrollView name="List" size="400 400" content="Rows">
          <Object name="Rows" anchor="top" pivot="top" size="400 400">
            <VerticalLayout spacing="10"/><ContentFitter width="false" height="true"/>
            <ScrollOptimizeView template="Template"/>
          </Object>
          <Object name="Template" active="false" size="400 90"><TestRow/></Object>
        </ScrollView></View>)");
    auto& scroll = *view.Find("List")->GetComponent<ScrollView>();
    auto& list = *view.Find("List/Rows")->GetComponent<ScrollOptimizeView>();
    const auto show = [&](int count) {
        std::vector<int> numbers(count);
        std::iota(numbers.begin(), numbers.end(), 0);
        list.InitScrollItems<Row>(numbers);
        Frames(2);
    };
    // The first and the last number on an item.
    const auto shown = [&] {
        // Looks at active items only, which leaves out the template, and relies on their order in
        // the scene being that of the numbers.
        std::vector<int> numbers;
        for (Row* row : view.GetComponentsInChildren<Row>()) numbers.push_back(row->number);
        return numbers.empty() ? std::pair(-1, -1) : std::pair(numbers.front(), numbers.back());
    };
    show(500);
    // An item takes 90 and a gap of 10, so the height of 400 holds four of them.
    EXPECT_EQ(shown(), std::pair(0, 4)) << "four fit, and one more is ready";
    scroll.normalizedPosition({0, 0});
    Frames(2);
    EXPECT_EQ(shown(), std::pair(495, 499));
    // Counts the hidden ones, too, the template among them: the jump from the first to the last of
    // 500 numbers must not leave an item behind for each.
    EXPECT_LE(view.GetComponentsInChildren<Row>(true).size(), 7u);
    show(2);
    EXPECT_EQ(shown(), std::pair(0, 1));
    show(0);
    EXPECT_EQ(shown(), std::pair(-1, -1));
}

TEST_F(UiTests, ARowRestsAtItsChildrenAndAtItsEnd) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Object name="List" size="350 100">
          <ScrollView content="Row" horizontal="true" vertical="false"/><ScrollSnap left="Left" right="Right"/>
          <Object name="Row" anchor="left" pivot="left" size="600 100"><HorizontalLayout/>
            <Object size="100 0"/><Object size="100 0"/><Object size="100 0"/>
            <Object size="100 0"/><Object size="100 0"/><Object size="100 0"/></Object>
          <Object name="Left"/><Object name="Right"/>
        </Object></View>)");
    auto& snap = *view.Find("List")->GetComponent<ScrollSnap>();
    const Transform& row = view.Find("List/Row")->transform();
    // Waits two seconds for the row to come to rest, then writes its place, with an arrow for each
    // side whose button is shown.
    const auto rest = [&] {
        Frames(20);
        const bool hasLeft = view.Find("List/Left")->activeSelf(), hasRight = view.Find("List/Right")->activeSelf();
        return std::string(hasLeft ? "< " : "") + std::to_string(std::lround(row.anchoredPosition().x)) +
               (hasRight ? " >" : "");
    };
    Frame();
    snap.PlaceAt(0);
    EXPECT_EQ(rest(), "0 >");
    std::vector<std::string> places;
    for (int i = 0; i < 4; ++i) {
        snap.Right();
        places.push_back(rest());
    }
    // At 600 wide in a view of 350, the row can move by 250. Two steps go by whole children; the
    // third finds just 50 left and stops at the end, where the right button goes away, and the
    // fourth changes nothing.
    EXPECT_THAT(places, ElementsAre("< -100 >", "< -200 >", "< -250", "< -250"));
    snap.Left();
    EXPECT_EQ(rest(), "< -200 >");
}

TEST_F(UiTests, ParticlesFlyFallAndFade) {
    SceneObject& view = Load(R"(<View><Canvas/>
        <Particles name="Coins" size="0 0" speed="100 100" direction="90 90" gravity="0 -100" lifetime="1 1"/></View>)");
    Particles& coins = *view.Find("Coins")->GetComponent<Particles>();
    coins.Emit(3);
    Frames(5);
    ASSERT_EQ(coins.count(), 3);
    // After half a second, 100 * .5 upwards less 100 * .5 * .5 / 2 for the fall is 37.5. The
    // tolerance leaves room for moving in steps.
    EXPECT_NEAR(coins.particles()[0].position.y, 37.5f, 2);
    coins.particles()[0].remainingLifetime = 0;
    Frame();
    EXPECT_EQ(coins.count(), 2);
    // With these, eleven frames or 1.1 seconds have passed since Emit, just more than the lifetime
    // of 1.
    Frames(5);
    EXPECT_EQ(coins.count(), 0);
}

TEST_F(UiTests, ACameraTellsThatItHasDrawnEvenWithoutADisplay) {
    SceneObject& view = Load(R"(<View><Canvas/><Camera hides="UI Popup"/></View>)");
    bool isRendered = false;
    Camera& camera = *view.GetComponent<Camera>();
    const Subscription notice = camera.rendered([&](Unit) { isRendered = true; });
    camera.Render(Texture::Target("blur", 100, 100));
    EXPECT_TRUE(isRendered);
    EXPECT_THAT(complaints, IsEmpty());
}

namespace {

/// Tells every step of a frame that a component sees.
class Steps : public Button, public FrameHook, public LateFrameHook {
public:
    static const ComponentClass type;

    void OnFrame() override { told.push_back("frame"); }
    void OnLateFrame() override { told.push_back("late"); }

protected:
    void OnEnabled() override { StartRoutine(TellTheEnd()); }

private:
    static Routine TellTheEnd() {
        // Never ends by itself; waiting inside the loop hands control back each time and makes it
        // one "end" a frame.
        while (true) {
            co_await EndOfFrame();
            told.push_back("end");
        }
    }
};

const ComponentClass Steps::type = Describe<Steps>("Steps", {}, {}, &Button::type);

}  // namespace

TEST(FrameLoopTests, AFrameRunsInOneOrderAndSurvivesWhatFails) {
    FrameLoop loop({.title = "test", .width = 1920, .height = 1080, .hasWindow = false, .step = .02});
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<Image>();
    Steps& steps = canvas.AddComponent<Steps>();
    const Subscription click = steps.clicked([](Unit) { told.push_back("click"); });
    loop.runNetwork = [] { told.push_back("network"); };
    // Throws after telling, so that "late" and "end" behind "systems" show that the rest of the
    // frame still runs.
    loop.runSystems = [] {
        told.push_back("systems");
        throw std::runtime_error("no luck");
    };
    // A first frame lets everything start, and what it told is dropped, so the list below holds a
    // single frame.
    loop.Step();
    told.clear();
    // In pixels, unlike the world points that At takes: the middle of a window of 1920 by 1080.
    const Vector2 middle{960, 540};
    loop.Step({{.kind = Kind::PointerDown, .position = middle}, {.kind = Kind::PointerUp, .position = middle}});
    EXPECT_THAT(told, ElementsAre("click", "network", "frame", "systems", "late", "end"));
}
