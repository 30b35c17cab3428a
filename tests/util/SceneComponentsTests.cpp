/*
 * Checks what two small components change around them: the info messages in the popup context and
 * the enabled state of components on other objects. Both work on the shared Contexts instance, so
 * the fixture resets it after each test.
 */
#include "backend/records/ConfigSignature.h"
#include "backend/records/ExtraArgs.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/Views.h"
#include "util/CommingSoonButton.h"
#include "util/DevelopmentComponents.h"

namespace game {

struct SceneComponentsTest : Views {
    ~SceneComponentsTest() override { contexts.Reset(); }

    Contexts& contexts = Contexts::sharedInstance();
};

TEST_F(SceneComponentsTest, ComingSoonIsSaidOnceASecond) {
    auto& button = engine::SceneObject::Create("Button").AddComponent<CommingSoonButton>();
    // Every one of the 24 frames brings a click, but just two messages come of it: the other
    // clicks fall into the wait after a message.
    for (int i = 0; i < 24; ++i) {
        Frame();
        button.OnEvent(engine::EventKind::PointerClick, nullptr);
    }
    EXPECT_EQ(contexts.popup().GetGroup(PopupMatcher::InfoMessage()).count(), 2u);
}

TEST_F(SceneComponentsTest, DevelopersSeeOtherComponents) {
    engine::SceneObject& view = Load(R"(
        <View>
          <Object name="Switch"><DevelopmentComponents debug="Tools" no-debug="Advert"/></Object>
          <Object name="Tools"><Image/></Object>
          <Object name="Advert"><Image/></Object>
        </View>)");
    const auto isOn = [&](const char* name) { return view.Find(name)->GetComponent<engine::Component>()->enabled(); };
    // Without a configuration the player does not count as a developer.
    EXPECT_FALSE(isOn("Tools"));
    EXPECT_TRUE(isOn("Advert"));

    const auto config = std::make_shared<ConfigSignature>();
    config->ExtraArgs = std::make_shared<ExtraArgs>();
    config->ExtraArgs->IsDeveloper = true;
    contexts.gameInfo().ReplaceConfig(config);
    // The choice is made when the Switch becomes active, so it is turned off and on to take in the
    // new configuration.
    view.Find("Switch")->SetActive(false);
    view.Find("Switch")->SetActive(true);
    EXPECT_TRUE(isOn("Tools"));
    EXPECT_FALSE(isOn("Advert"));
}

}  // namespace game
