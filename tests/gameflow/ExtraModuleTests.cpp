/*
 * Checks the way from the lobby into an extra module and back, with the preloader covering the
 * change. Going in needs the refresh answered first and the scene changed second; going out needs
 * the same two in reverse. The fixture holds back both, so a test can stop at any point between
 * them and look at the game state, the cover and the number of refreshes. It also plays the part
 * of the views, which would otherwise report that the preloader is up.
 */
#include "gameflow/ExtraModules.h"

#include "contexts/View.h"
#include "gameflow/GameFlow.h"
#include "popups/GamePopup.h"

namespace game {

FeatureRules ExtraModuleTransitionFeature;

/// Scenes come and go when the test says so.
struct SlowScenes : ISceneManager {
    // Loading and unloading hand out the same subject, so one Next answers whichever of them is
    // being waited for.
    engine::Observable<SceneRef> LoadSceneAsync(const std::string&, engine::SceneLoadMode) override { return changed; }
    engine::Observable<SceneRef> UnloadSceneAsync(const SceneRef&) override { return changed; }

    engine::Subject<SceneRef> changed;
};

class ExtraModuleTests : public GameFlowTests {
protected:
    ExtraModuleTests() {
        contexts.dI().ReplaceSceneManagerHolder(&slowScenes);
        OnModuleRefresh(systems, "Refresh", gameFlow, ExtraModule::LuckyHeist, [this] { ++refreshes; });
        systems.Add(ExtraModuleTransitionFeature, contexts);
        systems.Initialize();
        Enter(GameState::Lobby);
    }

    bool Go() { return EnterModule(gameFlow, ExtraModule::LuckyHeist); }
    void Leave() { LeaveModule(gameFlow, ExtraModule::LuckyHeist); }

    // No view runs here, so the popup is marked as showing and the screen as blurred by hand. The
    // first Step lets the systems ask for the preloader; without it there may be no entity to
    // mark.
    void ShowPreloader() {
        Step();
        GetPopupEntity(contexts.popup(), GamePopup::Preloader)->isPopupShowing(true);
        contexts.view().isBlured(true);
        Step(.3);
    }
    // With false the refresh ends without success, which must not lead into the module.
    void Answer(bool isAnswered = true) {
        EndModuleRefresh(contexts, ExtraModule::LuckyHeist, isAnswered);
        Step(.3);
    }
    void ChangeScene() {
        slowScenes.changed.Next({});
        Step(.5);
    }
    bool IsCovered() { return IsOpen(GamePopup::Preloader); }

    SlowScenes slowScenes;
    int refreshes = 0;
};

TEST_F(ExtraModuleTests, LeadsInAndOutAgain) {
    EXPECT_TRUE(Go());
    EXPECT_FALSE(Go()) << "a second tap";
    // While one module is being entered, another one is refused as well.
    EXPECT_FALSE(EnterModule(gameFlow, ExtraModule::TreasurePortal));
    ShowPreloader();
    EXPECT_EQ(refreshes, 1);
    Answer();
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby));
    ChangeScene();
    EXPECT_TRUE(IsIn(gameFlow, GameState::LuckyHeist));
    EXPECT_FALSE(IsCovered());
    EXPECT_FALSE(Go()) << "not from the lobby";

    Leave();
    ShowPreloader();
    // Leaving again on the way out must not start a second exit: the refresh count goes from 1 to
    // 2 and no further.
    Leave();
    ChangeScene();
    EXPECT_EQ(refreshes, 2);
    EXPECT_TRUE(IsIn(gameFlow, GameState::LuckyHeist));
    Answer();
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby));
    EXPECT_FALSE(IsCovered());
    EXPECT_TRUE(Go());
}

TEST_F(ExtraModuleTests, ExitIsRememberedOnTheWayIn) {
    Go();
    Leave();
    ShowPreloader();
    Answer();
    // The first change ends the loading. The exit asked for earlier then follows under the same
    // cover, so the second change ends the unloading.
    ChangeScene();
    EXPECT_TRUE(IsCovered()) << "the module isn't shown for a moment";
    ChangeScene();
    Answer();
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby));
    EXPECT_FALSE(IsCovered());
}

TEST_F(ExtraModuleTests, WaitingInVainLeadsToTheLobby) {
    // Four places to get stuck: before the preloader shows, before the refresh is answered, after
    // a refused refresh, and before the scene has loaded.
    const std::function<void()> stuckAt[] = {
        [] {},
        [&] { ShowPreloader(); },
        [&] {
            ShowPreloader();
            Answer(false);
        },
        [&] {
            ShowPreloader();
            Answer();
        },
    };
    for (const auto& goAsFarAsPossible : stuckAt) {
        ASSERT_TRUE(Go());
        goAsFarAsPossible();
        Step(16);
        EXPECT_FALSE(IsCovered());
        EXPECT_TRUE(IsOpen(GamePopup::InfoModalPopup));
        // The rounds share one fixture, so the message and the blur are removed before the next
        // Go.
        ClosePopup(contexts.popup(), GamePopup::InfoModalPopup);
        GetPopupEntity(contexts.popup(), GamePopup::InfoModalPopup)->Destroy();
        contexts.view().isBlured(false);
    }
    Go();
    ShowPreloader();
    Answer();
    ChangeScene();
    Leave();
    // On the way out neither the scene nor the refresh answers, and the player must still reach
    // the lobby.
    Step(50);
    EXPECT_TRUE(IsIn(gameFlow, GameState::Lobby)) << "whatever doesn't answer";
    EXPECT_FALSE(IsCovered());
}

}  // namespace game
