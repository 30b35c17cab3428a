#include "util/PlatformDebugBridge.h"

#include <gmock/gmock.h>

#include "TemporaryFolder.h"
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
        LogUtils::Start(folder.path(), "1.2.3");
        engine::SceneObject::Create("DebugBridge").AddComponent<PlatformDebugBridge>();
    }
    ~DebugBridgeTest() override { engine::EventSystem::current().Reset(); }

    void Press(engine::Key key) {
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
    engine::SceneObject::Create("Hidden", &panel).SetActive(false);
    Press(engine::Key::H);
    const std::string xml = engine::ReadFile(folder / "QA/Hierarchy.xml").value();
    EXPECT_THAT(xml, testing::HasSubstr("    <_2_Panels__Clone_>\n      <Play__now_ x=\"960\" y=\"540\" width=\"100\" "
                                        "height=\"100\" px=\"0.5\" py=\"0.5\" text=\"a &#60; &#34;b&#34;\" "
                                        "clickable=\"true\"/>\n    </_2_Panels__Clone_>\n"));
}

TEST_F(DebugBridgeTest, StaysSilentWhileThePlayerTypes) {
    auto& field = engine::SceneObject::Create("Name");
    field.AddComponent<engine::TextField>();
    engine::EventSystem::current().Select(&field);
    Press(engine::Key::J);
    EXPECT_EQ(engine::ReadFile(folder / "QA/EcsContexts.json"), std::nullopt);
    engine::EventSystem::current().Select(nullptr);
    Press(engine::Key::J);
    EXPECT_NE(engine::ReadFile(folder / "QA/EcsContexts.json"), std::nullopt);
}

}  // namespace game
