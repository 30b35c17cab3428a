/*
 * Tests which inputs a view counts as its own and how views get their ids and aliases. Three small
 * component classes are described to the engine, so that the test can name them as elements in XML
 * and look at the tree built from it. A second test checks the lookup between names and ids.
 */
#include "app/ViewBase.h"

#include "app/ViewsLookup.h"
#include "engine/Views.h"
#include "views/AnnouncementPopupView.h"
#include "views/InGameBottomPanelView.h"

namespace game {

// Has no behaviour, since being an IInputBase is enough to be found as an input.
class TouchArea final : public engine::Component, public IInputBase {
public:
    static const engine::ComponentClass type;
};

class InGameBottomPanel final : public ViewBase {
public:
    static const engine::ComponentClass type;
};

// The lookup has no entry for this name, which gives the case of an unknown alias.
class UnheardOfView final : public ViewBase {
public:
    static const engine::ComponentClass type;
};

const engine::ComponentClass TouchArea::type = engine::Describe<TouchArea>("TouchArea");
const engine::ComponentClass InGameBottomPanel::type =
    engine::Describe<InGameBottomPanel>("InGameBottomPanel", {}, {}, &ViewBase::type);
const engine::ComponentClass UnheardOfView::type =
    engine::Describe<UnheardOfView>("UnheardOfView", {}, {}, &ViewBase::type);

TEST_F(Views, ViewOwnsTheInputsBelowItUpToTheNextView) {
    const engine::SceneObject& popup = Load(R"(
        <View>
          <InGameBottomPanel view-id="7"/><TouchArea/>
          <Object active="false"><TouchArea/></Object>
          <Object name="Inner"><UnheardOfView/><TouchArea/><Object><TouchArea/><TouchArea/></Object></Object>
        </View>)");
    auto &outer = *popup.GetComponent<ViewBase>(), &inner = *popup.Find("Inner")->GetComponent<ViewBase>();
    // The outer view has its own area and the one in the inactive object, so being off doesn't
    // exclude an input. The inner view has one of its own and two on its child. These three don't
    // count for the outer view, though they are below it.
    EXPECT_EQ(outer.GetChildInputs().size(), 2u);
    EXPECT_EQ(inner.GetChildInputs().size(), 3u);

    EXPECT_EQ(outer.GetViewId(), "7");
    EXPECT_EQ(outer.GetAliasId(), ViewsLookup::InGameBottomPanelViewName);
    EXPECT_EQ(inner.GetAliasId(), ViewsLookup::UnknownAliasId);
}

TEST(ViewsLookupTest, NamesAndIdsBelongTogether) {
    EXPECT_EQ(ViewsLookup::AnnouncementPopupViewName, 6);
    EXPECT_EQ(ViewsLookup::AnnouncementPopupView::CloseButton, 1);
    EXPECT_EQ(ViewsLookup::GetIdByElement("YouWonPopupView"), 352);
    // The spelling in lower case isn't matched with CloseButton and gives the unknown id.
    EXPECT_EQ(ViewsLookup::GetIdByElement("closebutton"), ViewsLookup::UnknownAliasId);
    EXPECT_EQ(ViewsLookup::GetElementNameById(353), "DoubleOrNothingButton");
    // Ids beyond either end give an empty name instead of an error.
    EXPECT_EQ(ViewsLookup::GetElementNameById(10'000), "");
    EXPECT_EQ(ViewsLookup::GetElementNameById(-1), "");
}

}  // namespace game
