/*
 * Draws two objects from a pool, gives them back and draws again, to pin down the order of reuse.
 * The view names the pool's template and container by object name.
 */
#include "util/GoPooler.h"

#include "engine/Views.h"

namespace game {

TEST_F(Views, APoolHandsOutWhatCameBackFirst) {
    engine::SceneObject& view = Load(R"(
        <View>
          <Object name="Pool"><GoPooler template="Checker" container="Container"/></Object>
          <Object name="Checker"/>
          <Object name="Container"><Object name="First"/></Object>
        </View>)");
    auto& pool = *view.Find("Pool")->GetComponent<GoPooler>();
    engine::SceneObject& first = pool.CreateSceneObject();
    engine::SceneObject& second = pool.CreateSceneObject();
    EXPECT_EQ(first.name(), "Checker");
    EXPECT_NE(&first, &second);

    pool.ReleaseSceneObject(second);
    pool.ReleaseSceneObject(first);
    EXPECT_FALSE(second.activeSelf());
    // second went back before first, so it also comes out before it: the pool works as a queue,
    // not as a stack.
    EXPECT_EQ(&pool.CreateSceneObject(), &second);
    EXPECT_EQ(&pool.CreateSceneObject(), &first);
    EXPECT_EQ(view.Find("Container")->childCount(), 1);
}

}  // namespace game
