/*
 * Plays a small event of two levels through FeatureConfiguration, with MockService answering in
 * place of the server. The fixture reads the event and its levels from JSON, subscribes to the
 * portal's news and writes what happens into one list of short texts, so that tests can check both
 * content and order. Enter and Dig run two frames after their call, enough for an answer without
 * delay; tests that click directly look at the time before the answer. Told hands the list over
 * and empties it, so each check sees just what came since the last.
 */
#include "backend/records/Json.h"
#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalCollectWelcomeBonusResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "engine/Stepped.h"
#include "events/MockService.h"
#include "events/treasure_portal/module/FeatureConfiguration.h"

namespace game::treasureportal {

using testing::ElementsAre;
using testing::HasSubstr;

/// An event of two levels: a cup and a staff of two places, the second of them two hits deep; then a single cup.
constexpr char configuration[] = R"({"duration": 100, "critical_duration": 10, "collected_items": 6,
    "total_levels_amount": 2, "theme": "vale", "show_tutorial": true, "rewards": [
        {"rewards": [{"amount": 500, "type": 0}, {"amount": 3, "type": 1}]}, {"rewards": [{"amount": 900, "type": 0}]}]})";
// Tiles are listed row by row, so (x, y) is tile y * 3 + x: the boulder at index 2 is (2, 0), and
// the two hits at index 5 belong to (2, 1). Finding both treasures takes 1 + 1 + 2 = 4 hits.
constexpr char firstLevel[] = R"({"level": 1, "theme": "vale", "grid_size": {"width": 3, "height": 2},
    "tiles": [{"hits_left": 1}, {"hits_left": 1}, {"state": 2}, {"hits_left": 1}, {"hits_left": 1}, {"hits_left": 2}],
    "elements": [{"points": [{"x": 0, "y": 0}]}, {"points": [{"x": 1, "y": 1}, {"x": 2, "y": 1}]}]})";
constexpr char lastLevel[] = R"({"level": 2, "theme": "vale", "grid_size": {"width": 1, "height": 1},
    "tiles": [{"hits_left": 1}], "elements": [{"points": [{"x": 0, "y": 0}]}]})";

class TreasurePortalTests : public Stepped {
protected:
    // The subscriptions are made before any test calls Initialize, so nothing the portal tells can
    // be missed.
    TreasurePortalTests() {
        service.Configuration = ReadJson<TreasurePortalConfigurationResponse>(configuration);
        for (const char* level : {firstLevel, lastLevel})
            service.Levels.push_back(ReadJson<TreasurePortalLevelConfigurationResponse>(level));
        news += portal.PlacementFound([this](int index) { told.push_back("found " + std::to_string(index)); });
        news += portal.WinConditionsMet([this](int level) { told.push_back("won " + std::to_string(level)); });
        // Spending a pickaxe is a change as well, but a negative one; only gains are written down.
        news += portal.PlayerResourcesChanged([this](const FeatureConfiguration::ResourceChange& change) {
            if (change.By > 0) told.push_back("got " + std::to_string(change.By));
        });
    }

    void Enter() {
        portal.Initialize([this] { told.push_back("ready"); });
        Frames(2);
    }
    // Coordinates count from 0, and two frames pass after the click so that an undelayed answer is
    // in.
    void Dig(int x, int y) {
        portal.ClickOnTile({x, y});
        Frames(2);
    }
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    // Declared before the portal, which works on this very object: it is built first and destroyed
    // last, and what a test changes in it is what the portal meets next.
    MockService service;
    FeatureConfiguration portal{service,
                                [this](MinigameExitReason reason) { told.push_back("left: " + ToText(reason)); }};
    std::vector<std::string> told;
    // Declared last and so destroyed first: the subscriptions end before the list they write to
    // and the portal they come from.
    engine::Subscriptions news;
};

TEST_F(TreasurePortalTests, TreasuresLeadFromLevelToLevelUntilTheEnd) {
    Enter();
    EXPECT_TRUE(portal.Tutorial);
    // Of six pickaxes three are spent here. The cup at (0, 0) is found at once, the staff gets one
    // hit on each of its places, and the boulder costs nothing.
    Dig(0, 0);
    Dig(1, 1);
    Dig(2, 0);  // a boulder
    Dig(2, 1);
    EXPECT_THAT(Told(), ElementsAre("ready", "found 0"));
    EXPECT_EQ(portal.PlayerResourcesLeft(), 3);

    // The last hit completes the staff and leaves 2 pickaxes. The find is told within the click,
    // while the reward and the win wait for the server.
    portal.ClickOnTile({2, 1});
    EXPECT_THAT(Told(), ElementsAre("found 1")) << "before the server has said anything";
    portal.ClickOnTile({1, 0});
    EXPECT_EQ(portal.PlayerResourcesLeft(), 2) << "nobody digs in a level that is over";
    Frames(2);
    EXPECT_THAT(Told(), ElementsAre("got 3", "won 0"));
    EXPECT_FALSE(portal.Tutorial) << "the gift may have come too late for it";
    EXPECT_EQ(portal.CurrentLevelIndex, 1);
    // The portal keeps its own count, 2 left plus the 3 from the first level's rewards, and it
    // must agree with the server's.
    EXPECT_EQ(portal.PlayerResourcesLeft(), service.Configuration.CollectedItems);

    // Treasures are numbered anew in each level. The last level's reward holds no pickaxes, so no
    // "got" comes before the win.
    Dig(0, 0);
    EXPECT_THAT(Told(), ElementsAre("found 0", "won 1"));
    EXPECT_TRUE(portal.IsFeatureCompleted());
}

TEST_F(TreasurePortalTests, ALevelIsOverWithTheAnswerThatBringsTheNext) {
    Enter();
    service.Delay = 1;
    // These three are answered after one second each, and the hit that finishes the level after
    // three.
    for (const Point& place : {Point{0, 0}, {1, 1}, {2, 1}}) Dig(place.X, place.Y);
    service.Delay = 3;
    Dig(2, 1);
    // Drops "ready" and the finds, which are not the matter here.
    Told();
    Frames(15);
    // The quick answers are in and only the slow one is still out, so the level must not have
    // ended yet.
    EXPECT_EQ(portal.AggregatedClickCalls, 1);
    EXPECT_THAT(Told(), ElementsAre());
    Frames(20);
    EXPECT_THAT(Told(), ElementsAre("got 3", "won 0"));
}

TEST_F(TreasurePortalTests, WithoutPickaxesNobodyDigs) {
    // Set before Enter, because the portal takes its count from the answer to Initialize.
    service.Configuration.CollectedItems = 1;
    Enter();
    Dig(0, 0);
    Dig(1, 0);
    EXPECT_EQ(portal.PlayerResourcesLeft(), 0);
    // Tile 1 is (1, 0), the second place dug at. The click is dropped by the portal itself, so
    // nothing opens and nobody complains.
    EXPECT_FALSE(portal.CurrentLevel()->Tiles[1].IsOpened());
    EXPECT_THAT(complaints, ElementsAre());
}

TEST_F(TreasurePortalTests, WhoComesBackFindsWhatIsOpen) {
    Enter();
    Dig(0, 0);
    Dig(2, 1);
    service.Configuration.ShowTutorial = true;
    // A second portal on the same server knows only what the server tells it: the cup is open, and
    // the tile at index 5 has had one of its two hits.
    FeatureConfiguration again(service, [](auto) {});
    again.Initialize([] {});
    Frames(2);
    const Level& level = *again.CurrentLevel();
    EXPECT_TRUE(level.Placements[0].IsFound);
    EXPECT_FALSE(level.Placements[1].IsFound);
    EXPECT_EQ(level.Tiles[5].Hits, 1);
    EXPECT_FALSE(again.Tutorial) << "for those who haven't dug yet";
    // The rotation has to come out the same on each visit, or a half-dug treasure would turn
    // around between two of them.
    EXPECT_EQ(level.Placements[1].Rotation, portal.CurrentLevel()->Placements[1].Rotation);
}

TEST_F(TreasurePortalTests, ARefusedClickEndsTheVisitOnce) {
    Enter();
    // Only the server's count drops; the portal still believes in its six pickaxes and lets both
    // clicks through before the first refusal arrives.
    service.Configuration.CollectedItems = 0;
    portal.ClickOnTile({0, 0});
    portal.ClickOnTile({1, 0});
    Frames(2);
    Dig(1, 1);
    portal.Leave(MinigameExitReason::TimeOver);
    // Two refusals, one more dig and a second reason to leave still make a single exit, with the
    // first reason.
    EXPECT_THAT(Told(), ElementsAre("ready", "found 0", "left: InternalError"));
    EXPECT_THAT(complaints.back(), HasSubstr("Server sent an error from response."));
}

TEST_F(TreasurePortalTests, TheWelcomeGiftComesOnTopOfWhatIsLeft) {
    struct Case {
        const char* description;
        bool isAwaited;
        int gift;
        std::optional<int> handedOver;
        int pickaxes;
        std::vector<std::string> told;
    };
    // One of six pickaxes is spent before the gift arrives: 6 - 1 + 4 = 9, or 5 without a gift. If
    // the screen still waits, the amount is handed to it in ResourceRewards and no gain is told;
    // otherwise the gain is told as a change.
    for (const Case& example : {Case{"in time", true, 4, 4, 9, {"ready"}},
                                Case{"too late for the screen", false, 4, {}, 9, {"ready", "got 4"}},
                                Case{"not given", true, -1, {}, 5, {"ready"}}}) {
        SCOPED_TRACE(example.description);
        // Each case works on a copy, so that digging and gifts do not carry over to the next.
        MockService server = service;
        server.Configuration.ShowWelcome = true;
        server.ResourceRewards = example.gift;
        FeatureConfiguration visit(server, [](auto) {});
        const engine::Subscription changes = visit.PlayerResourcesChanged([this](const auto& change) {
            if (change.By > 0) told.push_back("got " + std::to_string(change.By));
        });
        visit.Initialize([this] { told.push_back("ready"); });
        // Set after Initialize has been called, so that the gift is slow and the click below comes
        // before it.
        server.Delay = .5;
        Frames(2);
        visit.ClickOnTile({1, 0});
        visit.ShowWelcomeScreen = example.isAwaited;
        Frames(10);
        EXPECT_EQ(visit.ResourceRewards, example.handedOver);
        EXPECT_EQ(visit.PlayerResourcesLeft(), example.pickaxes);
        EXPECT_EQ(Told(), example.told);
    }
}

TEST_F(TreasurePortalTests, WhatCantBePlayedIsLeft) {
    struct Case {
        std::function<void(TreasurePortalConfigurationResponse&, TreasurePortalLevelConfigurationResponse&)> spoil;
        const char *exit, *reason;
    };
    // Each case spoils one thing in an event that is otherwise playable. Removing one tile, for
    // instance, leaves 5 for a grid of 3 * 2 = 6, and X = 3 lies just outside a width of 3.
    const Case cases[] = {
        {[](auto& event, auto&) { event.Duration = 0; }, "NullConfig", ""},
        {[](auto& event, auto&) { event.CollectedItems = -1; }, "InternalError", "Resources cannot be negative"},
        {[](auto& event, auto&) { event.Rewards.pop_back(); }, "InternalError", "a rewards array for each level"},
        {[](auto& event, auto&) { event.Rewards[1].Rewards.clear(); }, "InternalError", "in level index 1"},
        {[](auto& event, auto&) { event.Rewards[0].Rewards.resize(4); }, "InternalError", "more than 3 rewards"},
        {[](auto&, auto& level) { level.Level = 3; }, "InternalError", "(3 - 1index) cannot exceed"},
        {[](auto&, auto& level) { level.GridSize.Width = 0; }, "InternalError", "must be a positive integer"},
        {[](auto&, auto& level) { level.GridData.pop_back(); }, "InternalError", "Linear Grid Size: 6, Tiles: 5"},
        {[](auto&, auto& level) { level.GridData[4].HitsLeft = 0; }, "InternalError", "A tile (1, 1)"},
        {[](auto&, auto& level) { level.GridData[4].State = PositionState::Opened; }, "InternalError", "be opened"},
        {[](auto&, auto& level) { level.GridData[4].State = PositionState(7); }, "InternalError", "type (7)"},
        {[](auto&, auto& level) { level.Elements.clear(); }, "InternalError", "at least one item"},
        {[](auto&, auto& level) { level.Elements[0].Points.clear(); }, "InternalError", "must cover a tile"},
        {[](auto&, auto& level) { level.Elements[0].Points[0].X = 3; }, "InternalError", "(3, 0)"},
        {[](auto&, auto& level) {
             // (2, 0) is the boulder's tile.
             level.Elements[0].Points[0] = {2, 0};
         },
         "InternalError", "overlaps"},
        {[](auto&, auto& level) {
             // (1, 1) already belongs to the staff.
             level.Elements[0].Points[0] = {1, 1};
         },
         "InternalError", "overlaps"},
    };
    for (const auto& [spoil, exit, reason] : cases) {
        MockService server = service;
        spoil(server.Configuration, server.Levels[0]);
        FeatureConfiguration visit(server, [&](MinigameExitReason why) { told.push_back(ToText(why)); });
        visit.Initialize([this] { told.push_back("ready"); });
        Frames(2);
        // The exit must be all there is: one reason, and no "ready" before it.
        EXPECT_THAT(Told(), ElementsAre(exit)) << reason;
        // back() may not be called on an empty list, so a case without complaints is compared as
        // an empty text.
        EXPECT_THAT(complaints.empty() ? "" : complaints.back(), HasSubstr(reason));
    }
}

}  // namespace game::treasureportal
