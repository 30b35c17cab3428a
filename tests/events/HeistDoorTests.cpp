/*
 * Watches the heist from the rest of the game: the news of won dynamites, the event's end, the
 * request for the next one and the service that passes on time and payment. The fixture makes a
 * level 4 player, lets the feature ask for its configuration and answers in the server's place.
 * From there the tests change the game state, start timers or send updates, step the time and look
 * at popups, the heist context and the calls that core has recorded.
 */
#include "backend/records/LuckyHeistCardState.h"
#include "backend/records/LuckyHeistConfigurationResponse.h"
#include "backend/records/LuckyHeistOpenLevelResponse.h"
#include "backend/records/LuckyHeistOpenedCardResponse.h"
#include "backend/records/LuckyHeistResponse.h"
#include "contexts/Backend.h"
#include "contexts/Heist.h"
#include "contexts/PlayerData.h"
#include "events/EventGame.h"
#include "events/lucky_heist/bridge/LuckyHeistService.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/Profiles.h"
#include "popups/EventsPopup.h"
#include "popups/LobbyPopup.h"

namespace game {

FeatureRules LuckyHeistFeature;

/// The heist from outside: 7 of 10 dynamites, and an hour left.
class HeistDoorTests : public GameFlowTests {
protected:
    // Profile and configuration are in place before the first Step, in which the feature sends the
    // request that is answered next.
    HeistDoorTests() {
        systems.Add(LuckyHeistFeature, contexts);
        systems.Initialize();
        CreatePlayerProfileEntity(contexts.playerData(), 7).ReplaceLevel(4);
        ConfigSignature config;
        config.Ftrs = std::make_shared<Ftrs>();
        config.Ftrs->LuckyHeist.E = true;
        Configure(config);
        Step();
        core.CallTo("lucky_heist/get")
            .Answer(R"({"unlocked_level":4,"configuration":{"id":52,"duration":3600,"collected_items":7,
                        "target_items_amount":10}})");
        Step(.2);
    }

    const LuckyHeistConfigurationResponse& Event() { return *contexts.heist().configResponse().Value->Configuration; }

    LuckyHeistService service{contexts};
};

TEST_F(HeistDoorTests, OnlyDynamitesOfTheMatchFlyToTheirPlace) {
    // Items are totals, and the rows build on each other: 7 to 8 in the lobby flies nothing, 8 to
    // 11 in gameplay flies 3, and 11 again flies nothing.
    const struct {
        GameState state;
        int items, flying;
    } news[] = {{GameState::Lobby, 8, 0}, {GameState::Gameplay, 11, 3}, {GameState::Gameplay, 11, 0}};
    for (const auto& [state, items, flying] : news) {
        Enter(state);
        contexts.backend().CreateEntity().AddMinigameProgressUpdate(ExtraModule::LuckyHeist, items);
        Step();
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EventsPopup::HeistCollectDynamitePopup);
        EXPECT_EQ(popup ? popup->itemsProgression().Amount : 0, flying) << items;
        EXPECT_EQ(Event().CollectedItems, items);
        KillAllPopups(contexts.popup());
    }
}

TEST_F(HeistDoorTests, ItsEndIsNewsOnlyForThoseWhoHaveItsLevel) {
    Enter(GameState::Lobby);
    gameFlow.isAppLaunchInProgress(false);
    for (const int level : {3, 4}) {
        PlayerProfile(contexts.playerData()).ReplaceLevel(level);
        // The timer of 2 seconds runs out behind this popup; for level 4 the news waits and comes
        // once it is closed.
        OpenPopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup);
        StartEventTimer(contexts, TimerName::Heist, 2);
        Step(4);
        EXPECT_FALSE(IsOpen(EventsPopup::HeistIsUpPopup)) << "the player looks at a board";
        KillAllPopups(contexts.popup());
        Step(2);
        // The heist's unlocked level is 4, so a player of level 3 hears nothing.
        EXPECT_EQ(IsOpen(EventsPopup::HeistIsUpPopup), level == 4);
    }
}

TEST_F(HeistDoorTests, OneHeistFollowsTheOther) {
    const auto isThere = [&] { return contexts.heist().isFeatureAvailableForUser(); };
    const auto end = [&] {
        StartEventTimer(contexts, TimerName::Heist, 1);
        Step(2);
        // Counted after the timer has run out, so the result speaks of requests sent in the 6
        // seconds that follow.
        const std::size_t asked = core.calls.size();
        Step(6);
        return core.calls.size() > asked;
    };
    Enter(GameState::Lobby);
    EXPECT_TRUE(end());
    core.CallTo("lucky_heist/get").Fail(500);
    Step();
    EXPECT_FALSE(isThere());
    const std::size_t asked = core.calls.size();
    Step(11);
    EXPECT_GT(core.calls.size(), asked) << "the answer was lost";
    Enter(GameState::Gameplay);
    Enter(GameState::Lobby);
    core.CallTo("lucky_heist/get")
        .Answer(R"({"unlocked_level":4,"configuration":{"id":53,"duration":3600,"target_items_amount":5}})");
    Step(.2);
    EXPECT_TRUE(isThere());
    EXPECT_EQ(Event().ID, 53);

    Enter(GameState::LuckyHeist);
    EXPECT_FALSE(end()) << "whoever is in it may finish the level";
}

TEST_F(HeistDoorTests, TheHeistHearsOfTheTimeThatIsLeft) {
    Step(600);
    // 3600 seconds less the 600 that passed; the margin of 1 allows for the fixture's own steps.
    EXPECT_NEAR(static_cast<double>(service.GetConfig()->Configuration->Duration), 3000, 1);
}

TEST_F(HeistDoorTests, APaidLevelIsKnownOutsideAndARefusedOneChangesNothing) {
    // A failed call and a refusal both leave 7, even though the refusal carries a count of 3; the
    // success takes over its 2.
    const struct {
        std::string answer;
        int left;
        bool isHeard;
    } answers[] = {{"", 7, false},
                   {R"({"success":false,"configuration":{"id":52,"collected_items":3}})", 7, true},
                   {R"({"success":true,"configuration":{"id":52,"collected_items":2}})", 2, true}};
    for (const auto& [text, left, isHeard] : answers) {
        std::optional<bool> heard;
        // Heard stays empty if no callback comes, which fails the comparison for either expected
        // value; false means a callback with a null response.
        service.SendOpenLevel([&](const auto& response) { heard = response != nullptr; });
        Step();
        const auto& call = core.CallTo("lucky_heist/open_level");
        text.empty() ? call.Fail(500) : call.Answer(text);
        Step();
        EXPECT_EQ(heard, isHeard) << text;
        EXPECT_EQ(Event().CollectedItems, left) << text;
    }
}

}  // namespace game
