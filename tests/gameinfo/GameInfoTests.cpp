/*
 * Checks how server answers, pushed messages and the passing of frames change what the game knows
 * about the player, the opponent, the boards and the wallet. The fixture runs four features over
 * shared contexts; requests wait in a debug core until Answer() or Lose() ends them, and pictures
 * wait for Finish(). Most tests begin with Configure(), which must come before anything that needs
 * the profile or the configured boards. After that a test changes a context, lets frames run with
 * Step() and looks at the result.
 */
#include "Application.h"
#include "TemporaryFolder.h"
#include "app/EngineServices.h"
#include "app/Features.h"
#include "backend/LocationTypeEnum.h"
#include "backend/Requests.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/records/DeviceInfo.h"
#include "backend/records/PlayerData.h"
#include "contexts/Achievements.h"
#include "contexts/Backend.h"
#include "contexts/DeviceInfo.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Slots.h"
#include "engine/net/Network.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Sprite.h"
#include "gameinfo/DeviceInfoFeature.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "gameinfo/WalletHolds.h"
#include "popups/ProgressionPopup.h"
#include "resources/IResourceLoader.h"

namespace game {

FeatureRules DeviceInfoFeature, GameInfoFeatures, PlayerDataFeature, OpponentDataFeature, XpProgressFeature;

using testing::ElementsAre;

/// Pictures come when the test says so.
class SpriteLoader : public IResourceLoader<engine::SpritePtr> {
public:
    // The map makes a subject at the first mention of an address and gives the same one to later
    // askers, so a single Finish() serves them all. A picture that nobody finishes simply stays
    // missing.
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string& url, Progress) override {
        return pictures[url];
    }
    engine::Observable<engine::SpritePtr> LoadFromUrl(const std::string& url, std::function<void(std::exception_ptr)>,
                                                      int, TimeSpan, Progress) override {
        return pictures[url];
    }
    void UnloadFromUrl(const std::string&) override {}
    void ClearAll() override {}

    engine::SpritePtr Finish(const std::string& url) {
        auto picture = std::make_shared<engine::Sprite>();
        pictures[url].Next(picture);
        return picture;
    }

    std::map<std::string, engine::Subject<engine::SpritePtr>> pictures;
};

class GameInfoTests : public RequestTests {
protected:
    GameInfoTests() {
        contexts.gameFlow().ReplaceGameTimeMilliseconds(0);
        contexts.dI().ReplaceSignalRManagerHolder(&hubs);
        contexts.dI().ReplaceSpriteLoaderHolder(&sprites);
        systems.Add(GameInfoFeatures, contexts);
        systems.Add(PlayerDataFeature, contexts);
        systems.Add(OpponentDataFeature, contexts);
        systems.Add(XpProgressFeature, contexts);
        systems.Initialize();
        // Nobody waits for requests that a test leaves without an answer.
        requests.SetQueueSize(100);
    }

    // Counts frames, not seconds. Execute() runs before Cleanup() in each frame, and the default
    // of three leaves room for changes that need more than one frame to pass from system to
    // system.
    void Step(int frames = 3) {
        while (frames-- > 0) {
            Frame();
            systems.Execute();
            systems.Cleanup();
        }
    }

    /// Requests of a kind that nobody has answered.
    int Count(const std::string& path) {
        return static_cast<int>(std::ranges::count_if(core.calls, [&](const auto& call) { return IsTo(path, call); }));
    }

    void Answer(const std::string& path, const std::string& text) {
        End(path, [&](const auto& call) { call.Answer(text); });
    }

    void Lose(const std::string& path) {
        End(path, [](const auto& call) { call.Fail(0); });
    }

    // Ends the oldest unanswered request to the path. The call is copied and erased before it
    // ends, because its answer may send new requests into the same list and spoil the iterator.
    // The frames afterwards let the systems take the answer in. If no request matches, the
    // assertion leaves only this helper, and the calling test goes on.
    void End(const std::string& path, const std::function<void(const DebugWebRequestCore::Call&)>& end) {
        const auto call = std::ranges::find_if(core.calls, [&](const auto& sent) { return IsTo(path, sent); });
        ASSERT_NE(call, core.calls.end()) << path;
        const auto ended = *call;
        core.calls.erase(call);
        end(ended);
        Step();
    }

    // Looks for the path anywhere in the address, so it must be distinctive: '/getXp' would find
    // '/getXpMessages' too, while '/getXp?' does not.
    static bool IsTo(const std::string& path, const DebugWebRequestCore::Call& call) {
        return call.request.url.find(path) != std::string::npos;
    }

    // Entering the preloader state makes the systems ask for the configuration, and the wallet's
    // request is answered after it. The 5'000'000'000 coins don't fit in 32 bits, so a value
    // narrowed on the way to the profile would show. A second call in one test loads another
    // configuration over the first.
    void Configure(const std::string& config) {
        contexts.gameInfo().isInitialized(true);
        contexts.gameFlow().ReplaceGameState(GameState::Preloader);
        Step();
        Answer("/getConfig", config);
        Answer("/wallet", R"({"user_id":"1007","wallet":5000000000})");
    }

    GameInfoEntity& Board(const std::string& index) { return *GetLevelInfo(contexts.gameInfo(), index); }
    GameInfoContext& gameInfo = contexts.gameInfo();
    PlayerDataContext& player = contexts.playerData();

    /// Nothing goes out: the test doesn't run its frames.
    engine::Network network{stage.clock()};
    SignalrManager hubs{"https://vale"};
    SpriteLoader sprites;
    TemporaryFolder folder;
    engine::Preferences preferences{folder / "preferences"};
    EngineServices services{contexts, preferences, nullptr, folder.path()};
    ecs::Feature systems;
};

// The player starts at level 5 with 420 points and tokens of 7, and the tests reckon with these
// numbers. Board 30 needs level 6, board 10 level 5, and 30 stands first in the list though its id
// is the highest.
static const std::string FirstConfig = R"({"status":"ok",
    "config":{
        "extra_args":{"user_id":1007},
        "user_info":{"fb_id":"", "checker_progress":{"checkers_level":2}, "wb":{"amount":10},
            "ld_prizes":[{"id":8,"priority":3,"count":10,"small_image":"cup"},{"id":9,"priority":1,"small_image":"dice"}],
            "params":{"name":"Ann","tokens":":7:","stats":"12,5","game_rating":1500,"xp_level":5,"is_new":true,
                      "avatar_url":"http://ann.png","country_flag":"http://at.png"}},
        "xp_info":{"xp":420,"next_level_xp":500},
        "user_risk":{"risk":0.5,"average_bet":200,"last_bet":500},
        "xp_rules_inc":"https://cdn/rules",
        "ftrs":{"spinwheel":{"e":true},"minigamespopup":{"e":true},"slotsminigame":{"e":true},
                "newlobbylayoutspecialboards":{"e":true}},
        "settings":{"music_enabled":true},
        "levels":[
            {"level_id":30,"type":1,"level_name":"Harbour","min_bet":3000000000,"min_xp_level":6,"seconds_per_move":20,
             "jackpot":{"id":"j1","amount":990,"increase":20,"max":1000,"duration":3}},
            {"level_id":10,"type":1,"min_bet":100,"min_xp_level":5,"podium_indication":[{"type":1,"achieved":true}],
             "custom_settings":"eyJiYXIiOnsiYmxhY2siOjEsIndoaXRlIjoyfSwib2ZmIjp7fSwicG9pbnRzIjpbMSwyLDMsNCw1LDYsNyw4LDksMTAsMTEsMTIsMTMsMTQsMTUsMTYsMTcsMTgsMTksMjAsMjEsMjIsMjMsMjRdfQ=="},
            {"level_id":20,"type":1,"min_bet":500,"is_special":true}]},
    "custom_init_info":{"custom":{"open_wheel":true}}})";

TEST_F(GameInfoTests, TheConfigurationFillsTheGame) {
    Configure(FirstConfig);
    EXPECT_EQ(contexts.gameFlow().preloadedPercent().Value, 1);
    EXPECT_TRUE(contexts.gameFlow().soundSettings().IsMusicEnabled);
    EXPECT_TRUE(gameInfo.isMiniGamesFeatureEnabled() && gameInfo.isSpecialBoardsEnabled());
    EXPECT_FALSE(gameInfo.isMiniGamesUnlocked());
    EXPECT_TRUE(HasValidWelcomeConfig(gameInfo));
    EXPECT_FALSE(IsReadyToSpinTheWheel(gameInfo)) << "the wheel's widget is off";

    // Order is the place in the server's list counted from one, so 30 has 1. It is locked because
    // it needs level 6 and the player has 5, while 10 asks for exactly 5 and is open.
    EXPECT_EQ(Board("30").levelInfo().Bet, 3'000'000'000);
    EXPECT_EQ(Board("30").levelInfo().Order, 1);
    EXPECT_EQ(Board("30").levelInfoLock().NeededLevel, 6);
    EXPECT_FALSE(Board("10").hasLevelInfoLock());
    EXPECT_TRUE(Board("10").levelInfo().IsAchievements);
    EXPECT_EQ(Board("10").levelInfoCustomSettings().Points.back(), 24);
    EXPECT_EQ(Board("10").levelInfoCustomSettings().BarWhitePoint, 2);

    const PlayerDataEntity& profile = PlayerProfile(player);
    EXPECT_EQ(profile.wallet().Coins, 5'000'000'000);
    EXPECT_EQ(contexts.slots().playerBalance().Coins, 5'000'000'000);
    EXPECT_EQ(profile.wins().Value, 12);
    EXPECT_EQ(profile.losses().Value, 5);
    EXPECT_EQ(profile.xP().Value, 420);
    // The risk of 0.5 times 7 tokens is 3.5, cut down to 3. It still rests on the configuration's
    // coins, not on the wallet that was answered later.
    EXPECT_EQ(player.riskInfo().FocusBet, 3) << "half of seven";
    EXPECT_EQ(GetPlayerType(gameInfo, 1007), GameplayPlayerType::Player);
    EXPECT_EQ(GetPlayerType(gameInfo, 0), GameplayPlayerType::None);
    EXPECT_FALSE(HasOpponentData(gameInfo));

    const engine::SpritePtr avatar = sprites.Finish("http://ann.png"), dice = sprites.Finish("dice");
    sprites.Finish("cup");
    EXPECT_EQ(PlayerEntity(gameInfo)->playerInfo().Avatar, avatar);
    EXPECT_EQ(profile.avatar().Sprite, avatar);
    const auto& own = PlayerEntity(gameInfo)->playerAchievemntsInfo().Achievements;
    const auto& others = OpponentEntity(gameInfo)->playerAchievemntsInfo().Achievements;
    // Prizes are ordered by rising priority: the dice with 1 stand before the cup with 3. The
    // opponent's count may stray from the player's 10 by up to 5.
    EXPECT_EQ(own.at(0).Icon, dice);
    EXPECT_EQ(own.at(1).Count, 10);
    EXPECT_NEAR(others.at(1).Count, 10, 5);
}

TEST_F(GameInfoTests, ASecondConfigurationTakesThePlaceOfTheFirst) {
    Configure(FirstConfig);
    Answer("cdn/rules", R"([{"id":"a","xp":1},{"id":"b","xp":2}])");
    // The reference is kept across the next configuration: board 10 must be updated in place, not
    // made anew, or the favourite mark would be lost with the old entity.
    GameInfoEntity& board = Board("10");
    board.isFavoriteBoard(true);
    const std::string second = R"({"config":{
        "extra_args":{"user_id":1007}, "xp_rules_inc":"https://cdn/new",
        "user_info":{"params":{"name":"Ann B.","xp_level":4}},
        "levels":[{"level_id":10,"min_bet":200,"min_xp_level":5},{"level_id":40,"jackpot":{"id":"j2"}}]}})";
    Configure(second);
    Answer("cdn/new", R"([{"id":"c","xp":3}])");

    const auto count = [this](const auto& matcher) { return gameInfo.GetGroup(matcher).count(); };
    EXPECT_EQ(count(GameInfoMatcher::Config()), 1);
    // Boards 20 and 30 are gone and 40 is new, which leaves two. The jackpot, the rules and the
    // achievements of the first configuration go as well, and what the second leaves out, such as
    // custom settings or the wheel's switch, doesn't linger.
    EXPECT_EQ(count(GameInfoMatcher::LevelInfo()), 2);
    EXPECT_EQ(count(GameInfoMatcher::JackpotInfo()), 1);
    EXPECT_EQ(count(GameInfoMatcher::UserXpRule()), 1);
    EXPECT_EQ(count(GameInfoMatcher::PlayerInfo()), 2);
    EXPECT_EQ(contexts.achievements().count(), 0);
    EXPECT_EQ(&Board("10"), &board);
    EXPECT_TRUE(board.isFavoriteBoard() && board.hasLevelInfoLock());
    EXPECT_FALSE(board.hasLevelInfoCustomSettings());
    EXPECT_FALSE(IsSpinWheelFeatureOn(gameInfo));
    EXPECT_EQ(PlayerProfile(player).name().Value, "Ann B.");

    std::string ofAnother = second;
    ofAnother.replace(ofAnother.find("1007"), 4, "1008");
    // The wallet's request stays unanswered this time, so the 5'000'000'000 coins would still show
    // if they were not cleared with the change of player.
    contexts.gameFlow().ReplaceGameState(GameState::Preloader);
    Step();
    Answer("/getConfig", ofAnother);
    EXPECT_EQ(Coins(player), 0) << "the coins of the player before";
    EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(GameInfoTests, TheWalletMovesWhenNobodyHoldsItAnyMore) {
    Configure(FirstConfig);
    const auto push = [this](std::int64_t userId, std::int64_t coins) {
        contexts.input().CreateEntity().AddSrWalletUpdate(userId, coins);
        Step();
    };
    push(1007, 6'000'000'000);
    push(1009, 1);
    EXPECT_EQ(Coins(player), 6'000'000'000);

    HoldWallet(gameInfo, WalletHolder::Slots);
    HoldWallet(gameInfo, WalletHolder::Vault);
    // Holding twice counts once: a single release of the vault below is enough, and after it only
    // the slots keep the wallet from moving.
    HoldWallet(gameInfo, WalletHolder::Vault);
    push(1007, 1);
    ReleaseWallet(gameInfo, WalletHolder::Vault);
    Step();
    EXPECT_EQ(Coins(player), 6'000'000'000);
    EXPECT_EQ(Count("/wallet"), 0);
    // The last release doesn't bring back the push of 1 that came meanwhile; it asks the server
    // for the coins instead.
    ReleaseWallet(gameInfo, WalletHolder::Slots);
    Step();
    ASSERT_EQ(Count("/wallet"), 1);

    // A push that overtakes the answer wins, and the wallet is asked for once more, so the next
    // answer counts.
    push(1007, 7'000'000'000);
    Answer("/wallet", R"({"wallet":6000000000})");
    EXPECT_EQ(Coins(player), 7'000'000'000) << "the answer is older";
    Step();
    Answer("/wallet", R"({"wallet":6000000000})");
    EXPECT_EQ(Coins(player), 6'000'000'000);

    gameInfo.isCoinsUpdate(true);
    Step();
    HoldWallet(gameInfo, WalletHolder::Quest);
    Answer("/wallet", R"({"wallet":8})");
    EXPECT_EQ(Coins(player), 6'000'000'000) << "held while the answer was on its way";
    ReleaseWallet(gameInfo, WalletHolder::Quest);
    Step();
    // An error's zero must not empty the wallet. The question is put again, but only after a
    // pause, which is over within 101 frames.
    Answer("/wallet", R"({"status":"error","wallet":0})");
    EXPECT_EQ(Coins(player), 6'000'000'000);
    EXPECT_EQ(Count("/wallet"), 0);
    Step(101);
    Answer("/wallet", R"({"wallet":9})");
    EXPECT_EQ(Coins(player), 9);
    EXPECT_FALSE(gameInfo.isCoinsUpdate());
}

TEST_F(GameInfoTests, ALevelUpIsToldOnceAndGreaterNewsSilenceTheBubble) {
    Configure(FirstConfig);
    PopupEntity& message = contexts.popup().CreateEntity();
    message.AddXpMessageInfo(5, "Double six");
    gameInfo.isXpProgress(true);
    Step();
    Answer("/getXpMessages", R"({"messages":[
        {"category":"XPMessage","type":"LevelUp","bonus":3000000000,"xp":10,"level":6,"next_level_xp":900},
        {"category":"XPMessage","type":"LevelUnlock","level_id":"30","is_first_level":true}]})");
    Answer("/getXp?", R"({"xp":10,"level":6,"next_level_xp":900})");
    const auto levelUps = contexts.gameFlow().GetGroup(GameFlowMatcher::ShowLevelUp()).entities();
    ASSERT_EQ(levelUps.size(), 1);
    EXPECT_EQ(levelUps[0].showLevelUp().Bonus, 3'000'000'000);
    EXPECT_EQ(contexts.gameFlow().GetGroup(GameFlowMatcher::BoardUnlocked()).count(), 1);
    EXPECT_EQ(gameInfo.playerPreviousLevel().Level, 5);
    EXPECT_EQ(gameInfo.playerXpDelta().PreviousXp, 420);
    EXPECT_EQ(gameInfo.playerXpDelta().NewLevel, 6);
    EXPECT_TRUE(message.hasShowBubble());

    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    Step();
    EXPECT_FALSE(Board("30").hasLevelInfoLock());

    PopupEntity& next = contexts.popup().CreateEntity();
    next.AddXpMessageInfo(5, "Double one");
    contexts.popup().CreateEntity().AddPopupRequest(ProgressionPopup::AchievementProgress, true);
    // The points are changed directly on the profile, so the delta follows the profile and not
    // only the server's answers.
    PlayerProfile(player).ReplaceXP(15);
    Step();
    EXPECT_FALSE(next.isAlive());
    EXPECT_EQ(gameInfo.playerXpDelta().NewXp, 15);
}

TEST_F(GameInfoTests, LateNewsTakeNoExperienceAway) {
    Configure(FirstConfig);
    for (int action = 0; action < 2; ++action) {
        gameInfo.isXpProgress(true);
        Step();
    }
    player.CreateEntity().AddUpdateStats(1007);
    Step();
    // The first answer ends the older of the two requests and sets level 6 with 20 points. The
    // news after it is behind: level 5 with 430 points has the lower level, and level 6 with 10
    // has fewer points. Levels are compared first, and points only within the same level.
    Answer("/getXp?", R"({"xp":20,"level":6,"next_level_xp":900})");
    Answer("/getXp?", R"({"xp":430,"level":5,"next_level_xp":500})");
    Answer("/getXpMessages", R"({"messages":[{"category":"XPMessage","type":"LevelUp","xp":10,"level":6}]})");
    Answer("/user/gameStats", R"({"level":5})");
    EXPECT_EQ(PlayerProfile(player).level().Value, 6);
    EXPECT_EQ(PlayerProfile(player).xP().Value, 20);

    player.CreateEntity().AddUpdateStats(1007);
    gameInfo.isXpProgress(true);
    Step();
    // The statistics raise the level without any points. The 20 left over from level 6 must then
    // not outweigh the 5 of level 7.
    Answer("/user/gameStats", R"({"level":7})");
    Answer("/getXp?", R"({"xp":5,"level":7,"next_level_xp":950})");
    EXPECT_EQ(PlayerProfile(player).level().Value, 7);
    EXPECT_EQ(PlayerProfile(player).xP().Value, 5) << "each level counts from the beginning";
}

TEST_F(GameInfoTests, WhatIsLostOnTheWayIsAskedForAgain) {
    Configure(FirstConfig);
    gameInfo.isXpProgress(true);
    gameInfo.CreateEntity().AddUpdatePlayerDetails(1007);
    Step();
    // The test itself triggers only the two questions about experience and the one about details;
    // the contact address and the rules are asked for without its help. None is repeated at once,
    // only after a pause that 101 frames cover.
    const std::string questions[] = {"/getXpMessages", "/getXp?", "/getContactUsUrl", "https://cdn/rules", "/details"};
    for (const std::string& question : questions) Lose(question);
    for (const std::string& question : questions) EXPECT_EQ(Count(question), 0) << question;
    Step(101);
    Answer("/getXpMessages", R"({"messages":[{"category":"XPMessage","type":"LevelUp","level":6}]})");
    EXPECT_EQ(gameInfo.playerLevelProgress().Level, 6);
    Answer("/getXp?", R"({"xp":10,"level":6,"next_level_xp":900})");
    EXPECT_EQ(PlayerProfile(player).xP().Value, 10);
    Answer("/getContactUsUrl", R"({"url":"https://vale/help"})");
    EXPECT_EQ(contexts.gameFlow().settingsContactUs().URL, "https://vale/help");
    Answer("https://cdn/rules", R"([{"id":"3","name":"NoMoves","xp":5}])");
    EXPECT_EQ(gameInfo.GetGroup(GameInfoMatcher::UserXpRule()).count(), 1);
    Answer("/details", R"({"user_id":1007,"stats":"13,5","events":{"mini_games_unlocked":true}})");
    EXPECT_EQ(PlayerProfile(player).wins().Value, 13);
    EXPECT_TRUE(gameInfo.isMiniGamesUnlocked());
}

TEST_F(GameInfoTests, EachOpponentIsANewOne) {
    Configure(FirstConfig);
    OpponentDataContext& opponent = contexts.opponentData();
    const auto meet = [&](std::int64_t id, const std::string& avatar) {
        PlayerData data{.Id = id, .Template = {.Name = "Bo", .AvatarUrl = avatar, .Tokens = ":4000000000:"}};
        OpponentData(gameInfo)->ReplacePlayerData(std::make_shared<PlayerData>(data));
        contexts.gameplay().ReplaceMatching({}, "30");
        Step();
    };
    meet(1, "http%3A%2F%2Fbo.png");
    EXPECT_EQ(Coins(opponent), 4'000'000'000);
    EXPECT_TRUE(IsBot(opponent));
    opponent.CreateEntity().AddUpdateStats(1);
    Step();
    meet(1000, "http://cy.png");
    EXPECT_FALSE(IsBot(opponent));
    // This answers the question about opponent 1, but 1000 sits at the board by now. The answer
    // carries no player id, so it must be dropped by whom it was asked about, not by what it says.
    Answer("/user/gameStats", R"({"win_ratio":99,"favourite_items":[3]})");
    EXPECT_FALSE(OpponentProfile(opponent).hasWinRatio()) << "of the opponent before";
    sprites.Finish("http://bo.png");
    EXPECT_EQ(OpponentEntity(gameInfo)->playerInfo().Avatar, nullptr) << "of the opponent before";
    const engine::SpritePtr avatar = sprites.Finish("http://cy.png");
    EXPECT_EQ(OpponentEntity(gameInfo)->playerInfo().Avatar, avatar);

    const auto rank = [&](std::int64_t userId, int value) {
        hubs.playerHub.OnRankUpdate.Next({userId, value, 3'000'000'000});
        Step();
    };
    rank(1000, 1234);
    EXPECT_EQ(OpponentProfile(opponent).rankInGame().Value, 1234);
    EXPECT_EQ(Coins(opponent), 3'000'000'000);
    // Player 1 counts as a bot, so the 1234 from the hub isn't taken as its rank.
    meet(1, "");
    rank(1, 1234);
    EXPECT_LT(OpponentProfile(opponent).rankInGame().Value, 100) << "the server's player has no rank of its own";

    contexts.backend().CreateEntity().AddMatchEnded(1000, 5, 0, 2, 3, 0, false, false, {}, {});
    Step();
    EXPECT_EQ(Score(player), 2);
    EXPECT_EQ(Score(opponent), 3);
    contexts.gameplay().RemoveMatching();
    Step();
    EXPECT_EQ(opponent.count(), 0);
}

TEST_F(GameInfoTests, StatisticsReplaceWhatTheyMention) {
    Configure(FirstConfig);
    const auto ask = [this](const char* answer) {
        player.CreateEntity().AddUpdateStats(1007);
        Step();
        Answer("/user/gameStats", answer);
    };
    gameInfo.CreateEntity().AddVirtualItem(3, "", true, {}, "Cup", "", "cup.png", 0, 0, {}, 0, 0, true, 0, 0, false,
                                           false, {});
    ask(R"({"level":7,"biggest_win":3000000000,"last_games":[true,false,true],"favourite_items":[3,4]})");
    // Mentions only the last games: the three results before give way to one, while the two
    // favourite items remain.
    ask(R"({"last_games":[false]})");
    EXPECT_EQ(player.GetGroup(PlayerDataMatcher::ResultOfTheLastGame()).count(), 1);
    const engine::SpritePtr icon = sprites.Finish("cup.png");
    const auto items = player.GetGroup(PlayerDataMatcher::FavouriteItem()).entities();
    // The items come out in the reverse of the answer's order, so 3 is second. Item 4 has no
    // virtual item behind it and thus no picture.
    ASSERT_EQ(items.size(), 2);
    EXPECT_EQ(items[0].favouriteItem().Sprite, nullptr);
    EXPECT_EQ(items[1].favouriteItem().Id, 3);
    EXPECT_EQ(items[1].favouriteItem().Sprite, icon);
}

TEST_F(GameInfoTests, BoardsAreRefreshedWhenTheyStandStill) {
    Configure(FirstConfig);
    contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    // While the boards slide, the refresh waits and no request goes out. The flag needn't be
    // raised again: once the slide ends, the request follows.
    gameInfo.isSlideAnimationInProgress(true);
    gameInfo.isUpdateLevelInfos(true);
    Step();
    EXPECT_TRUE(Board("30").hasLevelInfoLock());
    PlayerProfile(player).ReplaceLevel(6);
    EXPECT_EQ(Count("/locations/get"), 0);
    gameInfo.isSlideAnimationInProgress(false);
    Step();
    Answer("/locations/get", "nonsense");
    EXPECT_FALSE(gameInfo.isUpdateLevelInfos()) << "nobody could ask again";
    EXPECT_FALSE(Board("30").hasLevelInfoLock()) << "the new level opens it, whatever the server answers";
    gameInfo.isUpdateLevelInfos(true);
    Step();
    Answer("/locations/get", R"({"l":[{"level_id":20},{"level_id":50}]})");
    EXPECT_EQ(Board("50").levelInfo().Order, 2);
    EXPECT_EQ(GetLevelInfo(gameInfo, "30"), nullptr);

    gameInfo.isUpdateLevelInfos(true);
    // Without an answer the flag falls within 30 frames, yet the late answer is still put to use
    // below.
    Step(30);
    EXPECT_FALSE(gameInfo.isUpdateLevelInfos()) << "the lobby stands still until a slow answer comes";
    Answer("/locations/get", R"({"l":[{"level_id":60}]})");
    EXPECT_EQ(Board("60").levelInfo().Order, 1);
}

TEST_F(GameInfoTests, JackpotsGrowForTheirTimeUpToTheirMost) {
    Configure(FirstConfig);
    const GameInfoEntity& jackpot = *gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).single();
    std::vector<std::int64_t> times;
    // The jackpot lasts 3 seconds, so its time stops at 3 even at second 9. Growing by 20 from 990
    // would give 1010, but the maximum holds it at 1000.
    for (const int second : {1, 3, 9}) {
        contexts.gameFlow().ReplaceGameTime(second);
        Step(1);
        times.push_back(jackpot.jackpotInfo().CurrentTime);
    }
    EXPECT_THAT(times, ElementsAre(1, 3, 3));
    EXPECT_EQ(jackpot.jackpotInfo().Amount, 1000);
}

TEST_F(GameInfoTests, TheServerLearnsWhatMachineItIs) {
    // The context is handed only a pointer to it. Declared before the feature, it is destroyed
    // after it.
    TestApplication application;
    contexts.dI().ReplaceApplicationHolder(&application);
    ecs::Feature feature;
    DeviceInfoFeature(feature, contexts);
    feature.Initialize();
    const DeviceInfo device = GetDeviceInfoData(contexts.deviceInfo());
    EXPECT_EQ(device.Gpu, "Graphics 2");
    EXPECT_GT(device.Ram, 0);
}

TEST_F(GameInfoTests, QuestsAreOfferedOnTheCheapestBoardThatWillDo) {
    const auto add = [this](const char* index, std::int64_t bet, bool isSpecial = false, bool isChallenge = false) {
        LevelInfoComponent info{.Index = index, .Bet = bet, .IsSpecial = isSpecial};
        info.Type = LocationTypeEnum::Backgammon;
        info.IsChallenge = isChallenge;
        gameInfo.CreateEntity().Put(info);
    };
    add("dear", 1000);
    add("cheap", 100);
    add("special", 500, true);
    add("7_2", 600, false, true);
    const auto find = [this](auto query, std::int64_t minBet, std::int64_t preferredBet) -> std::string {
        const GameInfoEntity* level = query(gameInfo, minBet, preferredBet, 1);
        return level ? level->levelInfo().Index : "";
    };
    EXPECT_EQ(find(GetQuestPreferredLevel, 0, 100), "cheap");
    // Of the boards at 400 or more, the special one at 500 and the challenge at 600 are passed
    // over, which leaves 1000. Timed quests do accept the special one.
    EXPECT_EQ(find(GetQuestPreferredLevel, 0, 400), "dear");
    EXPECT_EQ(find(GetTimedQuestPreferredLevel, 0, 400), "special");
    // Nothing reaches the preferred 5000, so the dearest ordinary board serves. The minimum of
    // 2000 in the next check is strict and leaves no board.
    EXPECT_EQ(find(GetQuestPreferredLevel, 0, 5000), "dear");
    EXPECT_EQ(find(GetQuestPreferredLevel, 2000, 0), "");
    EXPECT_EQ(GetDefaultBoardsAmount(gameInfo), 3);
    EXPECT_EQ(GetRealLevelIndex(Board("7_2").levelInfo()), "7");
    EXPECT_TRUE(IsLevelValidForIncreaseBet(contexts, "dear"));
    EXPECT_FALSE(IsLevelValidForIncreaseBet(contexts, "special"));
}

}  // namespace game
