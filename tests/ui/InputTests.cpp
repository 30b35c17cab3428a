/*
 * Follows input from pointer, keyboard and slider to the entities of the input context, and on to
 * the systems that act on them. Events are sent to an object directly or through the event system
 * as window events; Take then reads and removes the resulting entities. Tests of blocking, menus,
 * typed words and cleanup also run the input feature's systems by hand, so the moment at which a
 * rule takes effect is part of what they check.
 */
#include "TemporaryFolder.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "engine/Views.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Slider.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/ButtonInput.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBlocking.h"
#include "ui/input/SliderInput.h"
#include "views/BlackJackScreenView.h"
#include "views/ExitPopupView.h"
#include "views/InGameMenuView.h"
#include "views/PointView.h"
#include "views/ResignPopupView.h"

using engine::EventKind;

namespace game {

FeatureRules InputFeatures;

namespace {

/// Stands for the game's view of that name.
template <int Id>
class Stand final : public ViewBase {
public:
    static const engine::ComponentClass type;
};

// Each instance has a type of its own because it is registered under the name that the scenes
// write. The number only keeps the instances apart.
template <>
const engine::ComponentClass Stand<0>::type = engine::Describe<Stand<0>>("ResignPopup", {}, {}, &ViewBase::type);
template <>
const engine::ComponentClass Stand<1>::type = engine::Describe<Stand<1>>("Point", {}, {}, &ViewBase::type);
template <>
const engine::ComponentClass Stand<2>::type = engine::Describe<Stand<2>>("BlackJackScreen", {}, {}, &ViewBase::type);

class InputTests : public Views {
protected:
    ~InputTests() override {
        // The event system is shared too, so a press left unfinished by one test could reach the
        // next.
        engine::EventSystem::current().Reset();
        contexts.Reset();
    }

    // The event goes straight to the object, so neither a canvas nor a position is needed.
    void Send(engine::SceneObject& object, EventKind kind, int button = 0) {
        const auto data = std::make_shared<engine::PointerInputData>();
        data->button = button;
        engine::EventSystem::Send(&object, kind, data);
    }
    void Handle(int view, int element, std::initializer_list<InputEventType> events) {
        // Each system is a temporary and gone after its statement, and its handler is empty. Only
        // the registration made by On matters, so call this before sending the events.
        for (const InputEventType event : events) HandleViewInputSystem(contexts, view).On(event, element, [] {});
    }
    /// The events since the last call.
    std::vector<InputEventType> Take() {
        std::vector<InputEventType> events;
        for (InputEntity& entity : contexts.input().GetGroup(InputMatcher::InputEvent()).entities()) {
            // Read before Destroy, since the component goes with its entity.
            events.push_back(entity.inputEvent().EventType);
            entity.Destroy();
        }
        return events;
    }

    Contexts& contexts = Contexts::sharedInstance();
    // The order of these members matters: the preferences lie in the folder and the services use
    // the preferences. They are destroyed in reverse, so the folder goes last.
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    EngineServices services{contexts, preferences, nullptr, ""};
};

}  // namespace

TEST_F(InputTests, OnlyWhatAnElementReportsBecomesAnEvent) {
    engine::SceneObject& view = Load(R"(
        <View><ResignPopup view-id="7"/>
          <Object name="ResignButton"><Button/><ButtonInput element="ResignButton"/></Object></View>)");
    engine::SceneObject& button = *view.Find("ResignButton");

    // Neither a press alone nor a click with button 1 is reported.
    Send(button, EventKind::PointerDown);
    Send(button, EventKind::PointerClick, 1);
    EXPECT_EQ(Take().size(), 0u);

    Send(button, EventKind::PointerClick);
    // Looked at before Take, which destroys the entity.
    const InputEntity& entity = *contexts.input().GetGroup(InputMatcher::InputEvent()).single();
    EXPECT_EQ(entity.inputEvent().ViewAlias, ViewsLookup::ResignPopupViewName);
    EXPECT_EQ(entity.inputEvent().ViewId, "7");
    EXPECT_EQ(entity.inputEvent().ElementAlias, ViewsLookup::ResignPopupView::ResignButton);
    EXPECT_EQ(Take(), std::vector{InputEventType::PointerClick});

    // A submit, which has no pointer, is reported as a click all the same.
    engine::EventSystem::Send(&button, EventKind::Submit, std::make_shared<engine::InputEventData>());
    EXPECT_EQ(Take(), std::vector{InputEventType::PointerClick});

    button.GetComponent<ButtonInput>()->SetInteractable(false);
    Send(button, EventKind::PointerClick);
    // Interactable again, but with false as the second argument the click still stays unreported.
    button.GetComponent<ButtonInput>()->SetInteractable(true, false);
    Send(button, EventKind::PointerClick);
    EXPECT_EQ(Take().size(), 0u);
}

TEST_F(InputTests, SomeTapsHoldBackAllInputForSomeFrames) {
    engine::SceneObject& view = Load(R"(
        <View><ResignPopup/>
          <Object name="BuyCoins"><Button/><ButtonInput element="BuyCoins"/></Object>
          <Object name="ResignButton"><Button/><ButtonInput element="ResignButton"/></Object></View>)");
    ecs::Feature systems;
    InputFeatures(systems, contexts);
    // ResignButton goes first: if its tap held back input, the one on BuyCoins would not count.
    Send(*view.Find("ResignButton"), EventKind::PointerClick);
    Send(*view.Find("BuyCoins"), EventKind::PointerClick);
    EXPECT_EQ(Take().size(), 2u);
    // The first of these taps comes before any run of the systems and is already lost, so the
    // block begins with the tap on BuyCoins itself. Four runs lift it, and the fifth tap counts.
    for (const std::size_t expected : {0, 0, 0, 0, 1}) {
        Send(*view.Find("ResignButton"), EventKind::PointerClick);
        EXPECT_EQ(Take().size(), expected);
        systems.Execute();
        systems.Cleanup();
    }
}

TEST_F(InputTests, DragsEndWhenTheGameLosesTheFocus) {
    using Kind = engine::WindowEvent::Kind;
    using enum InputEventType;
    // Registered before the view is loaded and the pointer moves, for the three kinds of event
    // expected below.
    Handle(ViewsLookup::PointViewName, ViewsLookup::PointView::Point, {BeginDrag, Drag, EndDrag});
    Load("<View><Canvas/><Point/><Image size='400 400'/><InputBase element='Point'/></View>");
    const auto at = [](Kind kind, float x) {
        return engine::WindowEvent{.kind = kind, .position = engine::Screen::current().ToPixels({x, 0})};
    };
    engine::EventSystem::current().Update({at(Kind::PointerDown, 0), at(Kind::PointerMoved, 50)});
    // Losing the focus must end the drag by itself, as the pointer is never released. The move to
    // 90 comes afterwards and must not add another Drag.
    engine::EventSystem::current().Update({{.kind = Kind::Focused, .isOn = false}, at(Kind::PointerMoved, 90)});
    EXPECT_EQ(Take(), (std::vector{BeginDrag, Drag, EndDrag}));
}

TEST_F(InputTests, EachValueOfASliderIsADrag) {
    Handle(ViewsLookup::BlackJackScreenViewName, ViewsLookup::BlackJackScreenView::BetSlider, {InputEventType::Drag});
    engine::SceneObject& view = Load("<View><BlackJackScreen/><Slider/><SliderInput element='BetSlider'/></View>");
    view.GetComponent<engine::Slider>()->value(.25f);
    // One entity carries both the value and the event, so a handler of the Drag can read the
    // slider's value from it.
    const InputEntity& entity = *contexts.input().GetGroup(InputMatcher::SliderInput()).single();
    EXPECT_EQ(entity.sliderInput().SliderValue, .25f);
    EXPECT_EQ(entity.inputEvent().EventType, InputEventType::Drag);
    EXPECT_EQ(entity.inputEvent().Data, nullptr);
    Take();

    // The slider still changes, but its disabled input component no longer reports it.
    view.GetComponent<SliderInput>()->enabled(false);
    view.GetComponent<engine::Slider>()->value(.5f);
    EXPECT_EQ(Take().size(), 0u);
}

TEST_F(InputTests, ViewsHandleTheirOwnEvents) {
    struct HandleResignPopupViewInputSystem : HandleViewInputSystem {
        explicit HandleResignPopupViewInputSystem(Contexts& contexts)
            : HandleViewInputSystem(contexts, ViewsLookup::ResignPopupViewName) {
            OnClick(ViewsLookup::ResignPopupView::ResignButton, [this] { calls += "yes "; });
            On(InputEventType::Drag, ViewsLookup::ResignPopupView::CancelButton,
               [this](const InputEventComponent& event) { calls += event.ViewId; });
        }
        std::string calls;
    } system(contexts);
    const auto push = [&](int view, int element, InputEventType type) {
        contexts.input().CreateEntity().AddInputEvent(view, "id", element, type, nullptr);
    };
    // Only the second and fourth events match in view, element and type. The first has the right
    // element but another view, and the third is a Drag on an element handled only for clicks. The
    // calls therefore read "yes " and then the view id "id".
    push(ViewsLookup::ExitPopupViewName, ViewsLookup::ResignPopupView::ResignButton, InputEventType::PointerClick);
    push(ViewsLookup::ResignPopupViewName, ViewsLookup::ResignPopupView::ResignButton, InputEventType::PointerClick);
    push(ViewsLookup::ResignPopupViewName, ViewsLookup::ResignPopupView::ResignButton, InputEventType::Drag);
    push(ViewsLookup::ResignPopupViewName, ViewsLookup::ResignPopupView::CancelButton, InputEventType::Drag);
    static_cast<ecs::ExecutePhase&>(system).Execute();
    EXPECT_EQ(system.calls, "yes id");
}

TEST_F(InputTests, EventsStayForOneWholePass) {
    ecs::Feature systems;
    InputFeatures(systems, contexts);
    contexts.input().CreateEntity().isBackButton(true);
    InputEntity& lasting = contexts.input().CreateEntity();
    lasting.isDontDestroy(true);
    // An event may arrive after some systems have already run, so the first cleanup spares it and
    // the second removes it. The entity marked isDontDestroy outlives both.
    systems.Cleanup();
    EXPECT_EQ(contexts.input().count(), 2u);
    systems.Cleanup();
    EXPECT_EQ(contexts.input().count(), 1u);
    EXPECT_TRUE(lasting.isAlive());
}

TEST_F(InputTests, ABlockLeavesOnlyTheNamedElementsAndGivesBackWhatWas) {
    engine::SceneObject& view = Load(R"(
        <View><ResignPopup/>
          <Object name="ResignButton"><Button interactable="false"/><ButtonInput element="ResignButton"/></Object>
          <Object name="CancelButton"><Button/><ButtonInput element="CancelButton"/></Object></View>)");
    // Taps both buttons and joins the names of those that reported it. Take empties the context
    // after each tap, so one button's event is not credited to the other.
    const auto usable = [&] {
        std::string names;
        for (const char* name : {"ResignButton", "CancelButton"}) {
            Send(*view.Find(name), EventKind::PointerClick);
            if (!Take().empty()) names += name;
        }
        return names;
    };
    ecs::Feature systems;
    InputFeatures(systems, contexts);
    EXPECT_EQ(usable(), "CancelButton");

    InputEntity& guide = contexts.input().CreateEntity();
    guide.isDontDestroy(true);
    // ResignButton was not interactable in the scene, yet the block must make it usable while it
    // switches CancelButton off.
    guide.AddBlockEverythingBut(ViewsLookup::ResignPopupViewName, ViewsLookup::ResignPopupView::ResignButton);
    systems.Execute();
    EXPECT_EQ(usable(), "ResignButton");

    // Opening a board blocks even that.
    contexts.gameFlow().isOpenLocationInputBlocker(true);
    systems.Execute();
    EXPECT_EQ(usable(), "");
    // With the stronger block lifted, the guide's block is in force again, not the state from
    // before both.
    contexts.gameFlow().isOpenLocationInputBlocker(false);
    systems.Execute();
    EXPECT_EQ(usable(), "ResignButton");

    contexts.input().CreateEntity().isRemoveAllBlocks(true);
    systems.Execute();
    systems.Execute();
    // Back to the scene's own state: CancelButton works and ResignButton is off, although the
    // guide had switched it on.
    EXPECT_EQ(usable(), "CancelButton");
}

TEST_F(InputTests, AMenuClosesWhenATapMissesIt) {
    ecs::Feature systems;
    InputFeatures(systems, contexts);
    for (const auto& [view, isOpen] : std::map<int, bool>{{ViewsLookup::InGameMenuViewName, true}, {-1, false}}) {
        // Opened afresh for each round, since the round with view -1 closes it.
        contexts.gameplay().ReplaceGameMenu(true);
        contexts.input().CreateEntity().AddMouseUp(view, -1);
        systems.Execute();
        EXPECT_EQ(contexts.gameplay().gameMenu().IsOpened, isOpen);
    }
}

TEST_F(InputTests, ATypedWordClosesThePopup) {
    ecs::Feature systems;
    InputFeatures(systems, contexts);
    systems.Initialize();
    OpenPopup(contexts.popup(), MatchPopup::Resign);
    // One entity for each letter, all handled in a single run. The word is still one letter short,
    // so the popup must stay.
    for (const char key : std::string("xyclose-bt")) contexts.input().CreateEntity().AddKeyboardEvent({key}, false);
    systems.Execute();
    EXPECT_TRUE(IsShowingNowOrPending(contexts.popup(), MatchPopup::Resign));
    // The text is now "xyclose-btn": the word counts although other letters came before it. The
    // buffer is emptied once it has worked.
    contexts.input().CreateEntity().AddKeyboardEvent("n", false);
    systems.Execute();
    EXPECT_FALSE(IsShowingNowOrPending(contexts.popup(), MatchPopup::Resign));
    EXPECT_EQ(contexts.input().keyboardBuffer().Value, "");
}

TEST_F(InputTests, TheBackKeyCountsOnceASecond) {
    Load("<View><KeyboardHandleManager/></View>");
    // Fifteen presses, a tenth of a second apart, span 1.4 seconds: the first counts, and one more
    // after a second. No cleanup runs here, so both entities are still there to be counted.
    for (int i = 0; i < 15; ++i) {
        engine::WindowEvent escape;
        escape.kind = engine::WindowEvent::Kind::KeyDown;
        escape.key = engine::Key::Escape;
        engine::EventSystem::current().Update({escape});
        Frame();
    }
    EXPECT_EQ(contexts.input().GetGroup(InputMatcher::BackButton()).count(), 2u);
}

TEST_F(InputTests, EveryControlOfTheKitTellsThatItIsTapped) {
    engine::Sprite::AddFolder("assets/art");
    files.erase("palette.xml");
    // The test's own files come first and the real assets fill the gaps. The palette was erased
    // above so that the real one is used.
    engine::ReadAssetTextsFrom([this, kit = engine::AssetTextsOfFolder("assets")](const std::string& path) {
        const auto found = files.find(path);
        return found == files.end() ? kit(path) : std::optional(found->second);
    });
    using Kind = engine::WindowEvent::Kind;
    // Some entries close the quote of the widget attribute and go on with further attributes, the
    // last of which is closed by the text added below. The close button is moved to the centre
    // this way, where the tap lands.
    for (const char* widget :
         {"button", "quiet-button", "tool-button' icon='menu", "close-button' anchor='center' at='0 0", "toggle",
          "tab' size='200 72' text='Daily", "text-field"}) {
        engine::SceneObject& view = Load("<View><Canvas/><ResignPopup/><Use element='ResignButton' widget='" +
                                         std::string(widget) + "'/></View>");
        const engine::Vector2 middle = engine::Screen::current().ToPixels({0, 0});
        engine::EventSystem::current().Update(
            {{.kind = Kind::PointerDown, .position = middle}, {.kind = Kind::PointerUp, .position = middle}});
        EXPECT_EQ(Take(), std::vector{InputEventType::PointerClick}) << widget;
        // No frame runs in this loop, so the widget must go at once, or it would still lie under
        // the next tap.
        view.DestroyNow();
    }
}

}  // namespace game
