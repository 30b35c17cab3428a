/*
 * Tests the heist's own module in three parts: which configurations Validate refuses, how prizes
 * are written, and whole visits to the screens. Decks are short strings, which Cards turns into
 * records for both the validation and the server. The fixture keeps one MockServer across visits,
 * so entering again finds the same dynamite, level and revealed cards. Time runs by frames, ten to
 * a second, and the reason for leaving lands in exit.
 */
#include "backend/records/LuckyHeistResponse.h"
#include "engine/Stepped.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "events/MockServer.h"
#include "events/lucky_heist/module/FlowManager.h"

namespace game::luckyheist {

using testing::AnyOf, testing::HasSubstr, testing::Pair, testing::UnorderedElementsAre;

/// Letters stand for small, large and huge ones; a number behind a letter is the safe that has shown it.
static std::vector<LuckyHeistCardState> Cards(const std::string& text) {
    // A letter's place in slh is its enum value. Digits add up on the latest card, so s12ss gives
    // its first card position 12: 0 * 10 + 1, then 1 * 10 + 2. The text may not begin with a
    // digit, as there would be no card to put it on.
    std::vector<LuckyHeistCardState> cards;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto kind = std::string("slh").find(text[i]);
        if (kind != std::string::npos)
            cards.push_back({static_cast<LuckyHeistCardType>(kind), {}});
        else
            cards.back().Position = cards.back().Position.value_or(0) * 10 + text[i] - '0';
    }
    return cards;
}

static LuckyHeistConfigurationResponse Configuration(const std::string& cards, bool isOpen = true, int level = 1) {
    LuckyHeistConfigurationResponse configuration{.ID = 7, .TotalLevelsAmount = 2};
    configuration.LevelConfiguration =
        std::make_shared<LuckyHeistLevelConfigurationResponse>(LuckyHeistLevelConfigurationResponse{
            isOpen ? LuckyHeistState::Unlocked : LuckyHeistState::Locked, level, 100, 250, 600, Cards(cards)});
    return configuration;
}

TEST(LuckyHeistConfigurationTests, WhatCannotBePlayedIsRefusedWithItsReason) {
    for (const char* cards : {"slhlhss", "slslhls", "s3l0hss", "hhh", "s12ss"})
        EXPECT_EQ(Validate(Configuration(cards)), "") << cards;
    // ssssl has four of one kind and one of another, so none with three; sssl has its three but
    // ends on a different card. An empty deck counts as one with all cards revealed.
    const std::pair<const char*, const char*> faults[] = {
        {"slhlhsss", "cannot exceed the count of 7"},
        {"s13ss", "Id: 7 - A cards position"},
        {"", "All cards have position"},
        {"s1s2s3", "All cards have position"},
        {"s4l4ss", "pointing to the same index"},
        {"slh", "winning card with exactly 3"},
        {"ssssl", "winning card with exactly 3"},
        {"sssl", "not the last card"},
        {"s3ss5", "no position before cards with saved positions"},
    };
    for (const auto& [cards, fault] : faults) EXPECT_THAT(Validate(Configuration(cards)), HasSubstr(fault)) << cards;
    EXPECT_THAT(Validate(Configuration("s3ss", false)), HasSubstr("points to main screen"));
    EXPECT_THAT(Validate(Configuration("sss", true, 3)), HasSubstr("exceeds the level count"));
    EXPECT_THAT(Validate({}), HasSubstr("cannot be null"));
}

// Up to 999,999 all digits are written; from a million on two decimals are kept and the rest
// dropped, so 1,999,999 is 1.99 M and not 2 M. Zeros at the end are left out, and T also takes
// amounts of a thousand and more.
TEST(LuckyHeistConfigurationTests, LargePrizesAreCutNotRounded) {
    const std::pair<std::int64_t, const char*> amounts[] = {
        {600, "600"},         {999'999, "999,999"},      {1'000'000, "1 M"},     {1'999'999, "1.99 M"},
        {2'500'000, "2.5 M"}, {999'999'999, "999.99 M"}, {1'000'000'000, "1 B"}, {2'000'000'000'000'000, "2,000 T"}};
    for (const auto& [amount, text] : amounts) EXPECT_EQ(FormatNumberHeist(amount), text);
}

/// The heist's screens, with a server of their own.
class LuckyHeistTests : public Stepped {
protected:
    LuckyHeistTests() {
        engine::Sprite::AddFolder("assets/art");
        engine::SoundClip::AddFolder("assets/sounds");
        engine::UseFonts("assets/fonts");
        server.End = UtcNow() + TimeSpan::FromSeconds(3600);
        // Cards come in the order of the deck, whichever safe is tapped. In sslls the third small
        // one is the fifth card, so level 1 takes five safes and pays 100; hhh takes three.
        server.Levels = {Level(1, 5, "sslls"), Level(2, 10, "hhh")};
    }

    static MockServer::PricedLevel Level(int level, int cost, const std::string& cards) {
        return {{LuckyHeistState::Locked, level, 100, 250, 2'500'000, Cards(cards)}, cost};
    }

    // Leaves the server as it is, so a second call plays a player who comes back. Exit is cleared
    // first, since a visit may already end within this call.
    void Enter() {
        exit.reset();
        if (screen) screen->DestroyNow();
        screen = &engine::LoadView("gallery/Heist");
        screen->GetComponentInChildren<FlowManager>()->Init(server,
                                                            [this](MinigameExitReason reason) { exit = reason; });
        Frames(2);
    }
    void Run(double seconds) { Frames(static_cast<int>(seconds * 10)); }
    void Tap(const std::string& name) { screen->Find(name)->GetComponentInChildren<engine::Button>()->Click(); }
    bool IsShown(const std::string& name) { return screen->Find(name)->activeInHierarchy(); }
    std::string TextOf(const std::string& name) { return screen->Find(name)->GetComponent<engine::Text>()->text(); }

    /// How many safes show each picture.
    std::map<std::string, int> Shown() {
        std::map<std::string, int> shown;
        for (int safe = 0; safe < SafesAmount; ++safe)
            for (const char* state : {"/Opened/Reward", "/Missed/Reward"}) {
                engine::SceneObject* reward = screen->Find("Safe" + std::to_string(safe) + state);
                if (reward->activeInHierarchy()) ++shown[reward->GetComponent<engine::Image>()->sprite()->name];
            }
        return shown;
    }

    MockServer server;
    engine::SceneObject* screen = nullptr;
    std::optional<MinigameExitReason> exit;
};

TEST_F(LuckyHeistTests, EnoughDynamiteLeadsThroughTheDoorToAPrizeAndToTheNextDoor) {
    server.PlayerResourceAmount = 7;
    Enter();
    EXPECT_EQ(TextOf("Count"), "7 / 5");
    EXPECT_FALSE(IsShown("ExitButton"));
    Run(4);
    EXPECT_FALSE(IsShown("Main"));
    EXPECT_EQ(TextOf("CurrentLevel"), "Level 1/2");
    EXPECT_EQ(TextOf("Huge/Amount"), "2.5 M");

    for (const char* safe : {"Safe3", "Safe0", "Safe12", "Safe7"}) {
        // Of these three taps the first counts: while its answer is under way the others are
        // dropped, so four rounds reveal four cards, s s l l.
        Tap(safe);
        Tap(safe);
        Tap("Safe5");  // the server hasn't answered yet
        Run(1);
    }
    EXPECT_THAT(Shown(), UnorderedElementsAre(Pair("coins/2", 2), Pair("coins/5", 2)));
    Tap("Safe5");
    Run(1.5);
    // The fifth card wins, and untouched safes show their pictures too. Each picture may come 4 or
    // 5 times, as the test leaves open which one gets more.
    EXPECT_THAT(Shown(), UnorderedElementsAre(Pair("coins/2", AnyOf(4, 5)), Pair("coins/5", AnyOf(4, 5)),
                                              Pair("heist/hoard", AnyOf(4, 5))));
    EXPECT_EQ(TextOf("Win/Amount"), "100");
    EXPECT_FALSE(IsShown("Win/Last"));

    Tap("Collect");
    Run(3);
    EXPECT_EQ(TextOf("Count"), "2 / 10");
    EXPECT_TRUE(IsShown("NotEnough"));
    EXPECT_FALSE(exit);
    Tap("ExitButton");
    EXPECT_EQ(exit, MinigameExitReason::PlayerDecision);
}

TEST_F(LuckyHeistTests, AfterTheLastDoorThePlayerGoesHome) {
    server.PlayerResourceAmount = 10;
    server.CurrentLevel = 1;
    Enter();
    Run(4);
    for (const char* safe : {"Safe1", "Safe2", "Safe3"}) {
        Tap(safe);
        Run(1);
    }
    Run(1);
    EXPECT_TRUE(IsShown("Win/Last"));
    Tap("Collect");
    Run(.5);
    EXPECT_EQ(exit, MinigameExitReason::FeatureCompleted);
}

TEST_F(LuckyHeistTests, ALevelThatWasLeftGoesOnWhereItWas) {
    server.PlayerResourceAmount = 5;
    Enter();
    Run(4);
    Tap("Safe4");
    Run(1);
    Enter();
    EXPECT_FALSE(IsShown("Main"));
    Tap("Safe9");  // until the old ones are open
    Run(1.5);
    EXPECT_THAT(Shown(), UnorderedElementsAre(Pair("coins/2", 1)));
    // Safe4 has been open since the last visit, so this tap reveals nothing; Safe9 brings the
    // second card.
    Tap("Safe4");
    Tap("Safe9");
    Run(1);
    EXPECT_THAT(Shown(), UnorderedElementsAre(Pair("coins/2", 2)));
    // The 5 were paid on the first visit; coming back to an unlocked level costs nothing.
    EXPECT_EQ(server.PlayerResourceAmount, 0);
}

TEST_F(LuckyHeistTests, WhatGoesWrongLeavesAWayOut) {
    server.PlayerResourceAmount = 5;
    // Longer than the client's timeout of 8 seconds, so a null answer comes then: after 5 seconds
    // the screen still waits, after 9 it has given up.
    server.Delay = 60;
    Enter();
    Run(5);
    EXPECT_TRUE(IsShown("Buffering"));
    Run(4);
    EXPECT_FALSE(IsShown("Buffering"));
    EXPECT_TRUE(IsShown("LightAgain"));
    EXPECT_TRUE(IsShown("ExitButton"));
    // The server took its 5 when the request was sent, but the screen, left without an answer,
    // still shows them.
    EXPECT_EQ(TextOf("Count"), "5 / 5");

    Enter();  // the server has opened the level all the same
    Tap("Safe1");
    Run(9);
    EXPECT_EQ(exit, MinigameExitReason::BadResponse);

    server.Levels[0].CurrentLevelMapCards = Cards("slh");
    Enter();
    EXPECT_EQ(exit, MinigameExitReason::BadResponse);
    server.FeatureUnlockLevel = 4;
    Enter();
    EXPECT_EQ(exit, MinigameExitReason::NullConfig);
}

TEST_F(LuckyHeistTests, TheEndOfTheEventIsFeltAtTheDoorAndNotByWhoHasPaid) {
    Enter();
    // Without dynamite the visit stays at the door; 3590 and 12 seconds together pass the 3600 of
    // the event.
    Run(3590);
    EXPECT_FALSE(exit);
    Run(12);
    EXPECT_EQ(exit, MinigameExitReason::DurationOver);

    server.End = UtcNow() + TimeSpan::FromSeconds(2);
    // Enough to pay at once, so the end 2 seconds later finds the player inside; TimeOver comes
    // after the prize is collected.
    server.PlayerResourceAmount = 5;
    Enter();
    Run(30);
    EXPECT_FALSE(exit);
    for (const char* safe : {"Safe1", "Safe2", "Safe3", "Safe4", "Safe5"}) {
        Tap(safe);
        Run(1);
    }
    Run(1);
    Tap("Collect");
    Run(.5);
    EXPECT_EQ(exit, MinigameExitReason::TimeOver);
}

}  // namespace game::luckyheist
