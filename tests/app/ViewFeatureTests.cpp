/*
 * Tests how views are joined to the systems that want to hear of them. Requests to subscribe,
 * unsubscribe or register are entities in the view context, matched by the type of the system, and
 * the feature works them off in its next frame. The list stands in as the system and writes down
 * each call, so the tests can compare what a frame has caused.
 */
#include "app/ViewFeature.h"

#include <gmock/gmock.h>

#include "app/IEventLikeViewNotifyingSystem.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/View.h"
#include "engine/scene/Component.h"

namespace game {

using testing::ElementsAre;

/// Writes down what it is told.
class ViewList final : public IEventLikeViewNotifyingSystem {
public:
    void Subscribe(engine::Component&) override { heard += "in "; }
    void Unsubscribe(engine::Component&) override { heard += "out "; }

    std::string heard;
};

struct ViewFeatureTest : testing::Test {
    // Only leaves a request: nothing is told before the feature executes.
    void Enable() { contexts.view().CreateEntity().AddViewSubscribe(&typeid(ViewList), view); }
    void Disable() { contexts.view().CreateEntity().AddViewUnsubscribe(&typeid(ViewList), view); }
    void Register() { contexts.view().CreateEntity().AddRegisterFeatureSystem(&typeid(ViewList), &list); }

    // Clears the list first, so the result holds the calls of this frame alone.
    std::string Frame() {
        list.heard.clear();
        feature.Execute();
        feature.Cleanup();
        return list.heard;
    }

    Contexts contexts;
    // Built from the contexts, which therefore have to be declared before it.
    ViewFeature feature{contexts};
    engine::Component view;
    ViewList list;
};

TEST_F(ViewFeatureTest, JoinsViewsAndSystemsWhoeverComesFirst) {
    Enable();
    // No system is registered yet, so the request has to outlast this frame to be answered after
    // Register.
    Frame();
    Register();
    EXPECT_EQ(Frame(), "in ");
    Disable();
    EXPECT_EQ(Frame(), "out ");
    EXPECT_EQ(contexts.view().count(), 1u) << "only the registration stays";
}

TEST_F(ViewFeatureTest, ViewThatIsSwitchedOffAndOnAgainKeepsItsData) {
    Register();
    Enable();
    Frame();

    Disable();
    feature.Execute();
    // Comes between Execute and Cleanup of the same frame. Cleanup may remove only what has been
    // worked off, or this request would be lost. The second half does the same with the roles
    // exchanged.
    Enable();
    feature.Cleanup();
    EXPECT_EQ(Frame(), "in ");

    feature.Execute();
    Disable();
    feature.Cleanup();
    EXPECT_EQ(Frame(), "out ");
}

TEST(ViewsLookupTest, NamesAndIdsBelongTogether) {
    EXPECT_EQ(ViewsLookup::AnnouncementPopupViewName, 6);
    EXPECT_EQ(ViewsLookup::AnnouncementPopupView::CloseButton, 1);
    EXPECT_EQ(ViewsLookup::GetIdByElement("YouWonPopupView"), 352);
    EXPECT_EQ(ViewsLookup::GetIdByElement("closebutton"), ViewsLookup::UnknownAliasId);
    EXPECT_EQ(ViewsLookup::GetElementNameById(353).empty(), false);
    EXPECT_EQ(ViewsLookup::GetElementNameById(354), "");
    EXPECT_EQ(ViewsLookup::GetElementNameById(-1), "");
}

}  // namespace game
