/*
 * Checks how a request to open a board turns into loading, waiting, a question for coins or a
 * refusal. Start() cleans the resource state and posts the request, Step() lets time pass, and
 * IsLoading() reads the state that the systems have set meanwhile. The loader never delivers a
 * bundle, so a load that has begun stays in progress until a test supplies the resources or sets
 * the state itself. The fixture's wallet and bets decide which boards are within reach.
 */
#include "backend/records/Level.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/PlayerData.h"
#include "gameflow/GameFlow.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/LobbyPopup.h"
#include "resources/IAssetBundleLoader.h"

namespace game {

/// Knows every board, but none ever arrives.
struct SlowLoader : IAssetBundleLoader {
    engine::Observable<bool> WhenManifestLoaded() const override { return engine::rx::Just(true); }
    const std::vector<std::string>& ManifestBundlesNames() const override { return names; }
    engine::Observable<engine::AssetBundlePtr> LoadFromBundleName(const std::string&,
                                                                  const std::function<void(float)>&) override {
        return {};
    }
    void UnloadFromBundleName(const std::string&) override {}

    const std::vector<std::string> names{"locations/mossford"};
};

class StartLevelTests : public GameFlowTests {
protected:
    StartLevelTests() {
        contexts.dI().ReplaceAssetBundleLoaderHolder(&bundles);
        const auto level = [](int id, std::int64_t bet, LocationTypeEnum type = LocationTypeEnum::Backgammon) {
            Level level;
            level.LevelId = id;
            level.MinBet = bet;
            level.Type = type;
            level.BoardAssetUrl = "https://cdn/boards/mossford.atlas";
            return level;
        };
        // With 100 coins in the wallet, board 10 is just affordable and the three boards at 500
        // are not. Board 20 alone is special, and 40 is the only blackjack table; the tests count
        // on both.
        std::vector levels{level(10, 100), level(20, 500), level(30, 500), level(40, 500, LocationTypeEnum::BlackJack)};
        levels[1].IsSpecial = true;
        UpdateLevelInfos(contexts.gameInfo(), levels);
        contexts.gameInfo().isSpecialBoardsEnabled(true);
        CreatePlayerProfileEntity(contexts.playerData(), 1007).ReplaceWallet(100);
        systems.Initialize();
        Enter(GameState::Lobby);
    }

    // Resets the resource state so that a load begun by an earlier Start() in the same test cannot
    // make IsLoading() true for this one. It also raises the input blocker, whose removal shows
    // that a request was given up.
    void Start(const std::string& level, bool withDescription = false, const std::string& coupon = "") {
        gameFlow.ReplaceGameplayResourcesState(ResourceState::Clean);
        gameFlow.isOpenLocationInputBlocker(true);
        gameFlow.ReplaceStartLevel(level, withDescription, coupon, false, false, 0, 0);
    }

    bool IsLoading() { return gameFlow.gameplayResourcesState().State == ResourceState::InProgress; }

    bool IsAskedForCoins() {
        const auto isAsking = [](const PopupEntity& popup) {
            return popup.infoMessage().Message == "You need <sprite=0> <b>500</b> to play here";
        };
        return std::ranges::any_of(contexts.popup().GetGroup(PopupMatcher::InfoMessage()).entities(), isAsking);
    }

    SlowLoader bundles;
};

TEST_F(StartLevelTests, TheLobbyScrollsToTheBoardBeforeItLoads) {
    Start("10");
    // A fifth of a second is enough to select the board but not to end the scroll; half a second
    // in total is.
    Step(.2);
    EXPECT_EQ(contexts.gameInfo().selectedBoard().SelectedBoardIndex, 0);
    EXPECT_FALSE(IsLoading());
    Step(.3);
    EXPECT_TRUE(IsLoading()) << "the coins are just enough";
    EXPECT_EQ(gameFlow.lastOpenedLocationIndex().Index, "10");
    EXPECT_TRUE(gameFlow.isOpenLocationInputBlocker());
}

TEST_F(StartLevelTests, ABoardTappedWhileTheBoardsAreRefreshedStartsAfterwards) {
    contexts.gameInfo().isUpdateLevelInfos(true);
    Start("10");
    Step(1);
    EXPECT_FALSE(IsLoading());
    contexts.gameInfo().isUpdateLevelInfos(false);
    Step(.5);
    EXPECT_TRUE(IsLoading());
}

TEST_F(StartLevelTests, SpecialBoardsComeAfterTheOthersAndAGap) {
    // Ordinary boards 10, 30 and 40 take positions 0 to 2, position 3 is the gap, and special
    // board 20 lands on 4. An unknown board falls back to 0.
    const std::pair<const char*, int> positions[] = {{"10", 0}, {"30", 1}, {"40", 2}, {"20", 4}, {"99", 0}};
    for (const auto& [level, position] : positions) {
        Start(level, true);
        Step();
        EXPECT_EQ(contexts.gameInfo().selectedBoard().SelectedBoardIndex, position) << level;
    }
}

TEST_F(StartLevelTests, ABoardThatThePlayerCannotPayAsksForCoins) {
    Start("30", true);
    Step(.5);
    EXPECT_TRUE(IsLoading()) << "its description asks for the coins";
    Start("30", false, "coupon");
    Step(.5);
    EXPECT_TRUE(IsLoading());
    EXPECT_FALSE(IsAskedForCoins());

    // The plain start comes last because its message may stay behind: the check above expects that
    // neither the description nor the coupon has asked for coins.
    Start("30");
    Step(.5);
    EXPECT_FALSE(IsLoading() || gameFlow.hasStartLevel() || gameFlow.isOpenLocationInputBlocker());
    EXPECT_TRUE(IsAskedForCoins());
}

TEST_F(StartLevelTests, PopupsLeadToABoard) {
    gameFlow.ReplacePlayBoardAction(99, false, "");
    Step();
    EXPECT_FALSE(gameFlow.hasPlayBoardAction() || gameFlow.hasStartLevel());
    gameFlow.ReplacePlayBoardAction(10, false, "");
    Step(.6);
    EXPECT_TRUE(IsLoading());
}

TEST_F(StartLevelTests, BlackjackOpensItsTableButTakesNoCoupon) {
    const auto tables = gameFlow.GetGroup(GameFlowMatcher::OpenBlackJackLocation());
    Start("40", false, "coupon");
    Step(.5);
    EXPECT_FALSE(gameFlow.hasStartLevel() || IsAskedForCoins());
    EXPECT_EQ(tables.count(), 0);
    // The wallet of 100 is below the bet of 500, yet without a coupon the table opens and the
    // request stays in place.
    Start("40");
    Step(.5);
    EXPECT_EQ(tables.count(), 1);
    EXPECT_TRUE(gameFlow.hasStartLevel());
}

TEST_F(StartLevelTests, NothingStartsInTheMiddleOfSomethingElse) {
    const auto isRefused = [this](const std::string& level) {
        Start(level);
        Step(.5);
        return !IsLoading() && !gameFlow.hasStartLevel();
    };
    EXPECT_TRUE(isRefused("99"));
    gameFlow.isAppLaunchInProgress(true);
    // The launch alone would merely delay the start until it ends; with a popup open as well, the
    // request is dropped.
    OpenPopup(contexts.popup(), LobbyPopup::Welcome);
    EXPECT_TRUE(isRefused("10"));
    gameFlow.isAppLaunchInProgress(false);
    // An entity with level info in the gameplay context stands for a board already in play, which
    // is enough to refuse another.
    contexts.gameplay().CreateEntity().Put(GetLevelInfo(contexts.gameInfo(), "10")->levelInfo());
    EXPECT_TRUE(isRefused("10"));
}

TEST_F(StartLevelTests, WhoeverIsLedToABoardByTheLastNewsGetsThere) {
    gameFlow.isAppLaunchInProgress(true);
    Start("10");
    Step(.5);
    EXPECT_FALSE(IsLoading());
    gameFlow.isAppLaunchInProgress(false);
    Step();
    EXPECT_TRUE(IsLoading());
}

TEST_F(StartLevelTests, AnInvitationNeedsNoScroll) {
    GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), "10");
    LevelInfoComponent level = board->levelInfo();
    level.Invite = true;
    board->Put(level);
    Start("10");
    Step();
    EXPECT_TRUE(IsLoading());
}

TEST_F(StartLevelTests, TheBoardOfARunningMatchIsLoadedOnceThoughTheLaunchEnds) {
    GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), "10");
    LevelInfoComponent level = board->levelInfo();
    level.Invite = true;
    board->Put(level);
    gameFlow.isAppLaunchInProgress(true);
    // Returning to a match lifts the wait for the launch, so loading begins at once. When the
    // launch ends later, the same request must not load again.
    gameFlow.isReturningToMatch(true);
    Start("10");
    Step();
    EXPECT_TRUE(IsLoading());
    gameFlow.ReplaceGameplayResourcesState(ResourceState::Downloaded);
    gameFlow.isAppLaunchInProgress(false);
    Step();
    EXPECT_FALSE(IsLoading());
}

TEST_F(StartLevelTests, WhoeverClosesTheDescriptionStays) {
    Start("10", true);
    OpenPopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup);
    ClosePopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup);
    Step();
    EXPECT_TRUE(gameFlow.hasStartLevel()) << "the player went on to the match";
    OpenPopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup);
    // Only the last argument differs from the closing above, and with it the request and the input
    // blocker go.
    ClosePopup(contexts.popup(), LobbyPopup::BoardDescriptionPopup, {}, true);
    Step();
    EXPECT_FALSE(gameFlow.hasStartLevel() || gameFlow.isOpenLocationInputBlocker());
}

TEST_F(StartLevelTests, TheBoardIsReadyWhenAllItsPartsAre) {
    const auto state = [this] { return gameFlow.gameplayResourcesState().State; };
    Start("10", true);
    Step(.5);
    GameResourcesContext& resources = contexts.gameResources();
    // Two checkers entities are needed beside the board and the music; with one of them the state
    // stays in progress. Null contents are enough here, as the entities are what is awaited.
    resources.CreateEntity().AddBoardResources(nullptr);
    resources.CreateEntity().AddLevelMusicResources(nullptr);
    resources.CreateEntity().AddCheckersResources({}, {}, nullptr, nullptr, nullptr);
    Step();
    EXPECT_EQ(state(), ResourceState::InProgress);
    resources.CreateEntity().AddCheckersResources({}, {}, nullptr, nullptr, nullptr);
    Step();
    EXPECT_EQ(state(), ResourceState::Downloaded);
    EXPECT_TRUE(IsPreparingBoard(gameFlow));

    TellClosed(LobbyPopup::BoardDescriptionPopup);
    EXPECT_EQ(state(), ResourceState::Downloaded) << "the match needs them";
    gameFlow.RemoveStartLevel();
    TellClosed(LobbyPopup::BoardDescriptionPopup);
    EXPECT_EQ(state(), ResourceState::Clean);
}

TEST_F(StartLevelTests, RemembersTheBoardOfTheLastMatch) {
    contexts.matching().ReplaceMatching({}, "20");
    Step();
    // No level here is given a name; mossford occurs only in the asset address and the bundle
    // name.
    EXPECT_EQ(gameFlow.lastPlayedLevel().Name, "mossford");
    EXPECT_TRUE(gameFlow.lastPlayedLevel().IsSpecial);
    // An unknown board leaves the remembered one as it was.
    contexts.matching().ReplaceMatching({}, "99");
    Step();
    EXPECT_EQ(gameFlow.lastPlayedLevel().Index, "20");
}

}  // namespace game
