/*
 * Drives the portal's rules through the shared contexts with a stepped clock and hand-written
 * server answers, and checks when the portal is available, what is announced and what its service
 * passes on. Begin switches the event on by configuration, lets the rules ask for it and answers
 * them. Tell reports a pickaxe count, after which the rules ask for the event again, so a test can
 * give a second answer. Availability, popups and board marks are then read back from the contexts.
 */
#include "app/Timers.h"
#include "backend/records/treasureportal/TreasurePortalClickResponse.h"
#include "backend/records/treasureportal/TreasurePortalConfigurationResponse.h"
#include "backend/records/treasureportal/TreasurePortalResponse.h"
#include "contexts/Backend.h"
#include "contexts/Featured.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/TreasurePortal.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "events/treasure_portal/bridge/TreasurePortalService.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/Profiles.h"
#include "popups/EventsPopup.h"

namespace game {

FeatureRules TreasurePortalFeature, FeaturedQueueFeature;

/// The portal from outside.
class PortalDoorTests : public GameFlowTests {
protected:
    PortalDoorTests() {
        systems.Add(FeaturedQueueFeature, contexts);
        systems.Add(TreasurePortalFeature, contexts);
        systems.Initialize();
        // Level 3 is just the unlock level that Answer sends, so the portal is open to this player
        // unless a test lowers the level.
        CreatePlayerProfileEntity(contexts.playerData(), 7).ReplaceLevel(3);
        for (const char* board : {"1", "2", "90"})
            contexts.gameInfo().CreateEntity().Put(LevelInfoComponent{.Index = board});
    }

    /// The event has so many seconds left, and the player so many pickaxes.
    void Begin(int seconds, int items = 6) {
        // The step has to stand between the configuration and the answer: only then have the rules
        // made the call that Answer replies to.
        ConfigSignature config;
        config.Ftrs = std::make_shared<Ftrs>();
        config.Ftrs->TreasurePortal.E = true;
        Configure(config);
        Step();
        Answer(seconds, items);
    }
    void Answer(int seconds, int items) {
        core.CallTo("treasure_portal/get")
            .Answer(R"({"unlock_level":3,"configuration":{"id":52,"duration":)" + std::to_string(seconds) +
                    R"(,"collected_items":)" + std::to_string(items) + "}}");
        // These .2 seconds already count against the duration that was just sent.
        Step(.2);
    }

    /// So many pickaxes there are now.
    void Tell(int items) {
        contexts.backend().CreateEntity().AddMinigameProgressUpdate(ExtraModule::TreasurePortal, items);
        Step();
    }

    /// The lobby has nothing else to tell.
    void AnswerNews() {
        core.CallTo("getFlowSettings").Answer(R"({"flow_items":[]})");
        Step(1);
    }

    bool isAvailable() { return contexts.treasurePortal().isFeatureAvailableForUser(); }

    TreasurePortalService service{contexts};
};

TEST_F(PortalDoorTests, ItIsOpenFromALevelOnAsLongAsItLasts) {
    Enter(GameState::Lobby);
    PlayerProfile(contexts.playerData()).ReplaceLevel(2);
    Begin(60);
    EXPECT_FALSE(isAvailable());
    PlayerProfile(contexts.playerData()).ReplaceLevel(3);
    Step();
    EXPECT_TRUE(isAvailable());
    // With the .2 seconds from Answer and the single step above, a little over 50 of the 60
    // seconds are gone here; the next 10 take it past the end.
    Step(50);
    EXPECT_TRUE(isAvailable());
    Step(10);
    EXPECT_FALSE(isAvailable());
    gameFlow.isAppLaunchInProgress(false);
    Step(2);
    EXPECT_TRUE(IsOpen(EventsPopup::TreasurePortalIsUpPopup));
}

TEST_F(PortalDoorTests, WhatTheServerEndsIsOverWithoutAWord) {
    Enter(GameState::Lobby);
    Begin(60);
    // The count is unchanged; the update is there to make the rules ask for the event once more.
    Tell(6);
    // An answer without "configuration" takes the event away, unlike a timer that runs out.
    core.CallTo("treasure_portal/get").Answer(R"({"unlock_level":3})");
    Step(.2);
    EXPECT_FALSE(isAvailable());
    EXPECT_EQ(TryGetConfig(contexts.treasurePortal()), nullptr);
    // By now the first 60 seconds would have run out as well, so a timer left behind would show
    // itself by opening the popup.
    Step(61);
    EXPECT_FALSE(IsOpen(EventsPopup::TreasurePortalIsUpPopup));
}

TEST_F(PortalDoorTests, BoardsThatBringPickaxesAreMarkedAndAnUnknownOneHidesNoOther) {
    Begin(60);
    // Board 77 does not exist here and comes first, so giving up on it would lose the two after
    // it. Location 1 names 90 as its alternate, and the mark goes to board 90 instead of board 1.
    core.CallTo("treasure_portal/get_locations").Answer(R"({"locations":[
        {"location_id":"77","multiplier":"x5","items_per_match":5},
        {"location_id":"2","multiplier":"x3","items_per_match":3},
        {"location_id":"1","multiplier":"x4","items_per_match":4,"location_type":1,"alternate_location_id":"90"}]})");
    Step();
    std::string marks;
    for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::TreasurePortalInfo()).entities())
        marks += board.levelInfo().Index + ':' + board.treasurePortalInfo().Multiplier + ' ';
    EXPECT_EQ(marks, "2:x3 90:x4 ");
}

TEST_F(PortalDoorTests, WhoeverPlaysWhenItEndsHearsOfThatOnTheWayBack) {
    Begin(60);
    Enter(GameState::Lobby);
    AnswerNews();
    // Each round begins with a new event of 60 seconds and completes its timer by hand while the
    // player is away from the lobby.
    for (const GameState state : {GameState::Gameplay, GameState::TreasurePortal}) {
        Tell(6);
        Answer(60, 6);
        gameFlow.ReplaceGameState(state);
        CompleteTimer(contexts.timers(), TimerName::TreasurePortal);
        Step();
        EXPECT_FALSE(IsOpen(EventsPopup::TreasurePortalIsUpPopup));
        // From the portal the lobby tells of the end without further ado. After a match the popup
        // holds back until the call for flow settings has been answered.
        if (state == GameState::TreasurePortal) {
            Enter(GameState::Lobby);
        } else {
            ReturnToLobby(gameFlow);
            Step();
            EXPECT_FALSE(IsOpen(EventsPopup::TreasurePortalIsUpPopup)) << "other news may come first";
            AnswerNews();
        }
        Step(2);
        EXPECT_TRUE(IsOpen(EventsPopup::TreasurePortalIsUpPopup)) << static_cast<int>(state);
        // The popup is both closed and reported as closed, so that the second round starts with
        // nothing open.
        ClosePopup(contexts.popup(), EventsPopup::TreasurePortalIsUpPopup);
        TellClosed(EventsPopup::TreasurePortalIsUpPopup);
        Step(1);
    }
}

TEST_F(PortalDoorTests, OnlyWhatTheMatchHasBroughtIsToldAtTheTable) {
    Begin(600, 50);
    // Each row starts from the count the row before has left. 55 in the lobby is not told; 57 in a
    // match tells 57 - 55 = 2; 57 again adds nothing; 59 is not told because level 2 is below the
    // unlock level.
    const struct {
        int level;
        GameState state;
        int items, told;
    } news[] = {{3, GameState::Lobby, 55, 0},
                {3, GameState::Gameplay, 57, 2},
                {3, GameState::Gameplay, 57, 0},
                {2, GameState::Gameplay, 59, 0}};
    for (const auto& [level, state, items, told] : news) {
        PlayerProfile(contexts.playerData()).ReplaceLevel(level);
        Enter(state);
        Tell(items);
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EventsPopup::MinigameItemProgressPopup);
        // No popup at all counts as 0 told.
        EXPECT_EQ(popup ? popup->itemsProgression().Amount : 0, told) << items;
        KillAllPopups(contexts.popup());
        // The locations may fail without harm to the count: the event is answered afterwards with
        // the new number, from which the next row goes on.
        core.CallTo("treasure_portal/get_locations").Fail(404);
        Step();
        Answer(600, items);
    }
}

TEST_F(PortalDoorTests, ThePortalHearsOfTheTimeThatIsLeftAndOfFailures) {
    std::shared_ptr<const treasureportal::TreasurePortalResponse> event;
    service.Initialize([&](auto answer) { event = answer; });
    EXPECT_EQ(event, nullptr) << "nobody has told yet";
    Begin(60);
    Step(20);
    // There is no step before the check, so the service has to answer within the call, from what
    // it already knows. Of the 60 seconds about 20.2 have passed, which leaves 39.8, within 1 of
    // 40.
    service.Initialize([&](auto answer) { event = answer; });
    ASSERT_NE(event, nullptr);
    EXPECT_NEAR(static_cast<double>(event->Configuration->Duration), 40, 1);

    // "success" alone is not enough, as the second row has it next to an error status. The empty
    // text stands for a call that fails with 500.
    const struct {
        std::string answer;
        bool isGood;
    } answers[] = {
        {R"({"status":"ok","success":true})", true}, {R"({"status":"error","success":true})", false}, {"", false}};
    for (const auto& [text, isGood] : answers) {
        // Counting the calls shows that a failure, too, reaches the callback, and does so exactly
        // once.
        int heard = 0;
        bool isWell = false;
        service.ClickTile({3, 4}, [&](auto answer) {
            ++heard;
            isWell = answer && answer->Success;
        });
        Step();
        text.empty() ? core.CallTo("treasure_portal/click").Fail(500)
                     : core.CallTo("treasure_portal/click").Answer(text);
        Step();
        EXPECT_EQ(heard, 1) << text;
        EXPECT_EQ(isWell, isGood) << text;
    }
}

}  // namespace game
