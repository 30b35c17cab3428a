/*
 * Takes two checkers from a pool, gives them back and takes them again. They have to come out in
 * the order of their return, active state and scale included.
 */
#include "match_views/CheckersPool.h"

#include "engine/Views.h"

namespace game {

TEST_F(Views, APoolHandsOutWhatCameBackFirst) {
    engine::SceneObject& view = Load(R"(
        <View>
          <Object name="Pool"><CheckersPool template="Checker" container="Container"/></Object>
          <Object name="Checker"/>
          <Object name="Container"><Object name="First"/></Object>
        </View>)");
    auto& pool = *view.Find("Pool")->GetComponent<CheckersPool>();
    engine::SceneObject& first = pool.CreateSceneObject();
    engine::SceneObject& second = pool.CreateSceneObject();
    EXPECT_EQ(first.name(), "Checker");
    EXPECT_NE(&first, &second);

    // Shrunk on purpose, so that a pool that forgets to restore the scale is noticed.
    second.transform().localScale({.5f, .5f, 1});
    pool.ReleaseSceneObject(second);
    pool.ReleaseSceneObject(first);
    EXPECT_FALSE(second.activeSelf());
    EXPECT_EQ(&pool.CreateSceneObject(), &second);
    EXPECT_EQ(second.transform().localScale().x, 1);
    EXPECT_EQ(&pool.CreateSceneObject(), &first);
    // Both checkers are handed out again, so the container holds just the object it began with.
    EXPECT_EQ(view.Find("Container")->childCount(), 1);
}

}  // namespace game
