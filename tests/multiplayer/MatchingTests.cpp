/*
 * Plays the search for an opponent from the lobby to the match and back, against a practice server
 * that can be told to misbehave. Helpers start a search, wait for a state, resign or tap a button,
 * and the tests combine them with troubles added to the server. The matching, popup and game flow
 * contexts show where the player is. A search that ends early has to bring the player back to the
 * lobby, or to the friends' table, with nothing left over, so that another search can start.
 */
#include "WholeGame.h"
#include "app/Timers.h"
#include "contexts/Backend.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Popup.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "views/BoardDescriptionPopupView.h"
#include "views/MatchingPopupView.h"
#include "views/PvFBoardDescriptionPopupView.h"
#include "views/PvFMatchingPopupView.h"
#include "views/TopBarPanelView.h"
#include "views/YouLostPopupView.h"

namespace game {

/// From the lobby, with the practice server on the other side.
class MatchingTests : public WholeGame {
protected:
    using Trouble = practice::Troubles::Trouble;
    using WholeGame::Reach;

    void SetUp() override {
        WholeGame::SetUp();
        SignIn();
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby) && !gameFlow.isAppLaunchInProgress(); }));
    }

    // Overloads the base's Reach, which takes a condition. Without the using declaration above,
    // this one would hide it and the waits with lambdas wouldn't compile.
    bool Reach(MatchingState state) {
        return Reach([&] { return IsInState(matching, state); });
    }
    bool ReachLobby() {
        // The state alone is not enough: the flow must be gone and no popup may be showing, or the
        // next search would start among the remains of the last.
        return Reach([&] {
            return IsIn(gameFlow, GameState::Lobby) && !matching.hasMatchingFlow() &&
                   !IsShowingNow(popups, GamePopup::Any);
        });
    }
    bool ReachMatch() {
        return Reach([&] { return contexts.gameplay().hasMatch(); });
    }

    void Play() {
        gameFlow.ReplaceStartLevel("1", true, "", false, false, 0, 0);
        // A failed assertion leaves only this helper; the test itself goes on, so callers check
        // what they need afterwards.
        ASSERT_TRUE(Reach([&] { return IsShowingNow(popups, LobbyPopup::BoardDescriptionPopup); }));
        Tap(ViewsLookup::BoardDescriptionPopupViewName, ViewsLookup::BoardDescriptionPopupView::PlayButton);
    }
    void Resign() {
        // A copy, because the component is replaced using its own values. Only the status changes.
        const MatchComponent match = contexts.gameplay().match();
        contexts.gameplay().ReplaceMatch(match.Id, MatchStatus::Resign, match.PlayerColor, match.IsFree);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(popups, MatchPopup::YouLost); }));
    }
    void Close() { Tap(ViewsLookup::MatchingPopupViewName, ViewsLookup::MatchingPopupView::CloseButton); }

    std::string OpponentOnTheReel() {
        return client->loop.stage().Find("OpponentName")->GetComponent<engine::Text>()->text();
    }

    MatchingContext& matching = contexts.matching();
    PopupContext& popups = contexts.popup();
};

TEST_F(MatchingTests, EachSearchLeadsToAnotherOpponent) {
    const std::int64_t coins = Coins(contexts.playerData());
    // The second round shows that nothing of the first survives: the reel must say SEARCHING again
    // and not the previous opponent's name.
    for (int i = 0; i < 2; ++i) {
        Play();
        ASSERT_TRUE(Reach(MatchingState::FindingOpponent));
        EXPECT_EQ(OpponentOnTheReel(), "SEARCHING");
        ASSERT_TRUE(Reach(MatchingState::ConnectToGameplay));
        EXPECT_EQ(OpponentOnTheReel(), OpponentProfile(contexts.opponentData()).name().Value);
        // Copied while the search still holds it, to prove that the match which begins is the one
        // that was found.
        const Guid match = matching.matching().Id;
        ASSERT_TRUE(ReachMatch());
        EXPECT_EQ(contexts.gameplay().matching().Id, match);
        EXPECT_EQ(Requests("MatchingHub.StartMatching"), i + 1);

        FinishMatchingFlow(matching);
        gameFlow.ReplaceGameState(GameState::Lobby);
        ASSERT_TRUE(ReachLobby());
        EXPECT_EQ(Requests("GameplayHub.FinishMatching"), i + 1);
        EXPECT_EQ(matching.entities().size(), 0u);
        EXPECT_FALSE(contexts.gameplay().hasMatching());
    }
    // Each match on board 1 costs 100 coins, and giving up doesn't return them.
    EXPECT_EQ(Coins(contexts.playerData()), coins - 200) << "two matches given up";
}

TEST_F(MatchingTests, ThePlayerNeedNotWait) {
    // Leaving works both before the server has taken the request and while it is searching.
    for (const MatchingState state : {MatchingState::SendMatchingRequest, MatchingState::FindingOpponent}) {
        SCOPED_TRACE(ToText(state));
        Play();
        ASSERT_TRUE(Reach(state));
        Close();
        ASSERT_TRUE(ReachLobby());
        EXPECT_FALSE(gameFlow.hasStartLevel());
        EXPECT_FALSE(contexts.gameInfo().isTryingFinishMatching());
    }
    Play();
    // Once an opponent has been found the close button no longer counts. The match begins and no
    // third request to leave is sent, so the total stays at two.
    ASSERT_TRUE(Reach(MatchingState::MatchingReceived));
    Close();
    EXPECT_TRUE(ReachMatch()) << "the opponent has come already";
    EXPECT_EQ(Requests("MatchingHub.TryFinishMatching"), 2);
}

TEST_F(MatchingTests, WhateverTheServerDoesTheNextSearchIsPossible) {
    // A delay that outlasts the test, so to the client the answer simply never comes.
    constexpr double never = 1e6;
    // A count of 100 makes repeated attempts fail as well. In the last case even the request to
    // leave is refused, so the client has to go home without the server's consent.
    const struct {
        const char* description;
        std::vector<Trouble> troubles;
        bool isClosed = false;
    } cases[] = {
        {"refuses", {{.path = "MatchingHub.StartMatching", .count = 100, .status = 500}}},
        {"doesn't answer", {{.path = "MatchingHub.StartMatching", .count = 100, .delay = never}}},
        {"finds a match that makes no sense",
         {{.path = "MatchingHub.MatchingFound", .status = 200, .body = "nonsense"}}},
        {"doesn't answer, and the player leaves",
         {{.path = "MatchingHub.StartMatching", .count = 100, .delay = never},
          {.path = "MatchingHub.TryFinishMatching", .count = 100, .status = 500}},
         true},
    };
    for (const auto& [description, troubles, isClosed] : cases) {
        SCOPED_TRACE(description);
        for (const Trouble& trouble : troubles) server->troubles.Add(trouble);
        Play();
        ASSERT_TRUE(Reach(MatchingState::SendMatchingRequest));
        // In the other cases nobody taps, and the client has to give up by itself.
        if (isClosed) Close();
        ASSERT_TRUE(ReachLobby());
        // With the server well again a second search must get as far as the first should have,
        // which shows that the failure left nothing behind.
        server->troubles = {};
        Play();
        ASSERT_TRUE(Reach(MatchingState::FindingOpponent));
        Close();
        ASSERT_TRUE(ReachLobby());
    }
}

TEST_F(MatchingTests, TheMatchsServerMayBeGoneBeforeAndAfterIt) {
    Play();
    ASSERT_TRUE(Reach(MatchingState::MatchingReceived));
    BackendEntity& found = *contexts.backend().GetGroup(BackendMatcher::MatchingFound()).single();
    // Has to happen before the client connects: the found match now points to a local port that is
    // expected to refuse.
    found.ReplaceMatchingFound(found.matchingFound().MatchingId, found.matchingFound().Opponent, "http://127.0.0.1:1");
    ASSERT_TRUE(ReachLobby());

    Play();
    ASSERT_TRUE(ReachMatch()) << "that was another server";
    // The server never confirms the end of the match, yet the lobby must come back.
    server->troubles.Add({.path = "GameplayHub.FinishMatching", .count = 100, .delay = 1e6});
    gameFlow.ReplaceGameState(GameState::Lobby);
    ASSERT_TRUE(ReachLobby());

    server->troubles = {};
    // Here the game already enters the gameplay state before the start is refused, so it has to
    // find its way back from there without ever having a match.
    server->troubles.Add({.path = "GameplayHub.Start", .count = 100, .status = 500});
    Play();
    ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Gameplay); }));
    EXPECT_FALSE(ReachMatch());
    EXPECT_TRUE(ReachLobby());
}

TEST_F(MatchingTests, WhoLeavesBeforeTheRematchBeginsDoesNotPayForIt) {
    for (const char* news : {"vaultofcoins", "treasureportal"}) server->switches[news] = false;  // popups too
    bool hasBegun = false;
    // Tries leaving after 0, 29, 30, 31 and more frames, until a rematch has begun in spite of it.
    // The jump to 29 skips waits that are well within the time to leave; after that each frame is
    // tried, so the exact border is crossed.
    for (int frames = 0; !hasBegun; frames += frames < 29 ? 29 : 1) {
        SCOPED_TRACE(frames);
        Play();
        ASSERT_TRUE(ReachMatch());
        Resign();
        // Taken after resigning, so the lost match is already paid for and any further loss would
        // come from the rematch.
        const std::int64_t coins = Coins(contexts.playerData()), last = contexts.gameplay().match().Id;
        Tap(ViewsLookup::YouLostPopupViewName, ViewsLookup::YouLostPopupView::PlayAgainButton);
        for (int frame = 0; frame < frames; ++frame) client->loop.Step();
        Tap(ViewsLookup::YouLostPopupViewName, ViewsLookup::YouLostPopupView::CloseButton);
        ASSERT_TRUE(Reach([&] { return !IsShowingNow(popups, MatchPopup::YouLost); }));
        // Long enough for a rematch that is still under way to show itself.
        for (int frame = 0; frame < 90; ++frame) client->loop.Step();
        EXPECT_FALSE(IsShowingNow(popups, GamePopup::Any));
        hasBegun = IsIn(gameFlow, GameState::Gameplay);
        if (hasBegun)
            EXPECT_NE(contexts.gameplay().match().Id, last) << "too late to leave";
        else
            EXPECT_EQ(Coins(contexts.playerData()), coins);
    }
}

TEST_F(MatchingTests, ANewOpponentComesAfterAMatch) {
    contexts.increaseBet().ReplaceIgnoreIncreaseBetPopup("On the same board.");
    Play();
    ASSERT_TRUE(ReachMatch());
    for (int searches = 2; searches <= 3; ++searches) {
        Resign();
        // A second tap, and then a tap on close, must change nothing: the request count below
        // grows by just one a round.
        for (int taps = 0; taps < 2; ++taps) {
            Tap(ViewsLookup::YouLostPopupViewName, ViewsLookup::YouLostPopupView::PlayWithNewOpponentButton);
            client->loop.Step();
        }
        Tap(ViewsLookup::YouLostPopupViewName, ViewsLookup::YouLostPopupView::CloseButton);
        ASSERT_TRUE(Reach(MatchingState::FindingOpponent));
        EXPECT_EQ(OpponentOnTheReel(), "SEARCHING");
        EXPECT_TRUE(IsIn(gameFlow, GameState::Gameplay)) << "the lobby stays away";
        EXPECT_EQ(Requests("MatchingHub.StartMatching"), searches);
        // The last round stops while the search is still running, so that closing it can be tested
        // from inside a finished match.
        if (searches == 2) {
            ASSERT_TRUE(ReachMatch());
        }
    }
    Close();
    EXPECT_TRUE(ReachLobby());
}

TEST_F(MatchingTests, WithoutTheNextBoardThePlayerGoesHome) {
    // Board 2 stays known but its resources can't be found, while the board called unknown has no
    // entry at all. Both must end in the lobby.
    GameInfoEntity& damaged = *GetLevelInfo(contexts.gameInfo(), "2");
    LevelInfoComponent board = damaged.levelInfo();
    board.Name = board.ResourcesAtlasUrl = "nowhere";
    damaged.Put(board);
    for (const char* next : {"2", "unknown"}) {
        SCOPED_TRACE(next);
        Play();
        ASSERT_TRUE(ReachMatch());
        Resign();
        contexts.increaseBet().isNewLevelPlayClicked(true);
        // The next board is named before the flow is finished, so that the ending flow already has
        // somewhere to go.
        gameFlow.ReplaceRestartMatching(next);
        FinishMatchingFlow(matching);
        ASSERT_TRUE(ReachLobby()) << "and not at a result without buttons";
    }
}

/// The host waits for a friend who doesn't come.
TEST_F(MatchingTests, WhoeverInvitesInVainIsBackAtTheTable) {
    using namespace ViewsLookup;
    // Nobody will join, so each invitation has to end through the case's own action or the
    // server's refusal.
    server->rooms.hasGuests = false;
    const struct {
        const char* description;
        std::vector<Trouble> troubles;
        std::function<void()> end;
    } cases[] = {
        {"closed", {}, [&] { Tap(PvFMatchingPopupViewName, PvFMatchingPopupView::CloseButton); }},
        {"too long", {}, [&] { CompleteTimer(contexts.timers(), TimerName::PvFMatching); }},
        {"the server has forgotten it",
         {{.path = "MatchingHub.TryFinishMatching", .count = 100, .delay = 1e6}},
         [&] { Tap(PvFMatchingPopupViewName, PvFMatchingPopupView::CloseButton); }},
        {"refused", {{.path = "MatchingHub.StartPvFMatching", .count = 100, .status = 500}}, [] {}},
    };
    // Lets 30 more frames pass once the table is showing, so the next tap doesn't come in the very
    // frame it appears.
    const auto reachTable = [&] {
        const bool isThere = Reach([&] { return IsShowingNow(popups, MultiplayerPopup::PvFBoardDescriptionPopup); });
        for (int frame = 0; frame < 30; ++frame) client->loop.Step();
        return isThere;
    };
    Tap(TopBarPanelViewName, TopBarPanelView::PlayWithFriendButton);
    for (const auto& [description, troubles, end] : cases) {
        SCOPED_TRACE(description);
        ASSERT_TRUE(reachTable());
        for (const Trouble& trouble : troubles) server->troubles.Add(trouble);
        Tap(PvFBoardDescriptionPopupViewName, PvFBoardDescriptionPopupView::PlayButton);
        // A trouble with a delay concerns only leaving, so the search itself starts. The refused
        // case has no delay and never gets past sending its request.
        ASSERT_TRUE(Reach(troubles.empty() || troubles[0].delay ? MatchingState::FindingOpponent
                                                                : MatchingState::SendMatchingRequest));
        end();
        ASSERT_TRUE(reachTable());
        EXPECT_FALSE(matching.hasMatchingFlow());
        // A timer left running could end the next invitation, as the second case does on purpose.
        EXPECT_EQ(GetTimerEntity(contexts.timers(), TimerName::PvFMatching, TimerStatus::Running), nullptr);
        server->troubles = {};
    }
    Tap(PvFBoardDescriptionPopupViewName, PvFBoardDescriptionPopupView::CloseButton);
    ASSERT_TRUE(Reach([&] { return !contexts.playWithFriends().isPlayWithFriend(); }));
    Play();
    EXPECT_TRUE(ReachMatch()) << "with strangers all is as before";
    // The stake is the 100 of board 1 again, so nothing from the friends' table has stayed.
    EXPECT_EQ(contexts.gameplay().GetGroup(GameplayMatcher::LevelInfo()).single()->levelInfo().Bet, 100);
}

}  // namespace game
