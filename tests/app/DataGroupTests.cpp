/*
 * Checks groups that a view declares as its own fields, each with a handler and, if needed, a
 * filter. A test changes the game flow context, and HeardBy runs the feature and returns what
 * ModuleView noted since the last call. The cases cover filtering, several changes before one run,
 * views that are switched off, and handlers that throw or destroy their view.
 */
#include "app/DataGroup.h"

#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "contexts/View.h"
#include "engine/Views.h"

namespace game {

FeatureRules ViewFeature;

using testing::ElementsAre;

class ModuleView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &ModuleView::UpdatedState};
    // An entity belongs here only while it has both components, so losing either one counts as a
    // removal. The filter reads ViewId at each call, which lets Show set it after the view is
    // created.
    DataGroup<GameFlowEntity, CollectMessageProgressComponent, PreloaderLoadingComponent> Module{
        *this, &ModuleView::UpdatedModule, ecs::GroupEvent::AddedOrRemoved,
        [this](const GameFlowEntity& entity) { return entity.collectMessageProgress().MessageId == ViewId; }};

    std::vector<std::string> heard;

private:
    // Notes the state before it acts, so a test sees that the call arrived even when SignIn makes
    // it throw or Lobby destroys the view in the middle of its own handler.
    void UpdatedState() {
        heard.push_back(ToText(State->State));
        if (State->State == GameState::SignIn) throw std::runtime_error("nobody");
        if (State->State == GameState::Lobby) object().DestroyNow();
    }
    void UpdatedModule() { heard.push_back(Module ? Module->MessageId : "gone"); }
};

const engine::ComponentClass ModuleView::type =
    engine::Describe<ModuleView>("ModuleView", {}, {}, &ReactiveViewBase::type);

struct DataGroupTest : Views {
    DataGroupTest() { ViewFeature(feature, contexts); }
    ~DataGroupTest() override { contexts.Reset(); }

    ModuleView& Show(const std::string& viewId) {
        auto& view = engine::SceneObject::Create(viewId).AddComponent<ModuleView>();
        view.ViewId = viewId;
        return view;
    }
    // Both components are needed, or the entity wouldn't enter the Module group.
    GameFlowEntity& Add(const std::string& module) {
        GameFlowEntity& entity = gameFlow.CreateEntity();
        entity.AddCollectMessageProgress(module, 1, 0);
        entity.isPreloaderLoading(true);
        return entity;
    }
    // Runs the feature for each view, but empties only this one's list. What another view hears
    // meanwhile waits for its own call.
    std::vector<std::string> HeardBy(ModuleView& view) {
        feature.Execute();
        return std::exchange(view.heard, {});
    }

    Contexts& contexts = Contexts::sharedInstance();
    GameFlowContext& gameFlow = contexts.gameFlow();
    ecs::Feature feature;
};

TEST_F(DataGroupTest, KeepsUpWithTheEntityThatConcernsTheView) {
    ModuleView &heist = Show("Heist"), &portal = Show("Portal");
    GameFlowEntity &first = Add("Heist"), &other = Add("Portal");
    // "gone" is the report from before an entity matched; the module's name follows once it's
    // there.
    EXPECT_THAT(HeardBy(heist), ElementsAre("gone", "Heist"));
    EXPECT_THAT(HeardBy(portal), ElementsAre("gone", "Portal"));

    // The progress component stays on the entity, yet without the flag it leaves the group.
    first.isPreloaderLoading(false);
    EXPECT_THAT(HeardBy(heist), ElementsAre("gone"));
    EXPECT_TRUE(portal.Module) << "it shows another entity";
    other.Destroy();
    HeardBy(portal);
    EXPECT_FALSE(portal.Module);
}

TEST_F(DataGroupTest, HearsAdditionsOnlyAndEachEntityOnce) {
    ModuleView& view = Show("");
    gameFlow.ReplaceGameState(GameState::CustomPreloader);
    // Both values are set before the feature runs, so the handler is called once and finds the
    // later one.
    gameFlow.ReplaceGameState(GameState::Preloader);
    EXPECT_THAT(HeardBy(view), ElementsAre("gone", "Preloader"));
    gameFlow.RemoveGameState();
    EXPECT_THAT(HeardBy(view), ElementsAre());
    // The group holds its own copy, which can still be read after the component was removed.
    EXPECT_EQ(view.State->State, GameState::Preloader);
}

TEST_F(DataGroupTest, ViewThatWasOffFindsWhatItMissed) {
    gameFlow.ReplaceGameState(GameState::Preloader);
    ModuleView& view = Show("");
    EXPECT_THAT(HeardBy(view), ElementsAre("Preloader", "gone"));
    // Set and removed without a run while the view was on, so its handler never meets SignIn,
    // which would make it throw.
    gameFlow.ReplaceGameState(GameState::SignIn);
    view.object().SetActive(false);
    gameFlow.RemoveGameState();
    EXPECT_THAT(HeardBy(view), ElementsAre());
    // A view that is off keeps no entity in the view context.
    EXPECT_EQ(contexts.view().count(), 0u);
    view.object().SetActive(true);
    EXPECT_FALSE(view.State);
    // Module reports its emptiness again after the return, while State, which follows additions
    // only, is silent about having none.
    EXPECT_THAT(HeardBy(view), ElementsAre("gone"));
}

TEST_F(DataGroupTest, ViewThatFailsOrDiesLeavesTheOthersAlone) {
    Show("");
    ModuleView& second = Show("");
    gameFlow.ReplaceGameState(GameState::SignIn);
    EXPECT_THAT(HeardBy(second), ElementsAre("gone", "SignIn"));
    // One complaint for each of the two views: the first one's exception didn't keep the second
    // from being called.
    EXPECT_EQ(complaints.size(), 2u);
    gameFlow.ReplaceGameState(GameState::Lobby);
    EXPECT_THAT(HeardBy(second), ElementsAre("Lobby"));
    // Another frame and another run have to get by without the destroyed views.
    Frame();
    feature.Execute();
}

TEST_F(DataGroupTest, FullscreenButtonShowsOneOfItsFaces) {
    const engine::SceneObject& button =
        Load("<View><FullscreenButtonView on='On' off='Off'/><Object name='On'/><Object name='Off'/></View>");
    // Exactly one face may be active, so the two flags are compared before the name of the shown
    // one is returned.
    const auto shownFace = [&] {
        feature.Execute();
        const bool isOn = button.Find("On")->activeSelf();
        EXPECT_NE(isOn, button.Find("Off")->activeSelf());
        return isOn ? "On" : "Off";
    };
    // The lambda returns a plain character pointer; against a std::string the text is compared,
    // not the address.
    EXPECT_EQ(shownFace(), std::string("Off"));
    gameFlow.isFullscreenModeEnabled(true);
    EXPECT_EQ(shownFace(), std::string("On"));
    gameFlow.isFullscreenModeEnabled(false);
    EXPECT_EQ(shownFace(), std::string("Off"));
}

}  // namespace game
