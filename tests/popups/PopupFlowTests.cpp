/*
 * Drives popups frame by frame, from a request in the popup context to a view on the screen.
 * OpenPopup() and ClosePopup() only change requests; Step() lets the systems choose what to show
 * and the views animate in and out, so a result is visible some frames later. Begin() loads the
 * views that are there from the start, and others have to come as bundles, which BundleLoader
 * holds back until a test answers. IsShowingNow() tells what the systems have decided, OnScreen()
 * what the views really do.
 */
#include "PackBundles.h"
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/Views.h"
#include "engine/assets/AssetBundle.h"
#include "engine/platform/Files.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/MatchPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "popups/views/PopupsManager.h"
#include "resources/IAssetBundleLoader.h"
#include "ui/input/ButtonInput.h"
#include "util/Format.h"

namespace game {

FeatureRules TimersFeature, NecessaryPopupsFeature, PopupFeature, ViewFeature, CleanupFeature;

using testing::ElementsAre;
using testing::IsEmpty;

// One class serves for every popup: which one it is comes from the alias attribute of its layout.
class TestPopup final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return _alias; }

private:
    PopupAlias _alias = GamePopup::Any;
};

// Ties the tag and the attribute used in the layouts to the class; without it the layouts couldn't
// create the view.
const engine::ComponentClass TestPopup::type =
    engine::Describe<TestPopup>("TestPopup", {{"alias", &TestPopup::_alias}}, {}, &PopupView::type);

/// Bundles come when the test says so.
class BundleLoader final : public IAssetBundleLoader {
public:
    engine::Observable<bool> WhenManifestLoaded() const override { return engine::rx::Just(true); }
    const std::vector<std::string>& ManifestBundlesNames() const override { return names; }
    engine::Observable<engine::AssetBundlePtr> LoadFromBundleName(const std::string& bundleName,
                                                                  const std::function<void(float)>&) override {
        loading.push_back(bundleName);
        // Each load starts a new Subject in place of the old one. A test must therefore wait until
        // the load has been asked for before it calls Next() or Fail(), or its answer goes to a
        // Subject nobody listens to.
        return bundles[bundleName] = {};
    }
    void UnloadFromBundleName(const std::string& bundleName) override { unloaded.push_back(bundleName); }

    std::vector<std::string> names, loading, unloaded;
    std::map<std::string, engine::Subject<engine::AssetBundlePtr>> bundles;
};

class PopupFlowTests : public Views {
protected:
    PopupFlowTests() {
        // The contexts are shared by the whole process, so they are emptied before and after each
        // test.
        contexts.Reset();
        contexts.dI().ReplaceAssetBundleLoaderHolder(&bundles);
        files["animators/popup.xml"] = engine::ReadFile("assets/animators/popup.xml").value_or("");
        // Each alias gets a layout with the parts the popups need: the animator, a dim image and a
        // panel with a button. Whether a view is there at once or comes later is up to Begin().
        for (const PopupAlias alias : ValuesOf<PopupAlias>())
            files["views/popups/" + ToText(alias) + ".xml"] =
                Format(R"(<View animator="popup"><TestPopup alias="{0}"/><Image name="Dim"/>
                          <Object name="Panel"><CanvasGroup/><ButtonInput/></Object></View>)",
                       alias);
        for (FeatureRules* feature : {TimersFeature, NecessaryPopupsFeature, PopupFeature, ViewFeature, CleanupFeature})
            systems.Add(feature, contexts);
    }
    ~PopupFlowTests() override {
        stage.EndFrame();
        contexts.Reset();
    }

    /// These popups are there from the start.
    void Begin(const std::string& popups) {
        // Sets manager, which OnScreen() reads, so this has to come first in a test that looks at
        // the screen.
        manager =
            Load("<View><Canvas/><PopupsManager popups=\"" + popups + "\"/></View>").GetComponent<PopupsManager>();
    }

    void Step(int frames = 1) {
        while (frames-- > 0) {
            stage.BeginFrame();
            // The hooks of the views run before the systems, so what the systems decide in this
            // frame reaches the views in the next one.
            stage.RunHooks();
            stage.RunAnimators();
            // A frame counts as a tenth of a second: Step(10) is one second for timers. It has to
            // be set before the systems run.
            contexts.gameFlow().ReplaceGameDeltaTime(.1f, .1f);
            systems.Execute();
            systems.Cleanup();
            stage.RunLateHooks();
            stage.EndFrame();
        }
    }

    std::vector<PopupAlias> OnScreen() {
        std::vector<PopupAlias> aliases;
        // Hidden views are left out, and the order is that of the object tree. Expectations
        // therefore list popups by layer and not by the order in which they were opened.
        for (const TestPopup* view : manager->object().GetComponentsInChildren<TestPopup>())
            aliases.push_back(view->GetPopupAlias());
        return aliases;
    }

    engine::AssetBundlePtr BundleWith(PopupAlias alias) {
        engine::WriteFile(folder / "assets/art/index.tsv", "");
        engine::WriteFile(folder / ("assets/views/popups/" + ToText(alias) + ".xml"), "");
        // The doubled braces become single ones, so for Store the script returns {'x': {'view':
        // 'views/popups/Store'}}. The bundle is always called "x", and the file read below has
        // that name.
        PackBundles(folder, Format("def bundles(): return {{'x': {{'view': 'views/popups/{0}'}}}}", alias), "packed");
        return std::make_shared<engine::AssetBundle>("x", *engine::ReadFile(folder / "packed/x"));
    }

    Contexts& contexts = Contexts::sharedInstance();
    // Taken from contexts, which therefore has to be declared above it.
    PopupContext& popups = contexts.popup();
    BundleLoader bundles;
    ecs::Feature systems;
    TemporaryFolder folder;
    PopupsManager* manager = nullptr;
};

TEST_F(PopupFlowTests, EachLayerShowsOnePopupAndTheMostImportantOneFirst) {
    Begin("Store, PurchaseResult, OutOfCoins, Settings");
    for (const PopupAlias alias :
         {EconomyPopup::Store, EconomyPopup::PurchaseResult, EconomyPopup::OutOfCoins, PlatformPopup::Settings})
        OpenPopup(popups, alias);
    Step();
    // It was opened after Store and wins by importance. Settings has a layer of its own and shows
    // at the same time.
    EXPECT_TRUE(IsShowingNow(popups, EconomyPopup::PurchaseResult));
    EXPECT_THAT(OnScreen(), IsEmpty()) << "views hear of it a frame later";
    Step(10);
    EXPECT_THAT(OnScreen(), ElementsAre(PlatformPopup::Settings, EconomyPopup::PurchaseResult));

    // Marked while it still waits; the last part of the test checks that the mark is gone once it
    // has been shown.
    GetPopupEntity(popups, EconomyPopup::Store)->isPopupUpdated(true);
    ClosePopup(popups, EconomyPopup::PurchaseResult);
    Step(2);
    // The request goes at once, but its layer stays taken until the view has finished its way out,
    // so the next popup must wait although nothing seems to be in its way.
    EXPECT_FALSE(GetPopupEntity(popups, EconomyPopup::PurchaseResult));
    EXPECT_FALSE(IsShowingNow(popups, EconomyPopup::OutOfCoins)) << "the first one is still on its way out";
    Step(10);
    EXPECT_THAT(OnScreen(), ElementsAre(PlatformPopup::Settings, EconomyPopup::OutOfCoins));
    ClosePopup(popups, EconomyPopup::OutOfCoins);
    Step(10);
    EXPECT_THAT(OnScreen(), ElementsAre(PlatformPopup::Settings, EconomyPopup::Store));
    EXPECT_FALSE(GetPopupEntity(popups, EconomyPopup::Store)->isPopupUpdated()) << "it can change again";
    EXPECT_EQ(popups.prevPopup().PopupAlias, EconomyPopup::OutOfCoins);
}

TEST_F(PopupFlowTests, AQuestionWithAClockIsAlwaysInFront) {
    Begin("OutOfCoins, PurchaseResult, DoubleOffer");
    OpenPopup(popups, EconomyPopup::OutOfCoins);
    // Enough frames to bring the first popup fully onto the screen before the others are asked
    // for.
    Step(8);
    OpenPopup(popups, EconomyPopup::PurchaseResult);
    OpenPopup(popups, MatchPopup::DoubleOffer);
    Step(16);
    // The popup that was already showing has to make way too, not just the one that waits.
    EXPECT_THAT(OnScreen(), ElementsAre(MatchPopup::DoubleOffer));
    ClosePopup(popups, MatchPopup::DoubleOffer);
    Step(16);
    // OutOfCoins was there first, but the more important popup gets the free place.
    EXPECT_THAT(OnScreen(), ElementsAre(EconomyPopup::PurchaseResult));
}

TEST_F(PopupFlowTests, PopupClosedBeforeItsTurnNeverShows) {
    Begin("Store, Settings");
    OpenPopup(popups, PlatformPopup::Settings);
    // Both happen before the first frame, so the systems see just the outcome. The one request
    // left at the end is that of Store.
    ClosePopup(popups, PlatformPopup::Settings);
    OpenPopup(popups, EconomyPopup::Store);
    Step(5);
    EXPECT_THAT(OnScreen(), ElementsAre(EconomyPopup::Store));
    EXPECT_EQ(popups.GetGroup(PopupMatcher::PopupRequest()).count(), 1u);
}

TEST_F(PopupFlowTests, NoticeGoesAfterASecondAndLeavesTheNextOneItsTime) {
    Begin("Generic");
    OpenPopup(popups, GamePopup::Generic);
    Step(8);
    // After 0.8 seconds the first notice is closed and a second one is asked for in the same
    // frame.
    ClosePopup(popups, GamePopup::Generic);
    OpenPopup(popups, GamePopup::Generic);
    Step(12);
    // 1.2 seconds have passed since the second request, more than a notice lasts, and it still
    // shows: its time begins when it appears and not when it is asked for. Ten frames later it is
    // gone.
    EXPECT_TRUE(IsShowingNow(popups, GamePopup::Generic));
    Step(10);
    EXPECT_FALSE(GetPopupEntity(popups, GamePopup::Generic));
}

TEST_F(PopupFlowTests, NewsLeaveThePlayerInPeace) {
    Begin("QuestProgress, VaultProgress, Settings, ConnectionLost");
    OpenPopup(popups, PlatformPopup::Settings);
    OpenPopup(popups, ProgressionPopup::QuestProgress);
    Step(5);
    // News wait for as long as the player has another popup open, even though they are on
    // different layers.
    EXPECT_THAT(OnScreen(), ElementsAre(PlatformPopup::Settings));
    ClosePopup(popups, PlatformPopup::Settings);
    Step(8);
    EXPECT_THAT(OnScreen(), ElementsAre(ProgressionPopup::QuestProgress));

    OpenPopup(popups, EconomyPopup::VaultProgress);
    OpenPopup(popups, PlatformPopup::ConnectionLost);
    Step(8);
    EXPECT_THAT(OnScreen(), ElementsAre(PlatformPopup::ConnectionLost)) << "though it has the same layer";
    // Held back and not lost: its request is still there.
    EXPECT_TRUE(IsPending(popups, EconomyPopup::VaultProgress));
}

TEST_F(PopupFlowTests, NothingElseIsToldBeforeThePrizeThatTheResultWaitsFor) {
    Begin("VaultProgress, AchievementProgress, EndGameYouWon");
    contexts.gameFlow().ReplaceGameState(GameState::Gameplay);
    // In this step of the end of a match the achievement is what the flow waits for. VaultProgress
    // stays back even with an empty screen, since it would delay that popup.
    contexts.gameplay().ReplaceEndMatchFlow(EndMatchState::ShowAchievedItem);
    OpenPopup(popups, EconomyPopup::VaultProgress);
    Step(8);
    EXPECT_THAT(OnScreen(), IsEmpty());
    OpenPopup(popups, ProgressionPopup::AchievementProgress);
    Step(8);
    EXPECT_THAT(OnScreen(), ElementsAre(ProgressionPopup::AchievementProgress));
}

TEST_F(PopupFlowTests, PopupMovesToTheLayerItWasAskedForOn) {
    Begin("Resign");
    // The popup is still hidden, so hidden views have to be included. The reference stays good,
    // because the view is moved between layers and not made anew.
    const TestPopup& view = *manager->object().GetComponentInChildren<TestPopup>(true);
    OpenPopup(popups, MatchPopup::Resign, {}, PopupLayer::Generic);
    Step(8);
    EXPECT_EQ(view.object().parent()->name(), "Generic");
    ClosePopup(popups, MatchPopup::Resign);
    Step(8);
    // The layer was meant for that one request, so the view returns to its usual place.
    EXPECT_EQ(view.object().parent()->name(), "DefaultPopup");
}

TEST_F(PopupFlowTests, MissingViewComesFromItsBundleBehindTheWaitingPopup) {
    Begin("Waiting");
    // The first name also ends in "store_mobile", so a search for the ending alone would load the
    // wrong bundle.
    bundles.names = {"popups/virtualitemsstore_mobile", "popups/store_mobile"};
    OpenPopup(popups, EconomyPopup::Store);
    Step(5);
    EXPECT_THAT(bundles.loading, ElementsAre("popups/store_mobile"));
    // While the bundle is on its way the player sees the waiting popup, which leaves once the view
    // is there.
    EXPECT_THAT(OnScreen(), ElementsAre(GamePopup::Waiting));
    bundles.bundles["popups/store_mobile"].Next(BundleWith(EconomyPopup::Store));
    Step(12);
    EXPECT_THAT(OnScreen(), ElementsAre(EconomyPopup::Store));
}

TEST_F(PopupFlowTests, PopupThatCannotBeLoadedLetsThePlayerGoOn) {
    Begin("Waiting");
    const PopupEntity& missing = *OpenPopup(popups, PlatformPopup::Settings);
    // Stops at the frame in which the request is given up, at most nine frames on, because the
    // entity is removed soon after and missing can't be read then.
    for (int frames = 0; frames < 9 && missing.popupRequest().Show; ++frames) Step();
    EXPECT_TRUE(missing.isPopupClosedByCloseButtonClick()) << "so that what waits for it is given up";
    Step(12);
    EXPECT_THAT(OnScreen(), IsEmpty()) << "there is no such bundle";
    EXPECT_FALSE(GetPopupEntity(popups, GamePopup::Any));

    bundles.names = {"popups/settings_mobile"};
    OpenPopup(popups, PlatformPopup::Settings);
    Step(5);
    // Now the bundle exists but can't be fetched, which has to end the same way: no request
    // remains, not even that of the waiting popup.
    bundles.bundles["popups/settings_mobile"].Fail(std::make_exception_ptr(std::runtime_error("offline")));
    Step(12);
    EXPECT_FALSE(GetPopupEntity(popups, GamePopup::Any));
    OpenPopup(popups, PlatformPopup::Settings);
    Step();
    // The first request had no bundle to load, so the two are the failed load and the new one: a
    // failure isn't remembered.
    EXPECT_EQ(bundles.loading.size(), 2u) << "it tries again";
}

TEST_F(PopupFlowTests, ViewThatIsOfNoMoreUseGoesWhenItIsOffTheScreen) {
    Begin("Waiting");
    bundles.names = {"popups/matching_mobile"};
    const auto arrive = [&] { bundles.bundles["popups/matching_mobile"].Next(BundleWith(MultiplayerPopup::Matching)); };
    OpenPopup(popups, MultiplayerPopup::Matching);
    // The load has to be under way before arrive() can answer it.
    Step(2);
    arrive();
    Step(12);

    // Wanted again while it goes.
    ClosePopup(popups, MultiplayerPopup::Matching);
    Step(2);
    // Two frames after closing, the view is still animating out. Asking for it now must not let
    // the end of that animation take away the popup that is wanted again.
    OpenPopup(popups, MultiplayerPopup::Matching);
    Step(2);
    arrive();
    Step(12);
    EXPECT_THAT(OnScreen(), ElementsAre(MultiplayerPopup::Matching));

    ClosePopup(popups, MultiplayerPopup::Matching);
    Step(12);
    // Two closings but one entry: a popup that is wanted again in time keeps its bundle.
    EXPECT_THAT(bundles.unloaded, ElementsAre("popups/matching_mobile"));
    // Hidden views count here, so the view itself must be gone and not merely switched off.
    EXPECT_EQ(manager->object().GetComponentsInChildren<TestPopup>(true).size(), 1u) << "only the waiting popup";
    EXPECT_EQ(popups.count(), 1u) << "what is left is PrevPopup";
}

TEST_F(PopupFlowTests, MatchWaitsForItsPopupsButNotForever) {
    Begin("Waiting, QuestProgress");
    bundles.names = {"popups/vaultprogress_mobile"};
    // One of each kind: the first view is already loaded, the second has a bundle, and the third
    // has none and must not hold up the match.
    contexts.gameResources().ReplaceGameplayNecessariesPopups(
        {ProgressionPopup::QuestProgress, EconomyPopup::VaultProgress, ProgressionPopup::TimedQuestProgress});
    contexts.gameplay().ReplaceStartMatchFlow(StartMatchState::LoadResources);
    const auto ready = contexts.gameplay().GetGroup(GameplayMatcher::ReadyToNextStepOfStartMatchFlow());
    Step(5);
    EXPECT_EQ(ready.count(), 0u);
    // These are loaded ahead of need, so no waiting popup covers the screen.
    EXPECT_THAT(OnScreen(), IsEmpty());
    bundles.bundles["popups/vaultprogress_mobile"].Next(BundleWith(EconomyPopup::VaultProgress));
    Step(5);
    EXPECT_EQ(ready.count(), 1u) << "one has come, one has no bundle";
}

TEST_F(PopupFlowTests, ButtonsAreWhatTheyWereAfterEveryAnimation) {
    Begin("Settings");
    TestPopup& view = *manager->object().GetComponentInChildren<TestPopup>(true);
    ButtonInput& button = *view.object().GetComponentInChildren<ButtonInput>(true);
    view.SetInteractAvailability(false);
    // Switching off twice must not store the switched-off state as the one to return to; a single
    // switch on is enough.
    view.SetInteractAvailability(false);
    EXPECT_FALSE(button.Interactable);
    view.SetInteractAvailability(true);
    EXPECT_TRUE(button.Interactable);

    // The block is lifted in the middle of the animation. The button has to stay off until the
    // animation ends, and must then come back as it was before the block.
    button.Block(false);
    view.SetInteractAvailability(false);
    button.Unblock();
    EXPECT_FALSE(button.Interactable);
    view.SetInteractAvailability(true);
    EXPECT_TRUE(button.Interactable) << "it was blocked when the animation began";

    button.SetInteractable(false);
    view.SetInteractAvailability(false);
    // A change made during the animation replaces the state remembered at its start, which was
    // off.
    button.SetInteractable(true);
    view.SetInteractAvailability(true);
    EXPECT_TRUE(button.Interactable) << "the popup switched it on meanwhile";
}

TEST(PopupsManagerTest, TakesTheBundleThatSuitsTheScreen) {
    using enum AssetConfigurationType;
    const std::vector<std::string> names{"popups/store_web", "popups/store_mobile", "popups/store_widemobile"};
    // The wide bundle is taken when the screen allows it and there is one. Tablets have none here
    // and get the mobile one, and a wide web screen falls back to the plain web one.
    const std::pair<AssetConfigurationType, std::string> cases[] = {{Mobile, names[1]},
                                                                    {Mobile | WideMobile, names[2]},
                                                                    {Tablet | WideTablet, names[1]},
                                                                    {Web | WideWeb, names[0]}};
    for (const auto& [design, name] : cases) EXPECT_EQ(PopupsManager::GetBundleNameForPlatform(design, names), name);
    // The web doesn't fall back to a mobile bundle: an empty name means that there is nothing to
    // load.
    EXPECT_EQ(PopupsManager::GetBundleNameForPlatform(Web, {names[1]}), "");
}

}  // namespace game
