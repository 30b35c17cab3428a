/*
 * Tests how a design is chosen from the screen and how a scene is reduced to the objects that suit
 * it. Small scenes are written as XML into the fixture's files, loaded, and put through removal
 * and then activation, after which the names of the remaining active objects are compared.
 */
#include "app/SceneVariants.h"

#include "engine/Views.h"
#include "util/DesignPlatformManager.h"

namespace game {

using enum AssetConfigurationType;
using testing::ElementsAre;

TEST(DesignTest, FollowsFromTheScreen) {
    // What counts as wide depends on the kind of device: 1920 x 1080 (1.78) isn't wide on a phone,
    // but 2560 x 1600 (1.6) is on a tablet. Turning the screen changes nothing, and a dpi of 0
    // gives a tablet.
    const struct {
        engine::Vector2 size;
        float dpi;
        AssetConfigurationType design;
    } cases[] = {
        {{1920, 1080}, 440, Mobile}, {{2340, 1080}, 440, Mobile | WideMobile}, {{1080, 2340}, 440, Mobile | WideMobile},
        {{2048, 1536}, 264, Tablet}, {{2560, 1600}, 300, Tablet | WideTablet}, {{1920, 1080}, 0, Tablet | WideTablet},
    };
    for (const auto& [size, dpi, design] : cases)
        EXPECT_EQ(DesignPlatformManager::DesignFor(size, dpi), design) << size.x << " x " << size.y;
}

struct SceneVariantsTest : Views {
    /// The names of the objects that stay and are on.
    std::vector<std::string> Survivors(const std::string& objects) {
        // Each call adds a file, so the next call gets a new name and never loads an earlier
        // scene.
        const std::string name = "s" + std::to_string(files.size());
        files["views/scenes/" + name + ".xml"] = "<Scene>" + objects + "</Scene>";
        stage.LoadScene(name, engine::SceneLoadMode::Single);
        Frames(2);
        RemoveUnsuitableObjects(stage.activeScene());
        ActivateSuitableObjects(stage.activeScene());
        std::vector<std::string> names;
        for (const engine::SceneObject* child : stage.activeScene().roots().front()->children())
            if (child->activeSelf()) names.push_back(child->name());
        return names;
    }
};

TEST_F(SceneVariantsTest, OnlyTheBestVariantStays) {
    const std::string phone =
        "<Object name='phone' active='false'><AssetBundlesMarker group='panel' usage='Mobile' "
        "activates='true'/></Object>";
    const std::string wide = "<Object name='wide'><AssetBundlesMarker group='panel' usage='WideMobile'/></Object>";
    const std::string web = "<Object name='web'><AssetBundlesMarker group='panel' usage='Web, Tablet'/></Object>";
    // The phone variant is off in the file and is switched on because its marker has activates
    // set.
    EXPECT_THAT(Survivors(phone + wide + web), ElementsAre("phone"));
    EXPECT_THAT(Survivors(wide + web), ElementsAre("web"));
    // A variant that doesn't suit is removed even if nothing else is left in its group, while a
    // marker without group or usage keeps its object.
    EXPECT_THAT(Survivors(wide), ElementsAre());
    EXPECT_THAT(Survivors("<Object name='any'><AssetBundlesMarker/></Object>"), ElementsAre("any"));

    EXPECT_THAT(complaints, ElementsAre());
    // Two equally good variants leave one object and one complaint that names the group. The empty
    // list checked before shows that the earlier scenes caused none.
    EXPECT_THAT(Survivors(web + web), ElementsAre("web")) << "a mistake in the scene doesn't end the game";
    EXPECT_THAT(complaints, ElementsAre(testing::HasSubstr("panel")));
}

}  // namespace game
