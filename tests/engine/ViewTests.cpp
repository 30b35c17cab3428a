/*
 * Loads views, widgets and scenes from XML written into strings, then checks the objects,
 * components and messages that come of it. The type table of Sample ties attribute names to
 * members, and loading fills a component through it. Texts reach the engine through the fixture's
 * files map, so a widget or scene must be stored there before something that uses it is loaded.
 * Mistakes in a view arrive as a ViewError, while a bad call argument or a damaged widget in a
 * scene ends up in complaints.
 */
#include "Views.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

enum class Side { Left, Right };
enum Rights { Read = 1, Write = 2, Delete = 4 };

// The numbers repeat the enumerators by hand and must be changed together with them. The order
// shows in messages: an unknown side is answered with "none of Left, Right".
constexpr EnumNames::Member sideNames[] = {{0, "Left"}, {1, "Right"}},
                            rightNames[] = {{1, "Read"}, {2, "Write"}, {4, "Delete"}};
// The argument's type picks the overload and its value is ignored. The names are static, so the
// returned reference outlives the call.
const EnumNames& EnumTypeOf(Side) {
    static constexpr EnumNames names{sideNames};
    return names;
}
// With the extra true the names can be combined in one attribute: "Read, Delete" becomes 1 | 4 =
// 5.
const EnumNames& EnumTypeOf(Rights) {
    static constexpr EnumNames names{rightNames, true};
    return names;
}

// Gathers the kinds of field that the tests fill from attributes: text behind a setter, numbers, a
// colour, enums, lists, references and calls. Open records its page, so a test can see which calls
// arrived and in what order.
class Sample : public Component {
public:
    static const ComponentClass type;

    void title(std::string title) { _title = std::move(title); }
    const std::string& title() const { return _title; }
    void Open(int page) { opened.push_back(page); }
    void Close() { opened.clear(); }

    float speed = 1;
    Color color;
    Side side = Side::Left;
    Rights rights{};
    std::vector<int> numbers;
    std::vector<std::pair<std::string, int>> prices;
    Ref<SceneObject> target;
    // Given by object name like target, but bound to the Sample on that object; an object without
    // one is a mistake. The attribute is called "friend", which C++ reserves, hence the different
    // member name.
    Sample* friendOfIts = nullptr;
    Call click, changed;
    // Absent from the type table, so it is set in code. It ties a timer to the life of this
    // component.
    Subscription timer;
    std::vector<int> opened;
    bool hadAllWhenCreated = false;

protected:
    // Notes whether target and title were already filled when the hook ran. The flag stays false
    // for a Sample lacking either, so a test that checks it must give both.
    void OnCreated() override { hadAllWhenCreated = target && !_title.empty(); }

private:
    std::string _title;
};

// The strings are the names used in the XML, for attributes first and then for operations that a
// call can name. Renaming one here breaks the views that use it, whatever the C++ member is
// called.
const ComponentClass Sample::type = Describe<Sample>("Sample",
                                                     {{"title", &Sample::title},
                                                      {"speed", &Sample::speed},
                                                      {"color", &Sample::color},
                                                      {"side", &Sample::side},
                                                      {"rights", &Sample::rights},
                                                      {"numbers", &Sample::numbers},
                                                      {"prices", &Sample::prices},
                                                      {"target", &Sample::target, Optional},
                                                      {"friend", &Sample::friendOfIts},
                                                      {"click", &Sample::click},
                                                      {"changed", &Sample::changed}},
                                                     {{"Open", &Sample::Open}, {"Close", &Sample::Close}});

using ViewTests = Views;

}  // namespace

TEST_F(ViewTests, FieldsOfEveryTypeAreReadBeforeTheFirstHook) {
    // Both target and friend name objects that come later in the text, so they can't be bound
    // while their own element is being read. "enabled" works although Sample's table doesn't list
    // it.
    SceneObject& view = Load(R"(
        <View name="Sample">
          <Sample title="All of it" speed="1.5" color="brass 0.5" side="Right" rights="Read, Delete"
                  numbers="1, 2,3" prices="tea: 2, cake: 3" target="Far" friend="Near"
                  click="Sample.Open 7" changed="Sample.Open"/>
          <Object name="Near"><Sample side="Left" enabled="false"/><Object name="Far"/></Object>
        </View>)");
    Sample& sample = *view.GetComponent<Sample>();
    EXPECT_TRUE(sample.hadAllWhenCreated);
    EXPECT_EQ(sample.title(), "All of it");
    EXPECT_EQ(sample.speed, 1.5f);
    // The palette's brass is #CC9933: 204/255 = .8, 153/255 = .6 and 51/255 = .2. The number after
    // the name becomes the alpha.
    EXPECT_EQ(sample.color, (Color{.8f, .6f, .2f, .5f}));
    EXPECT_EQ(sample.side, Side::Right);
    EXPECT_EQ(sample.rights, Read | Delete);
    EXPECT_THAT(sample.numbers, ElementsAre(1, 2, 3));
    EXPECT_THAT(sample.prices, ElementsAre(std::pair("tea", 2), std::pair("cake", 3)));
    EXPECT_EQ(sample.target->path(), "Sample/Near/Far");
    EXPECT_EQ(sample.friendOfIts->object().name(), "Near");
    EXPECT_FALSE(sample.friendOfIts->enabled());

    // The page 7 is fixed in the attribute, whereas "changed" names no argument and passes on the
    // text it is called with, here turned into the int 9.
    sample.click();
    sample.changed("9");
    EXPECT_THAT(sample.opened, ElementsAre(7, 9));
    // A bad argument shows up when the call is made, long after loading, so it is reported in
    // complaints instead of thrown.
    sample.changed("nine");
    EXPECT_THAT(complaints, ElementsAre(HasSubstr("'nine' is no number")));
}

TEST_F(ViewTests, ObjectsArePlacedByTheirAttributes) {
    SceneObject& view = Load(R"(
        <View>
          <Object name="Panel" size="400 200" at="10 0">
            <Object name="Title" anchor="top" at="0 -10" size="100 40"/>
            <Object name="Row" anchor="bottom" stretch="width" size="-20 50"/>
            <Object name="Filling"/>
            <Object name="Margins" stretch="10 20 30 40"/>
          </Object>
        </View>)");
    // Rectangles are x, y, width, height, measured from the lower left corner with y pointing up.
    const auto place = [&](const char* name) { return view.Find(name)->transform().worldRectangle(); };
    EXPECT_EQ(view.transform().worldRectangle(), (Rectangle{-960, -540, 1920, 1080}));
    // Centred in the view and moved by 10: x = 10 - 400/2 = -190, y = 0 - 200/2 = -100.
    EXPECT_EQ(place("Panel"), (Rectangle{-190, -100, 400, 200}));
    // The anchor joins the top edges: Panel's is at 100, "at" lowers it to 90, and a height of 40
    // puts the bottom at 50.
    EXPECT_EQ(place("Title"), (Rectangle{-40, 50, 100, 40}));
    // Along a stretched axis the size is added to the parent's: 400 - 20 = 380, centred on x = 10.
    EXPECT_EQ(place("Row"), (Rectangle{-180, -100, 380, 50}));
    EXPECT_EQ(place("Filling"), place("Panel"));
    // The margins run left, top, right, bottom: x = -190 + 10, y = -100 + 40, width 400 - 10 - 30
    // and height 200 - 20 - 40.
    EXPECT_EQ(place("Margins"), (Rectangle{-180, -60, 360, 140}));
}

TEST_F(ViewTests, WidgetsTakeParametersAndContent) {
    // "$title" is replaced, but "$5" is no parameter and has to survive as plain text. "width" may
    // be left out because it has a default.
    files["views/widgets/frame.xml"] = R"(
        <Widget size="$width 100">
          <Parameter name="title"/>
          <Parameter name="width" default="200"/>
          <Object name="Head"><Sample title="$title costs $5" target="Head"/></Object>
          <Object name="Body"><Slot/></Object>
        </Widget>)";
    // Content is split up: the component lands on the widget's root, the object where the Slot
    // stands, in Body. The content may also refer to objects inside the widget, as target="Body"
    // does.
    SceneObject& view = Load(R"(
        <View>
          <Use widget="frame" title="Tea"><Sample title="on it" target="Body"/><Object name="Inside"/></Use>
          <Use widget="frame" name="Second" title="Cake" width="300" anchor="left"/>
        </View>)");
    // Without a name of its own, the object is called after its widget.
    SceneObject& first = *view.Find("frame");
    EXPECT_EQ(first.GetComponent<Sample>()->title(), "on it");
    EXPECT_TRUE(first.Find("Body/Inside"));
    EXPECT_EQ(first.Find("Head")->GetComponent<Sample>()->title(), "Tea costs $5");
    SceneObject& second = *view.Find("Second");
    EXPECT_EQ(second.transform().worldRectangle(), (Rectangle{-960, -50, 300, 100}));
    // Both uses contain a "Head", so the name must be looked up within its own use of the widget
    // and not across the whole view.
    EXPECT_EQ(second.Find("Head")->GetComponent<Sample>()->target.get(), second.Find("Head"));
}

TEST_F(ViewTests, WidgetsLeaveOutWhatIsEmptyAndIncludeEachOther) {
    files["views/widgets/input.xml"] = "<Widget><Parameter name='element'/><Sample title='$element'/></Widget>";
    // Include puts the Sample of "input" on the key object itself, without a child in between. An
    // empty name counts as not given, and an empty "if" leaves its element out.
    files["views/widgets/key.xml"] = R"(
        <Widget name="$element">
          <Parameter name="element" default=""/>
          <Parameter name="icon" default=""/>
          <Include widget="input" element="$element"/>
          <Object if="$icon" name="Icon"/>
        </Widget>)";
    SceneObject& view = Load("<View><Use widget='key' element='Play' icon='coin'/><Use widget='key'/></View>");
    EXPECT_EQ(view.Find("Play")->GetComponent<Sample>()->title(), "Play");
    EXPECT_TRUE(view.Find("Play/Icon"));
    EXPECT_TRUE(view.Find("key") && view.Find("key")->children().empty());
    // A parameter without a default must be passed. An empty value is enough, which is why the
    // second key above loads.
    EXPECT_THAT(MistakesOf("<View>\n<Include widget='input'/></View>"), HasSubstr(":2: Widget 'input' needs"));
}

TEST_F(ViewTests, EveryMistakeIsNamedWithItsLine) {
    files["views/widgets/plain.xml"] = "<Widget><Parameter name='title'/></Widget>";
    const std::pair<const char*, const char*> cases[] = {
        {"<View>\n<Object>\n<Sampel/></Object></View>", ":3: There is no component 'Sampel'"},
        {"<View>\n<Sample tilte=''/></View>", ":2: <Sample> has no 'tilte'"},
        {"<View>\n<Object titel=''/></View>", ":2: <Object> has no 'titel'"},
        {"<View>\n<Sample speed='fast'/></View>", ":2: 'fast' is no number"},
        {"<View>\n<Sample color='brss'/></View>", ":2: 'brss' is no colour"},
        {"<View>\n<Sample side='Middle'/></View>", ":2: 'Middle' is none of Left, Right"},
        {"<View>\n<Sample target='Nobody'/></View>", ":2: There is no object 'Nobody'"},
        {"<View>\n<Object name='a'/><Sample friend='a'/></View>", ":2: 'a' doesn't have the component"},
        {"<View>\n<Sample click='Sample.Opne'/></View>", ":2: <Sample> has no operation 'Opne'"},
        {"<View>\n<Object anchor='topp'/></View>", ":2: 'topp' is no side"},
        {"<View>\n<Use widget='plane'/></View>", ":2: There is no file views/widgets/plane.xml"},
        {"<View>\n<Use widget='plain'/></View>", ":2: Widget 'plain' needs 'title'"},
        {"<View>\n<Use widget='plain' title='' width='3'/></View>", ":2: Widget 'plain' has no parameter 'width'"},
        {"<View>\n<Object name='a' name='b'/></View>", ":2: 'name' is given twice"},
        {"<View>\n<Object name='Tea & cake'/></View>", ":2: '&' must be written as '&amp;'"},
        {"<View>\n<Object></View>", ":2: "},
    };
    for (const auto& [text, mistake] : cases) EXPECT_THAT(MistakesOf(text), HasSubstr(mistake));
    std::string start, end;
    // Nests 100,000 objects inside each other on a single line; the loader must refuse this with a
    // message before the depth exhausts the stack.
    for (int i = 0; i < 100'000; ++i) {
        start += "<Object>";
        end += "</Object>";
    }
    EXPECT_THAT(MistakesOf(start + end), HasSubstr(":1: Too many elements"));

    // Three mistakes on three lines must come in one error, so loading can't stop at the first.
    const std::string all =
        MistakesOf("<View>\n<Sample speed='fast'/>\n<Use widget='plane'/>\n<Sample tilte=''/></View>");
    EXPECT_THAT(all, testing::AllOf(HasSubstr(":2:"), HasSubstr(":3:"), HasSubstr(":4:")));
    EXPECT_THAT(stage.activeScene().roots(), IsEmpty());  // nothing half built stays
}

TEST_F(ViewTests, CopiesOfATemplateReferToThemselves) {
    SceneObject& view = Load(R"(
        <View>
          <Object name="Row" active="false"><Sample title="row" target="Label"/><Object name="Label"><Sample target="Shared"/></Object></Object>
          <Object name="Shared"/>
        </View>)");
    // References are bound anew by where they point: Label lies inside the copied Row, so the copy
    // gets its own, while Shared lies outside and stays common to both.
    SceneObject& copy = view.Find("Row")->Copy(&view);
    EXPECT_FALSE(copy.activeSelf());
    EXPECT_EQ(copy.GetComponent<Sample>()->target.get(), copy.Find("Label"));
    EXPECT_EQ(copy.Find("Label")->GetComponent<Sample>()->target.get(), view.Find("Shared"));
    copy.SetActive(true);
    EXPECT_TRUE(copy.GetComponent<Sample>()->hadAllWhenCreated);
    // An object made by Create has no view text behind it to copy from.
    EXPECT_THROW(SceneObject::Create("by hand").Copy(nullptr), std::logic_error);
}

TEST_F(ViewTests, ScenesWaitForTheirActivation) {
    files["views/scenes/Main.xml"] = "<Scene><Object name='Entry'/></Scene>";
    files["views/scenes/Extra.xml"] = "<Scene><Object name='Guest'/></Scene>";
    SceneObject& old = SceneObject::Create("old");
    // A child of "old" that is kept must outlive its parent when the scene is replaced.
    SceneObject& kept = SceneObject::Create("kept", &old);
    stage.Keep(kept);
    std::vector<std::string> notices;
    // The subscriptions are held in locals because they end with their owner. They come after
    // notices, which their handlers write to, and so are destroyed before it.
    const Subscription loaded =
        stage.sceneLoaded([&](const Ref<Scene>& scene) { notices.push_back("+" + scene->name()); });
    const Subscription unloaded =
        stage.sceneUnloaded([&](const Ref<Scene>& scene) { notices.push_back("-" + scene->name()); });

    const auto loading = stage.LoadScene("Main", SceneLoadMode::Single);
    loading->allowActivation = false;
    Frames(3);
    // Loading halts at .9 until activation is allowed; up to then the old scene stays untouched.
    EXPECT_EQ(loading->progress, .9f);
    EXPECT_TRUE(stage.Find("old"));
    EXPECT_FALSE(stage.Find("Entry"));

    loading->allowActivation = true;
    // Due in the very frame that replaces the scene. Its owner goes with "old", so the timer must
    // end before it can fire.
    old.AddComponent<Sample>().timer = stage.After(0, [] { ADD_FAILURE() << "It ends with its owner."; });
    Frame();
    EXPECT_TRUE(loading->isDone && loading->scene);
    EXPECT_EQ(&stage.activeScene(), loading->scene.get());
    EXPECT_TRUE(stage.Find("Entry") && stage.Find("kept"));
    EXPECT_FALSE(stage.Find("old"));

    stage.LoadScene("Extra", SceneLoadMode::Additive);
    Frames(2);
    EXPECT_EQ(stage.scenes().size(), 2u);
    stage.UnloadScene("Extra");
    Frame();
    EXPECT_FALSE(stage.Find("Guest"));
    // The first "-" is the starting scene, whose name is empty. It is told before "+Main", so a
    // single load announces the leaving scene first.
    EXPECT_THAT(notices, ElementsAre("-", "+Main", "+Extra", "-Extra"));
    // A missing file is reported by the call itself, with no frame needed.
    EXPECT_THROW(stage.LoadScene("Missing", SceneLoadMode::Additive), ViewError);
}

TEST_F(ViewTests, ScenesLeaveOutDamagedWidgets) {
    // "torn" is no complete XML, "wrong" refers to an object that doesn't exist, and "around"
    // fails through the widget it uses. Just "sound" can be built.
    files["views/widgets/sound.xml"] = "<Widget name='sound'><Sample title='on'/></Widget>";
    files["views/widgets/torn.xml"] = "<Widget><Object";
    files["views/widgets/wrong.xml"] = "<Widget><Object name='Inner'><Sample target='Nobody'/></Object></Widget>";
    files["views/widgets/around.xml"] = "<Widget name='around'><Use widget='torn'/></Widget>";
    files["views/scenes/Main.xml"] = R"(
        <Scene>
          <Object name="Screens">
            <Use widget="torn"/><Use widget="sound"/><Use widget="wrong"/><Use widget="around"/>
          </Object>
        </Scene>)";
    stage.LoadScene("Main", SceneLoadMode::Single);
    Frames(2);
    const auto& screens = stage.Find("Screens")->children();
    ASSERT_EQ(screens.size(), 1u);
    EXPECT_EQ(screens[0]->name(), "sound");
    // One complaint covers the whole scene and names both causes.
    EXPECT_THAT(complaints,
                ElementsAre(testing::AllOf(HasSubstr("torn.xml:1"), HasSubstr("There is no object 'Nobody'"))));

    // A mistake in the scene's own text isn't skipped like a damaged widget but throws.
    files["views/scenes/Wrong.xml"] = "<Scene><Sample speed='fast'/></Scene>";
    EXPECT_THROW(stage.LoadScene("Wrong", SceneLoadMode::Single), ViewError);
}
