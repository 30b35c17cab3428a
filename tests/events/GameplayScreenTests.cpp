/*
 * Plays the treasure portal's screen from entry to exit, with buttons found by object name and a
 * mock service as the server. The fixture loads the view, joins it to the service through a
 * FeatureConfiguration and gathers the exit reasons. Answers and animations advance with Frames,
 * ten to a second, so a test clicks, lets frames pass and then looks. The service outlives a
 * visit: levels, pickaxes and flags carry over into the next unless the test sets them again.
 */
#include "events/treasure_portal/module/GameplayScreen.h"

#include "backend/records/Json.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Stepped.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "events/MockService.h"
#include "resources/Sounds.h"
#include "ui/widgets/UIView_Tooltip.h"

namespace game::treasureportal {

using testing::ElementsAre;

/// A level of a staff and one more tile, then a single cup.
constexpr char configuration[] = R"({"duration": 100, "critical_duration": 10, "collected_items": 6,
    "total_levels_amount": 2, "theme": "vale", "rewards": [
        {"rewards": [{"amount": 500, "type": 0}, {"amount": 3, "type": 1}]}, {"rewards": [{"amount": 900, "type": 0}]}]})";
// Tiles 0 and 1 hide the find and tile 2 hides nothing, so digging at 2 costs a pickaxe without
// bringing the level closer to its end.
constexpr char firstLevel[] = R"({"level": 1, "theme": "vale", "grid_size": {"width": 3, "height": 1},
    "tiles": [{"hits_left": 1}, {"hits_left": 1}, {"hits_left": 1}], "elements": [{"points": [{"x": 0}, {"x": 1}]}]})";
constexpr char lastLevel[] = R"({"level": 2, "theme": "vale", "grid_size": {"width": 1, "height": 1},
    "tiles": [{"hits_left": 1}], "elements": [{"points": [{}]}]})";

class GameplayScreenTests : public Stepped {
protected:
    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
        engine::SoundClip::AddFolder("assets/sounds");
    }

    GameplayScreenTests() {
        Contexts::sharedInstance().dI().ReplaceSoundManagerHolder(&sounds);
        service.Configuration = ReadJson<TreasurePortalConfigurationResponse>(configuration);
        BuryTreasures();
    }
    // The view was given the portal and the contexts the sounds, both members of this fixture, so
    // screen and contexts are cleared before the members go. A test has to have called Enter,
    // because screen is used here unchecked.
    ~GameplayScreenTests() override {
        screen->DestroyNow();
        Contexts::sharedInstance().Reset();
    }

    // Digging changes the service's levels in place and removes finished ones; this puts both back
    // untouched. The pickaxes stay as they are.
    void BuryTreasures() {
        service.Levels.clear();
        for (const char* level : {firstLevel, lastLevel})
            service.Levels.push_back(ReadJson<TreasurePortalLevelConfigurationResponse>(level));
    }
    void Enter() {
        // The old view goes before emplace destroys the portal it was given.
        if (screen) screen->DestroyNow();
        screen = engine::LoadView("gallery/Dig").Child(0);
        auto& view = *screen->GetComponent<GameplayScreen>();
        portal.emplace(service, [&](MinigameExitReason reason) {
            exits.push_back(reason);
            view.enabled(false);
        });
        portal->Initialize([&] { view.Init(*portal); });
        // Long enough for the first answer: a Delay of 1 makes 12 frames. Delay has to be set
        // before Enter to count here.
        Frames(2 + static_cast<int>(service.Delay * 10));
    }
    engine::Button& ButtonOf(const std::string& name) {
        return *screen->Find(name)->GetComponentInChildren<engine::Button>(true);
    }
    engine::Button& Tile(int x) { return ButtonOf("tile_(" + std::to_string(x) + ",0)"); }
    bool IsShown(const std::string& name) { return screen->Find(name)->activeInHierarchy(); }

    SoundsHeard sounds;
    MockService service;
    engine::Ref<engine::SceneObject> screen;
    std::optional<FeatureConfiguration> portal;
    std::vector<MinigameExitReason> exits;
};

TEST_F(GameplayScreenTests, TheGroundWaitsForEachAnswer) {
    service.Delay = 1;
    Enter();
    Tile(0).Click();
    Tile(1).Click();
    // The pickaxe is spent at the click, ahead of the answer: 6 becomes 5, and the second click is
    // dropped instead of making it 4.
    EXPECT_EQ(portal->PlayerResourcesLeft(), 5) << "one at a time";
    Frames(5);
    EXPECT_FALSE(Tile(1).isInteractable());
    EXPECT_TRUE(IsShown("Buffering"));
    Frames(6);
    EXPECT_TRUE(Tile(1).isInteractable());
    EXPECT_FALSE(Tile(0).isInteractable()) << "it is open";
    EXPECT_FALSE(IsShown("Buffering"));
}

TEST_F(GameplayScreenTests, WithTheLastPickaxeTheGroundSleeps) {
    service.Configuration.CollectedItems = 1;
    Enter();
    // Tile 2 leaves the level unfinished, so it is the lack of pickaxes that puts the ground to
    // sleep, not a win.
    Tile(2).Click();
    Frames(5);
    EXPECT_EQ(screen->Find("Pickaxes/Count")->GetComponent<engine::Text>()->text(), "0");
    EXPECT_FALSE(Tile(0).isInteractable());
    EXPECT_TRUE(ButtonOf("ExitButton").isInteractable());
    EXPECT_THAT(exits, ElementsAre());

    const auto isTold = [&] { return !screen->Find("Pickaxes")->GetComponentsInChildren<UIView_Tooltip>().empty(); };
    EXPECT_TRUE(isTold());
    Frames(60);
    EXPECT_FALSE(isTold());
    ButtonOf("BareGround").Click();
    EXPECT_TRUE(isTold()) << "whoever taps again";
}

TEST_F(GameplayScreenTests, WhoLeavesWhileTheArchOpensGetsThePrizeFirst) {
    // With no delay the answer to the second dig is in before the exit button is clicked; with one
    // second it is still on its way, as 3 frames of 10 have passed.
    for (const double delay : {0., 1.}) {
        SCOPED_TRACE(delay);
        service.Delay = delay;
        BuryTreasures();
        Enter();
        Tile(0).Click();
        Frames(15);
        Tile(1).Click();
        Frames(3);
        ButtonOf("ExitButton").Click();
        Frames(12);
        EXPECT_THAT(exits, ElementsAre());
        ButtonOf("Panels/WinModal/Panel/Confirm").Click();
        Frames(25);
        EXPECT_THAT(std::exchange(exits, {}), ElementsAre(MinigameExitReason::PlayerDecision));
    }
}

TEST_F(GameplayScreenTests, AVisitEndsOnceHoweverMuchWouldEndIt) {
    const struct {
        MinigameExitReason reason;
        std::function<void()> happens;
    } cases[] = {
        {MinigameExitReason::PlayerDecision, [&] { ButtonOf("ExitButton").Click(); }},
        {MinigameExitReason::ServerTimeout,
         [&] {
             // The mock would answer after 20 seconds; the screen gives up between 50 and 54
             // frames. The late answer then falls into the 1100 frames below and must not end the
             // visit again.
             service.Delay = 20;
             Tile(0).Click();
             Frames(50);
             EXPECT_THAT(exits, ElementsAre()) << "it may still come";
             Frames(4);
         }},
        {MinigameExitReason::TimeOver, [&] { Frames(1000); }},
        {MinigameExitReason::PlayerDecision,
         [&] {
             for (const int x : {0, 1}) service.Levels[0].GridData[x] = {0, PositionState::Opened};
             Enter();  // all is found, and nothing follows
             ButtonOf("ExitButton").Click();
         }},
    };
    for (const auto& [reason, happens] : cases) {
        SCOPED_TRACE(ToText(reason));
        service.Delay = 0;
        Enter();
        happens();
        EXPECT_THAT(std::exchange(exits, {}), ElementsAre(reason));
        // These 110 seconds outlast the duration of 100, so the end of the event also passes after
        // the visit is over.
        Frames(1100);
        ButtonOf("ExitButton").Click();
        EXPECT_FALSE(Tile(2).isInteractable());
        EXPECT_THAT(exits, ElementsAre());
    }
}

TEST_F(GameplayScreenTests, WhoComesWithNothingDigsWithTheGift) {
    service.Configuration.ShowWelcome = true;
    service.Configuration.CollectedItems = 0;
    Enter();
    Frames(3);
    const auto shown = [&] { return screen->Find("Pickaxes/Count")->GetComponent<engine::Text>()->text(); };
    EXPECT_EQ(shown(), "0");
    ButtonOf("Panels/RewardPanel/Panel/Confirm").Click();
    Frames(25);
    EXPECT_EQ(shown(), "2");
    EXPECT_TRUE(Tile(0).isInteractable());
}

TEST_F(GameplayScreenTests, TheFirstDigShowsOnePlaceAfterTheOther) {
    // A tile already open at 2 means this is no first dig, so nothing is shown; a single pickaxe
    // is used up at place 0, so place 1 isn't shown.
    const struct {
        int pickaxes;
        TileType third;
        std::vector<int> shown;
    } cases[] = {{6, TileType::Interactable, {0, 1}}, {1, TileType::Interactable, {0}}, {6, TileType::Opened, {}}};
    for (const auto& [pickaxes, third, shown] : cases) {
        // Set again in each round, because the service clears the flag when it answers Initialize.
        service.Configuration.ShowTutorial = true;
        service.Configuration.CollectedItems = pickaxes;
        BuryTreasures();
        service.Levels[0].GridData[2] = {third == TileType::Opened ? 0 : 1, static_cast<PositionState>(third)};
        Enter();
        for (const int place : shown) {
            for (int x = 0; x < 3; ++x) {
                const auto* canvas = Tile(x).object().GetComponent<engine::Canvas>();
                EXPECT_EQ(canvas && canvas->overridesSorting(), x == place) << "in front of the dark";
            }
            EXPECT_FALSE(IsShown("Hud"));
            Tile(place).Click();
            Frames(2);
        }
        EXPECT_FALSE(IsShown("FirstDig"));
        EXPECT_TRUE(IsShown("Hud"));
    }
}

TEST_F(GameplayScreenTests, WhatWasWonCountsWhenItArrivesAndThenTheWayGoesOn) {
    const auto pickaxes = [&] { return screen->Find("Pickaxes/Count")->GetComponent<engine::Text>()->text(); };
    const auto collect = [&] {
        Frames(65);
        ButtonOf("Panels/WinModal/Panel/Confirm").Click();
        EXPECT_THAT(exits, ElementsAre());
    };
    Enter();
    Tile(0).Click();
    Frames(2);
    Tile(1).Click();
    Frames(2);
    // 6 less two digs is 4. The service has already added the 3 won, yet the count shows them
    // after collecting: 4 plus 3 is 7.
    EXPECT_EQ(pickaxes(), "4");
    collect();
    Frames(50);
    EXPECT_EQ(pickaxes(), "7");
    Tile(0).Click();
    collect();
    Frames(25);
    EXPECT_THAT(exits, ElementsAre(MinigameExitReason::FeatureCompleted));
}

}  // namespace game::treasureportal
