/*
 * Checks two diagnostic tools that listen to input: a bridge that writes the scene, the contexts
 * or the log when keys are pressed, and a logger that sends the log after a sequence of swipes.
 * Both fixtures hand events to the shared event system and then run the hooks of a frame, in which
 * the tools react. The destructors reset what is shared, so that no key or entity is left for the
 * next test.
 */
#include "diagnostics/PlatformDebugBridge.h"

#include <gmock/gmock.h>

#include "TemporaryFolder.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Ftrs.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "diagnostics/SwipeLoggerView.h"
#include "engine/Log.h"
#include "engine/platform/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "util/LogUtils.h"

namespace game {

class DebugBridgeTest : public testing::Test {
protected:
    DebugBridgeTest() {
        // Members are built before this body runs, so the folder and the stage are ready. The
        // files the bridge writes are looked for in the same folder.
        LogUtils::Start(folder.path(), "1.2.3");
        engine::SceneObject::Create("DebugBridge").AddComponent<PlatformDebugBridge>();
    }
    ~DebugBridgeTest() override { engine::EventSystem::current().Reset(); }

    void Press(engine::Key key) {
        // The event goes in before the frame, so that the hooks of this frame find the key
        // pressed.
        engine::EventSystem::current().Update({{.kind = engine::WindowEvent::Kind::KeyDown, .key = key}});
        stage.BeginFrame();
        stage.RunHooks();
    }

    TemporaryFolder folder;
    engine::Stage stage{engine::Clock(.1)};
};

TEST_F(DebugBridgeTest, ShowsWhatIsOnTheScreen) {
    auto& panel = engine::SceneObject::Create("2 Panels (Clone)");
    auto& button = engine::SceneObject::Create("Play <now>", &panel);
    button.AddComponent<engine::Button>();
    button.AddComponent<engine::Text>().text("a < \"b\"");
    // An inactive object is left out: in the expected text the panel closes right after the
    // button.
    engine::SceneObject::Create("Hidden", &panel).SetActive(false);
    Press(engine::Key::H);
    const std::string xml = engine::ReadFile(folder / "QA/Hierarchy.xml").value();
    // Characters unfit for an XML name become underscores, and a leading digit gets one in front,
    // so "2 Panels (Clone)" turns into _2_Panels__Clone_. In the text, the bracket and the quotes
    // become numeric references. x and y are pixels, px and py shares of the screen: 960 of 1920
    // is 0.5.
    EXPECT_THAT(xml, testing::HasSubstr("    <_2_Panels__Clone_>\n      <Play__now_ x=\"960\" y=\"540\" width=\"100\" "
                                        "height=\"100\" px=\"0.5\" py=\"0.5\" text=\"a &#60; &#34;b&#34;\" "
                                        "clickable=\"true\"/>\n    </_2_Panels__Clone_>\n"));
}

TEST_F(DebugBridgeTest, StaysSilentWhileThePlayerTypes) {
    auto& field = engine::SceneObject::Create("Name");
    field.AddComponent<engine::TextField>();
    // While a text field is selected a letter belongs to the text, so J writes no file. With
    // nothing selected the same key does.
    engine::EventSystem::current().Select(&field);
    Press(engine::Key::J);
    EXPECT_EQ(engine::ReadFile(folder / "QA/EcsContexts.json"), std::nullopt);
    engine::EventSystem::current().Select(nullptr);
    Press(engine::Key::J);
    EXPECT_NE(engine::ReadFile(folder / "QA/EcsContexts.json"), std::nullopt);
}

TEST_F(DebugBridgeTest, SendsTheLogAfterItsThreeKeys) {
    int sent = 0;
    const int listener = engine::AddLogListener([&](engine::LogType type, const std::string&, const std::string&) {
        // The log counts as sent when an entry of type Exception arrives; other types add 0.
        sent += type == engine::LogType::Exception;
    });
    using engine::Key;
    // These five keys do not hold G, L and O one after the other. The O below completes them.
    for (const Key key : {Key::L, Key::O, Key::None, Key::G, Key::L}) Press(key);
    EXPECT_EQ(sent, 0);
    Press(Key::O);
    EXPECT_EQ(sent, 1);
    // The listener refers to the local counter, so it has to go before the test ends.
    engine::RemoveLogListener(listener);
}

class SwipeLoggerTest : public testing::Test {
protected:
    SwipeLoggerTest() {
        auto config = std::make_shared<ConfigSignature>();
        config->Ftrs = std::make_shared<Ftrs>();
        // The switch is set in the config before the view is created.
        config->Ftrs->SwipeLogsFeature.E = true;
        contexts.gameInfo().ReplaceConfig(config);
        engine::SceneObject::Create("Swipes").AddComponent<SwipeLoggerView>();
    }
    ~SwipeLoggerTest() override {
        engine::EventSystem::current().Reset();
        contexts.gameInfo().Reset();
        contexts.popup().Reset();
    }

    /// Returns how many bubbles have said that the log is sent.
    std::size_t Swipe(std::string_view directions) {
        // Each letter is a whole gesture of three frames: press, move by 200, release. The
        // position carries over to the next letter, and up means a larger y.
        for (const char direction : directions) {
            const float way = 200;
            Point(engine::WindowEvent::Kind::PointerDown);
            if (direction == 'R' || direction == 'L') position.x += direction == 'R' ? way : -way;
            if (direction == 'U' || direction == 'D') position.y += direction == 'U' ? way : -way;
            Point(engine::WindowEvent::Kind::PointerMoved);
            Point(engine::WindowEvent::Kind::PointerUp);
        }
        return contexts.popup().entities().size();
    }

    void Point(engine::WindowEvent::Kind kind) {
        engine::EventSystem::current().Update({{.kind = kind, .position = position}});
        stage.BeginFrame();
        stage.RunHooks();
    }

    engine::Stage stage{engine::Clock(.1)};
    Contexts& contexts = Contexts::sharedInstance();
    engine::Vector2 position{500, 500};
};

TEST_F(SwipeLoggerTest, SendsTheLogAfterTheWholeSequenceOnly) {
    // Both strings end in the same eight swipes, but the extra R in front is enough to spoil them.
    // The first string therefore sends nothing, and the count of 1 comes from the second alone.
    EXPECT_EQ(Swipe("RRDLUDRUL"), 0);
    EXPECT_EQ(Swipe("RDLUDRUL"), 1);
}

}  // namespace game
