/*
 * Checks that a view bound to entities through a table keeps copies of their components and hears
 * of changes. ProbeView notes each handler call in heard; a test changes the game flow context,
 * and Frame runs the systems and returns what the view heard. Copies are filled when the view is
 * enabled, while handlers are called as the systems run.
 */
#include "app/BoundView.h"

#include <gmock/gmock.h>

#include "app/ViewFeature.h"
#include "contexts/GameFlow.h"
#include "ecs/Systems.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace game {

using testing::ElementsAre;

/// Shows whether there is a game state, and the rewards whose title is its id.
class ProbeView final : public BoundView<ProbeView> {
public:
    static const engine::ComponentClass type;
    static const ViewData data;

    DataGroup<GameFlowEntity, GameStateComponent> State;
    DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> Fullscreen;
    DataGroup<GameFlowEntity, ExtraModuleTargetScene> Scene;
    std::vector<std::string> heard;

    void UpdatedState() { heard.push_back(State ? "state" : "no state"); }
    void UpdatedFullscreen() { heard.push_back(Fullscreen ? "full" : "window"); }
    void UpdatedScene() { heard.push_back(Scene->Name); }
};

const engine::ComponentClass ProbeView::type =
    engine::Describe<ProbeView>("ProbeView", {}, {}, &ReactiveViewBase::type);
// A row without an event follows additions only, as State does. The Scene row also has a filter,
// which lets a view take only the entity whose name is its ViewId.
const ViewData ProbeView::data = Bind<ProbeView>(
    "ProbeView", {{&ProbeView::State, &ProbeView::UpdatedState},
                  {&ProbeView::Fullscreen, &ProbeView::UpdatedFullscreen, ecs::GroupEvent::AddedOrRemoved},
                  {&ProbeView::Scene, &ProbeView::UpdatedScene, ecs::GroupEvent::Added,
                   [](const auto& candidate, const std::string& viewId) { return candidate->Name == viewId; }}});

struct BoundViewTest : testing::Test {
    // Initialize comes last, when the systems of both kinds have been added.
    BoundViewTest() {
        systems.Add<ViewFeature>(contexts);
        DynamicFeature::AddAll(systems, contexts);
        systems.Initialize();
    }
    // The contexts are shared by the whole program, so what a test leaves would show up in the
    // next.
    ~BoundViewTest() { contexts.Reset(); }

    ProbeView& Show() { return engine::SceneObject::Create("Probe").AddComponent<ProbeView>(); }
    std::vector<std::string> Frame(ProbeView& view) {
        // Drops what was heard earlier, so the result belongs to this frame. Other views run in it
        // too, but their lists aren't cleared.
        view.heard.clear();
        systems.Execute();
        systems.Cleanup();
        return view.heard;
    }

    engine::Stage stage{engine::Clock(1 / 60.)};
    Contexts& contexts = Contexts::sharedInstance();
    GameFlowContext& gameFlow = contexts.gameFlow();
    ecs::Feature systems;
};

TEST_F(BoundViewTest, KeepsItsCopiesUpToDateWhileItIsEnabled) {
    gameFlow.isFullscreenModeEnabled(true);
    ProbeView& view = Show();
    EXPECT_TRUE(view.Fullscreen) << "what was there before is there at once";
    Frame(view);

    gameFlow.isFullscreenModeEnabled(false);
    gameFlow.ReplaceGameState(GameState::Lobby);
    // The handlers come in the order of the table, not of the changes: fullscreen ended before the
    // state was set.
    EXPECT_THAT(Frame(view), ElementsAre("state", "window"));
    gameFlow.RemoveGameState();
    EXPECT_THAT(Frame(view), ElementsAre());
    EXPECT_TRUE(view.State) << "only additions are followed";

    view.object().SetActive(false);
    Frame(view);
    gameFlow.isFullscreenModeEnabled(true);
    EXPECT_THAT(Frame(view), ElementsAre());
    view.object().SetActive(true);
    // No frame has run since the view was switched on, so enabling alone refreshes the copies. It
    // also clears State, whose removal had gone unnoticed before.
    EXPECT_TRUE(view.Fullscreen) << "what it missed is there when it shows again";
    EXPECT_FALSE(view.State);
}

TEST_F(BoundViewTest, FilterDecidesWhichViewGetsWhat) {
    ProbeView &heist = Show(), &portal = Show();
    // The ids are set after the views are created, so the filter has to read them when an entity
    // comes.
    heist.ViewId = "Heist";
    portal.ViewId = "Portal";
    Frame(heist);
    gameFlow.CreateEntity().AddExtraModuleTargetScene("Heist");
    EXPECT_THAT(Frame(heist), ElementsAre("Heist"));
    // This list was never cleared, so it speaks for both frames.
    EXPECT_THAT(portal.heard, ElementsAre());
}

}  // namespace game
