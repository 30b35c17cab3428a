/*
 * Drives the rules of ChallengeFeature through configs, update entities and elapsed time, and
 * reads the outcome from the contexts, the game state and the open popups. Most tests begin with
 * Receive, which delivers a whole challenge, and then add news, move the clock with Step or enter
 * another state. Pictures and preferences are doubles, so art can be withheld and stored text can
 * be set directly. Nothing is processed until a Step, so a check has to come after one.
 */
#include "Preferences.h"
#include "backend/records/BenchmarkSection.h"
#include "backend/records/ChallengeEventSection.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "engine/render/Sprite.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/LevelInfos.h"
#include "popups/ChallengePopup.h"
#include "popups/GamePopup.h"
#include "resources/IResourceLoader.h"

using testing::ElementsAre;

namespace game {

FeatureRules ChallengeFeature;

/// Pictures that come when the test says so.
class Pictures final : public IResourceLoader<engine::SpritePtr> {
public:
    // Answers at once on subscription or fails at once, so tests don't have to wait for art.
    // Failed attempts are counted too.
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string&, Progress) override {
        ++asked;
        if (areMissing) return engine::rx::Throw<engine::SpritePtr>(std::runtime_error("404"));
        return engine::rx::Just<engine::SpritePtr>(std::make_shared<engine::Sprite>());
    }
    // The error callback, the number and the time span are ignored: missing art fails on the first
    // attempt.
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string& url, std::function<void(std::exception_ptr)>,
                                                      int, TimeSpan, Progress progress) override {
        return LoadFromUrl(url, progress);
    }
    void UnloadFromUrl(const std::string&) override {}
    void ClearAll() override {}

    int asked = 0;
    bool areMissing = false;
};

class ChallengeTests : public GameFlowTests {
protected:
    ChallengeTests() {
        // The doubles have to be in place before the systems are initialised below. They are
        // members of this class, so they already exist when this body runs.
        contexts.dI().ReplaceSpriteLoaderHolder(&pictures);
        contexts.dI().ReplacePlayerPrefsHolder(&preferences);
        systems.Add(ChallengeFeature, contexts);
        systems.Initialize();
    }

    static BenchmarkSection Rung(int id, BenchmarkStatus status) {
        BenchmarkSection rung;
        // The id doubles as the location, which is why the tests look up the board of rung 2 as
        // "2_2".
        rung.Id = id;
        rung.LocationId = id;
        rung.Status = ToText(status);
        return rung;
    }

    static ChallengeEventSection Challenge(unsigned id, const std::vector<BenchmarkStatus>& ladder) {
        ChallengeEventSection record;
        record.Id = id;
        record.Status = "InProgress";
        // Tests that let the challenge run out step by 101 to get just past this.
        record.ExpiredIn = 100;
        record.BackgroundAsset = record.RewardBoxAsset = record.RewardBoxSliceAsset = "/picture";
        for (const BenchmarkStatus status : ladder)
            record.Benchmarks.push_back(Rung(static_cast<int>(record.Benchmarks.size()) + 1, status));
        return record;
    }

    // Delivers the challenge inside a config with the feature switched on, then steps once so that
    // the systems have built the ladder when this returns. Calling it again replaces what was
    // there.
    void Receive(const ChallengeEventSection& record) {
        ConfigSignature config;
        config.Challenge = std::make_shared<ChallengeEventSection>(record);
        config.Ftrs = std::make_shared<Ftrs>();
        config.Ftrs->ChallengeFeature.E = true;
        Configure(config);
        Step();
    }

    /// "Passed, Active": with the walk that it announces behind it.
    std::string Road() {
        // Keyed by Order, so the text follows the ladder and not the order in which the entities
        // happen to be stored.
        std::map<int, std::string> ladder;
        for (const ChallengeEntity& entity : challenge.GetGroup(ChallengeMatcher::Benchmark()).entities())
            ladder[entity.benchmark().Order] = entity.benchmark().Status;
        std::string text;
        for (const auto& [order, status] : ladder) text += (text.empty() ? "" : " ") + status;
        if (!challenge.hasPathAnimation()) return text;
        const PathAnimationComponent& walk = challenge.pathAnimation();
        return text +
               Format(", {0} to {1}{2}", walk.FromBenchmarkId, walk.ToBenchmarkId, walk.IsPathToGift ? "'s gift" : "");
    }

    ChallengeContext& challenge = contexts.challenge();
    Pictures pictures;
    Preferences preferences;
};

TEST_F(ChallengeTests, NewsOfOneStepMovesTheWholeLadder) {
    using enum BenchmarkStatus;
    // News names one rung; those before it become Passed and those after it Pending. In the second
    // case the news is about rung 1, so the ladder goes backwards and Passed drops to 0. A prize
    // to claim on rung 3 counts that rung as done, which gives 3 although only two read Passed.
    // Step 7 doesn't exist and changes nothing. A walk is announced only in the first and the
    // fifth case.
    const struct {
        std::vector<BenchmarkStatus> before;
        int step;
        BenchmarkStatus news;
        bool isEnded;
        const char* after;
        int passed;
    } cases[] = {
        {{Active, Pending, Pending}, 2, Active, false, "Passed Active Pending, 1 to 2", 1},
        {{Passed, Active, Pending}, 1, Active, false, "Active Pending Pending", 0},
        {{Passed, PendingKeepProgress, Pending}, 2, Active, false, "Passed Active Pending", 1},
        {{Passed, Active, Pending}, 2, PendingKeepProgress, false, "Passed PendingKeepProgress Pending", 1},
        {{Active, Pending, Pending}, 3, PendingPrizeClaim, false, "Passed Passed PendingPrizeClaim, 3 to 3's gift", 3},
        {{Active, Pending, Pending}, 2, Active, true, "Passed Active Pending", 1},
        {{Active, Pending, Pending}, 7, Active, false, "Active Pending Pending", 0},
    };
    for (const auto& [before, step, news, isEnded, after, passed] : cases) {
        Receive(Challenge(4, before));
        // Takes away a walk left over from before, so that Road shows only what the news below
        // sets off.
        if (challenge.hasPathAnimation()) challenge.RemovePathAnimation();
        challenge.CreateEntity().AddChallengeUpdate(4, isEnded, "InProgress", step, ToText(news));
        Step();
        EXPECT_EQ(Road(), after);
        EXPECT_EQ(challenge.challengeProgress().Passed, passed) << after;
        EXPECT_EQ(IsChallengeActive(challenge), !isEnded) << after;
    }
}

TEST_F(ChallengeTests, NewsOfAnotherChallengeBringsItInWhole) {
    Receive(Challenge(4, {BenchmarkStatus::Active, BenchmarkStatus::Pending}));
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), "1_1");
    // The same news comes twice, but the unknown challenge 5 may be asked for only once, as the
    // count below shows.
    for (int i = 0; i < 2; ++i) challenge.CreateEntity().AddChallengeUpdate(5, false, "InProgress", 2, "Active");
    Step(.2);
    ASSERT_EQ(core.calls.size(), 1);
    core.calls[0].Fail(500);
    // Long enough for the failed question to be asked again; the answer then goes to the latest
    // call.
    Step(60);
    // The new challenge has a single rung, so the board of rung 1 is kept as the same entity and
    // that of rung 2 disappears. Its settings can't be read, which leaves the board without any
    // but doesn't remove it.
    core.calls.back().Answer(R"({"id":5,"status":"InProgress","benchmarks":[{"id":1,"level_id":1,"status":"Active",
                                 "custom_settings":"no position"}]})");
    Step();
    EXPECT_EQ(Road(), "Active");
    EXPECT_EQ(GetLevelInfo(contexts.gameInfo(), "1_1"), board) << "it stays";
    EXPECT_FALSE(board->hasLevelInfoCustomSettings());
    EXPECT_EQ(GetLevelInfo(contexts.gameInfo(), "2_2"), nullptr) << "nobody can play there any more";
}

TEST_F(ChallengeTests, GiftsStayDiscoveredAsLongAsTheChallengeLasts) {
    // Refers to the stored text itself, so assigning to it acts like an earlier session having
    // saved it. It must not be used once the key has been deleted, which the last question brings
    // about.
    std::string& known = preferences.texts["ChallengeDiscoveredGiftsData"];
    const auto isDiscovered = [&](unsigned id) {
        Receive(Challenge(id, {BenchmarkStatus::Active, BenchmarkStatus::Pending}));
        return FindBenchmark(challenge, 2)->isGiftDiscovered();
    };
    // Text that breaks off counts as nothing discovered and doesn't disturb the challenge.
    known = R"({"ChallengeId":4,"Discov)";
    EXPECT_FALSE(isDiscovered(4));
    // Rung 9 isn't on this ladder of two and is passed over, while rung 2 is recognised.
    known = R"({"ChallengeId":4,"DiscoveredBenchmarkIds":[2,9]})";
    EXPECT_TRUE(isDiscovered(4));
    EXPECT_TRUE(isDiscovered(4)) << "on the road as it was sent anew";
    // The stored ids belong to challenge 4. Under another id they don't apply, and the entry is
    // deleted.
    EXPECT_FALSE(isDiscovered(5));
    EXPECT_FALSE(preferences.HasKey("ChallengeDiscoveredGiftsData"));
}

TEST_F(ChallengeTests, TheRoadOpensOnceItsArtIsThere) {
    // Asks for the screen, gives the systems half a second and tells which state the game is in
    // then.
    const auto open = [this] {
        challenge.isTryOpenChallengeScreen(true);
        Step(.5);
        return gameFlow.gameState().State;
    };
    Enter(GameState::Lobby);
    EXPECT_EQ(open(), GameState::Lobby) << "there is no challenge";
    Receive(Challenge(4, {BenchmarkStatus::Active}));
    pictures.areMissing = true;
    // Without art the player stays where they were, and the waiting popup must not be left open.
    // After a match there is no staying, so the same failure leads to the lobby.
    EXPECT_EQ(open(), GameState::Lobby);
    EXPECT_FALSE(IsOpen(GamePopup::Waiting));
    Enter(GameState::Gameplay);
    EXPECT_EQ(open(), GameState::Lobby) << "a match has to lead somewhere";
    pictures.areMissing = false;
    EXPECT_EQ(open(), GameState::Challenge);
    Enter(GameState::Lobby);
    // Reset after the successful visit, so the 0 below means that the second opening loads
    // nothing.
    pictures.asked = 0;
    EXPECT_EQ(open(), GameState::Challenge);
    EXPECT_EQ(pictures.asked, 0) << "it is there already";
}

TEST_F(ChallengeTests, TheEndIsToldWhenNothingElseNeedsAnAnswer) {
    Receive(Challenge(4, {BenchmarkStatus::Active}));
    Enter(GameState::Challenge);
    // Any open popup will do here: it holds back the news of the end, though the flag is already
    // set. The popup appears only once this one is gone.
    OpenPopup(contexts.popup(), ChallengePopup::ChallengeMoreInfo);
    Step(101);
    EXPECT_TRUE(challenge.isChallengeTimeIsOver());
    EXPECT_FALSE(IsOpen(ChallengePopup::ChallengeTimeIsOver));
    KillAllPopups(contexts.popup());
    Step(2);
    EXPECT_TRUE(IsOpen(ChallengePopup::ChallengeTimeIsOver));
    KillAllPopups(contexts.popup());
    // Closing the message is what clears the flag and sends the player to the lobby.
    TellClosed(ChallengePopup::ChallengeTimeIsOver);
    EXPECT_FALSE(challenge.isChallengeTimeIsOver());
    EXPECT_EQ(gameFlow.gameState().State, GameState::Lobby);
}

TEST_F(ChallengeTests, WhatRunsOutDuringAMatchIsHeardAfterIt) {
    for (const GameState next : {GameState::Lobby, GameState::Challenge}) {
        Receive(Challenge(4, {BenchmarkStatus::Active}));
        Enter(GameState::Gameplay);
        Step(101);
        const std::size_t asked = core.calls.size();
        Enter(next);
        Step();
        // The right side is a truth value that compares as 1 or 0: going to the lobby asks for the
        // next challenge once, while going to the road asks nothing and leaves the flag set so
        // that the end can be told there.
        EXPECT_EQ(core.calls.size() - asked, next == GameState::Lobby) << "the next challenge";
        EXPECT_EQ(challenge.isChallengeTimeIsOver(), next == GameState::Challenge);
    }
}

TEST_F(ChallengeTests, WhatTheServerTellsOnceIsAskedForUntilItComes) {
    Receive(Challenge(4, {BenchmarkStatus::Passed, BenchmarkStatus::Active}));
    // The first step lets the challenge run out, and the question that follows from it is the
    // latest call after the second.
    Step(101);
    Step(1);
    const std::size_t asked = core.calls.size();
    const std::string question = core.calls.back().request.body;
    // The question is repeated with the same body until it is answered; giving up after one
    // failure would lose what the server tells only once.
    core.calls.back().Fail(0);
    Step(10);
    ASSERT_GT(core.calls.size(), asked);
    EXPECT_EQ(core.calls.back().request.body, question);
}

TEST_F(ChallengeTests, WhoComesToTheRoadSeesOneThingAfterTheOther) {
    using enum BenchmarkStatus;
    // A message that time is over displaces the rebuy, as the last case shows. A prize brings two
    // popups in a row, but only if it waits on the last rung: with PendingPrizeClaim on rung 1 of
    // 2 nothing is shown.
    const struct {
        std::vector<BenchmarkStatus> ladder;
        bool isTimeOver;
        std::vector<PopupAlias> shown;
    } cases[] = {
        {{Active, Pending}, false, {}},
        {{Passed, PendingKeepProgress}, false, {ChallengePopup::ChallengeRebuy}},
        {{Passed, PendingPrizeClaim}, false, {ChallengePopup::ChallengeCompleted, ChallengePopup::ChallengeCollect}},
        {{PendingPrizeClaim, Pending}, false, {}},
        {{Active, Pending}, true, {ChallengePopup::ChallengeTimeIsOver}},
        {{Passed, PendingKeepProgress}, true, {ChallengePopup::ChallengeTimeIsOver}},
    };
    for (const auto& [ladder, isTimeOver, expected] : cases) {
        Receive(Challenge(4, ladder));
        challenge.isChallengeTimeIsOver(isTimeOver);
        Enter(GameState::Challenge);
        EXPECT_EQ(IsIn(gameFlow, BackToChallengeState::Ended), expected.empty()) << "the screen reacts at once";
        std::vector<PopupAlias> shown;
        // Closes whatever popup is open and steps on until none follows, collecting the names in
        // order. Each popup has to be reported as closed before the next may come.
        for (Step(3); const PopupEntity* popup = GetPopupEntity(contexts.popup(), GamePopup::Any); Step(3)) {
            shown.push_back(popup->popupRequest().Alias);
            KillAllPopups(contexts.popup());
            TellClosed(shown.back());
        }
        EXPECT_EQ(shown, expected);
        EXPECT_TRUE(IsIn(gameFlow, BackToChallengeState::Ended));
        // Leaves the road so that entering it for the next case counts as a new visit.
        Enter(GameState::Lobby);
    }
}

TEST_F(ChallengeTests, LateNewsIsShownOnceInAVisit) {
    Receive(Challenge(4, {BenchmarkStatus::Passed, BenchmarkStatus::Active}));
    Enter(GameState::Challenge);
    // Both rounds belong to one visit, as the state isn't entered again. The same news opens the
    // rebuy in the first round and is passed over in the second.
    for (const bool isFirst : {true, false}) {
        challenge.CreateEntity().AddChallengeUpdate(4, false, "InProgress", 2, "PendingKeepProgress");
        Step(3);
        EXPECT_EQ(IsOpen(ChallengePopup::ChallengeRebuy), isFirst);
        // Paid.
        challenge.CreateEntity().AddChallengeUpdate(4, false, "InProgress", 2, "Active");
        Step(3);
        EXPECT_FALSE(IsOpen(ChallengePopup::ChallengeRebuy));
    }
}

}  // namespace game
