/*
 * Tests that constructing the engine services fills the DI context, and that an asynchronous scene
 * load or unload tells its subscriber of its own scene. The fixture supplies a preferences file in
 * a temporary folder and fresh contexts, while the tests build the services themselves and so can
 * look at the contexts before and after. The results are read back through the DI context, not
 * from the services object.
 */
#include "app/EngineServices.h"

#include "TemporaryFolder.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/Views.h"
#include "engine/platform/Preferences.h"

namespace game {

using testing::ElementsAre;

struct EngineServicesTest : Views {
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    Contexts contexts;
    DIContext& dI = contexts.dI();
};

TEST_F(EngineServicesTest, AreInTheContextsOnceThereAre) {
    EXPECT_EQ(dI.application(), nullptr);
    const EngineServices services(contexts, preferences, nullptr, "data");
    EXPECT_EQ(dI.application()->dataPath(), "data");
    EXPECT_EQ(dI.application()->GetNetworkState(), NetworkReachability::ReachableViaLocalAreaNetwork);
    // The reachability follows the component in the game flow context, so a change after
    // construction shows without new services.
    contexts.gameFlow().ReplaceNetworkStatus(InternetStatus::NoDnsConnection);
    EXPECT_EQ(dI.application()->GetNetworkState(), NetworkReachability::NotReachable);

    dI.screen()->fullScreen(true);
    EXPECT_FALSE(dI.screen()->fullScreen()) << "there is no window";
}

TEST_F(EngineServicesTest, SceneStreamsTellTheirOwnScene) {
    for (const char* name : {"Heist", "Portal"})
        files["views/scenes/" + std::string(name) + ".xml"] = "<Scene><Object name='Root'/></Scene>";
    const EngineServices services(contexts, preferences, nullptr, "");
    std::vector<std::string> told;
    engine::Subscriptions subscriptions;
    const auto tell = [&](const std::string& what) {
        return [&told, what](const ISceneManager::SceneRef& scene) { told.push_back(what + " " + scene->name()); };
    };

    const auto heist = dI.sceneManager()->LoadSceneAsync("Heist", engine::SceneLoadMode::Additive);
    const auto portal = dI.sceneManager()->LoadSceneAsync("Portal", engine::SceneLoadMode::Additive);
    // Both loads are under way before either has a subscriber, and the subscriptions are made in
    // reverse, so streams that mixed up their scenes would show. The order of arrival is left open
    // by the check below.
    subscriptions += portal(tell("portal:"));
    subscriptions += heist(tell("heist:"));
    Frames(3);
    EXPECT_THAT(told, testing::UnorderedElementsAre("heist: Heist", "portal: Portal"));

    // Without this the load messages would still be in the list that the unload is compared with.
    told.clear();
    for (const auto& scene : stage.scenes())
        if (scene->name() == "Heist") subscriptions += dI.sceneManager()->UnloadSceneAsync(scene)(tell("unloaded"));
    Frames(3);
    EXPECT_THAT(told, ElementsAre("unloaded Heist"));
}

}  // namespace game
