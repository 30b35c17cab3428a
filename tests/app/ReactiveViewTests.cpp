/*
 * Tests how a reactive view's subscriptions follow the life of its object: enabling replays what
 * is there, disabling ends them, and a failing callback doesn't. The view under test subscribes to
 * the shared game flow context, so the tests drive it by adding entities there and read what it
 * has written down.
 */
#include "app/ReactiveViewBase.h"

#include <gmock/gmock.h>

#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace game {

using testing::ElementsAre;

/// Observes each time it is enabled.
class FollowingView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Runs anew at each enabling, so both subscriptions have to end on disabling. Otherwise a
    // second enabling would leave two of each, and messages would be heard twice.
    void ViewEnable() override {
        SubscribeEntityWithComponents(
            GameFlowMatcher::CollectMessageProgress(),
            [this](GameFlowEntity& entity) {
                // Written down before the reactions below, so a message counts as heard even if it
                // switches the view off or throws.
                heard.push_back(entity.collectMessageProgress().MessageId);
                if (heard.back() == "last") object().SetActive(false);
                if (heard.back() == "bad") throw std::runtime_error("No such place.");
            },
            ObserveFlags::DisposeOnDisable);
        SubscribeEntitiesWithComponents(
            GameFlowMatcher::CollectMessageProgress(), [this](const auto& group) { count = group.count(); },
            ObserveFlags::DisposeOnDisable);
    }

    std::vector<std::string> heard;
    // A start value that no test reaches with entities, so a count of 0 proves that the group was
    // told even though it was empty.
    std::size_t count = 99;
};

const engine::ComponentClass FollowingView::type =
    engine::Describe<FollowingView>("FollowingView", {}, {}, &ReactiveViewBase::type);

struct ReactiveViewTest : testing::Test {
    // The contexts are shared by the whole process and would carry entities into the next test.
    // The body of a destructor runs before the members go, so the stage and the view still exist
    // during the reset.
    ~ReactiveViewTest() { Contexts::sharedInstance().Reset(); }

    GameFlowEntity& Add(const std::string& name) {
        GameFlowEntity& entity = gameFlow.CreateEntity();
        entity.AddCollectMessageProgress(name, 1, 0);
        return entity;
    }

    engine::Stage stage{engine::Clock(1 / 60.)};
    GameFlowContext& gameFlow = Contexts::sharedInstance().gameFlow();
    FollowingView& view = engine::SceneObject::Create("View").AddComponent<FollowingView>();
};

TEST_F(ReactiveViewTest, HearsWhatIsThereAndWhatComes) {
    EXPECT_EQ(view.count, 0u);
    // One entity, two messages: the added component is heard, then its replacement, while the
    // group still counts 1.
    Add("Heist").ReplaceCollectMessageProgress("Portal", 1, 0);
    EXPECT_THAT(view.heard, ElementsAre("Heist", "Portal"));
    EXPECT_EQ(view.count, 1u);

    view.object().SetActive(false);
    Add("Unseen");
    EXPECT_EQ(view.heard.size(), 2u);
    view.object().SetActive(true);
    // Enabling again tells the present state of both entities: Portal a second time, and Unseen,
    // which came while the view was off. Heist was replaced and isn't repeated.
    EXPECT_THAT(view.heard, ElementsAre("Heist", "Portal", "Portal", "Unseen"));
}

TEST_F(ReactiveViewTest, IsNamedWhenItFailsAndGoesOn) {
    view.ViewId = "7";
    testing::internal::CaptureStderr();
    Add("bad");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "Error: [Reactive View 7] No such place.\n    in FollowingView\n");
    Add("Heist");
    // The error was caught and written out, and the subscription outlived it.
    EXPECT_THAT(view.heard, ElementsAre("bad", "Heist"));
}

TEST_F(ReactiveViewTest, MaySwitchItselfOffOrDieWhileItHears) {
    Add("last");
    Add("Unheard");
    EXPECT_THAT(view.heard, ElementsAre("last"));

    view.object().SetActive(true);
    // The replay begins with the entity that switches the view off, which stops it in the middle.
    EXPECT_THAT(view.heard, ElementsAre("last", "last")) << "the rest of what is there isn't told either";
    Add("Unheard too");
    EXPECT_EQ(view.heard.size(), 2u);

    view.object().DestroyNow();
    // The view no longer exists, so nothing may be read through the reference. It is enough that
    // the new entity doesn't reach it.
    Add("After its end");
}

}  // namespace game
