/*
 * Plays whole matches through visitors, clients with connections of their own to the guest's
 * server. A test sets what a visitor does on its turn (act) or when offered a double (answer),
 * starts a search or a meeting, and lets PlayUntil step network, stage and visitors by turns until
 * a condition holds. What a visitor heard, its board and its ends are then compared with the coins
 * in the wallet. Visit takes whoever signed in last, so a second player needs SignIn first.
 */
#include <chrono>

#include "Guest.h"
#include "Visitor.h"
#include "practice/Invitation.h"
#include "practice/Wallet.h"
#include "server/answers/Boards.h"
#include "server/answers/Friends.h"

using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;

namespace game::practice {
namespace {

class MatchTests : public Guest {
protected:
    MatchTests() {
        Run("coins 1000000");
        Run("switch checkers off");  // whose next one would bring coins too
    }

    std::unique_ptr<Visitor> Visit() {
        Run("xp 1000000");  // so that no further level brings coins
        return std::make_unique<Visitor>(userId, server->http.url());
    }

    template <class TCondition>
    void PlayUntil(std::initializer_list<Visitor*> visitors, TCondition isDone) {
        // However many frames that takes: on a busy machine the network needs its time.
        using std::chrono::steady_clock;
        // Real time, not the stage's clock, which moves with the frames.
        const auto end = steady_clock::now() + std::chrono::minutes(2);
        // The condition is looked at first, so nothing is stepped if it holds already.
        for (int frames = 1; !isDone() && steady_clock::now() < end; ++frames) {
            // Cuts the connections of the player signed in last, whichever visitors are playing.
            if (cuts && frames % cuts == 0) server->hubs.Cut(*server->players.Find(userId));
            network.RunFrame();
            Frame();
            for (Visitor* visitor : visitors) visitor->Run();
        }
        // Ends only this method; the test itself goes on after a failure here.
        ASSERT_TRUE(isDone());
    }
    void PlayToTheEnd(Visitor& visitor) {
        // The count is taken when the condition is made, so ends of earlier matches don't satisfy
        // it.
        PlayUntil({&visitor}, [&, before = visitor.ends.size()] { return visitor.ends.size() > before; });
    }

    /// After so many frames each; 0: never.
    int cuts = 0;
};

/// What the loser pays, from the board and the stake at the end.
std::int64_t CoinsOf(const Visitor& visitor, const Level& level) {
    // The board is seen from the visitor's side, who is Player there whether they won or not.
    const bool isWon = visitor.ends.back().WinnerId == visitor.id;
    const Side winner = isWon ? GameplayPlayerType::Player : GameplayPlayerType::Opponent, loser = winner.Other();
    int factor = 1;
    // Counts only if the winner has all 15 checkers out and the loser none: double, or triple if
    // the loser's rearmost is at 6 or lower. A stake of 100 then costs 200 or 300.
    if (winner.Count(visitor.board, Side::Out) == 15 && loser.Count(visitor.board, Side::Out) == 0)
        factor = loser.Rearmost(visitor.board) <= 6 ? 3 : 2;
    // Under the Jacoby rule gammons count only after a double, and a stake still at the lowest bet
    // shows that there was none.
    if (level.JacobyRule && visitor.stake == level.MinBet) factor = 1;
    // The highest bet limits the multiplied stake as well.
    return std::min(visitor.stake * factor, level.MaxBet);
}

}  // namespace

TEST_F(MatchTests, EveryMatchEndsAndTheCoinsAddUp) {
    // A turn of the visitor's: if they offer a double, the answer is told and the turn starts
    // again.
    const std::string mine =
        "CanDouble TurnStarted (TurnStarted (DoubleRequest TurnStarted )?DoubleResponse CanDouble TurnStarted )?";
    // A turn of the opponent's, who may offer a double before rolling.
    const std::string theirs =
        "TurnStarted (DoubleRequest TurnStarted DoubleResponse TurnStarted )?RolledDice OpponentMove ";
    // An offer that isn't accepted ends the match in the middle of a turn, whichever side made it.
    const std::string refusal = "TurnStarted (DoubleRequest TurnStarted |DoubleResponse )";
    // A cut line has the start told again.
    const std::string match =
        "(Started )+(" + theirs + ")?(" + mine + theirs + ")*(" + mine + ")?(" + refusal + ")?Ended ";

    const auto visitor = Visit();
    visitor->repeats = visitor->offers = 30;
    visitor->acceptances = visitor->thoughts = 80;
    // Breaks the line again and again at changing points of a match; none of that may alter the
    // course or the coins.
    cuts = 301;
    for (const int board : {1, 4, 9, 10}) {
        visitor->Search(board);
        // Waits for this so that the clearing below removes it: the pattern begins with "Started".
        PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("MatchingFound "); });
        const Level level = BoardWithId(*server, board);
        for (int i = 0; i < 8; ++i) {
            SCOPED_TRACE(level.LevelName + ' ' + std::to_string(i));
            // Read before the match starts, because the stake leaves the wallet then.
            const std::int64_t before = Coins();
            visitor->heard.clear();
            // The first match comes from the search above.
            if (i > 0) visitor->Rematch();
            PlayToTheEnd(*visitor);
            const MatchEndInfo& end = visitor->ends.back();
            EXPECT_THAT(visitor->heard, MatchesRegex(match));
            EXPECT_EQ(end.Coins, CoinsOf(*visitor, level));
            // What one side loses the other wins, with nothing kept back.
            EXPECT_EQ(Coins() - before, end.WinnerId == userId ? end.Coins : -end.Coins);
        }
        visitor->heard.clear();
    }
    EXPECT_THAT(complaints, IsEmpty());
}

TEST_F(MatchTests, AMatchEndsBeforeItsTime) {
    const auto visitor = Visit();
    const struct {
        int board;
        EndGameReason reason;
        std::function<void()> act;
    } cases[] = {
        {1, EndGameReason::ChoseToLose, [&] { visitor->Call(gameplayhub::Method::EndMatch); }},
        {1, EndGameReason::OpponentLeave, [&] { visitor->Leave(); }},
        {1, EndGameReason::MoveTimeOut, [] {}},
        {9, EndGameReason::MatchTimeOut, [] {}},
        {1, EndGameReason::HackerInSetTurn,
         [&] {
             visitor->Call(gameplayhub::Method::Roll, RollDiceInfo());
             // After a proper roll, a single step across 23 points, which no dice give. The server
             // has to notice and end the match.
             visitor->Call(gameplayhub::Method::Move, MoveInfo{{{"0", "23"}}, BoardState(visitor->board)});
         }},
    };
    for (const auto& [board, reason, act] : cases) {
        SCOPED_TRACE(ToText(reason));
        const std::int64_t before = Coins();
        visitor->act = act;
        visitor->Search(board);
        PlayToTheEnd(*visitor);
        EXPECT_EQ(visitor->ends.back().EndReason, reason);
        EXPECT_NE(visitor->ends.back().WinnerId, userId);
        // Nobody doubled, so each of these ends costs the lowest bet and no more.
        EXPECT_EQ(before - Coins(), BoardWithId(*server, board).MinBet);
    }
}

TEST_F(MatchTests, BothSidesMayDoubleAgainUpToTheHighestBet) {
    const auto visitor = Visit();
    // Takes the offer and doubles once more in the same answer.
    visitor->answer = [&] { visitor->Call(gameplayhub::Method::DoubleRequest, std::string("Beaver")); };
    const std::int64_t before = Coins();
    // Ordered before the search, for the match that comes next. The opponent is so far ahead that
    // they offer a double.
    Run("position 12:15 2:-10");
    visitor->Search(1);
    PlayToTheEnd(*visitor);
    EXPECT_THAT(visitor->heard, HasSubstr("DoubleRequest TurnStarted TurnStarted DoubleRequest TurnStarted"));
    // The board starts at 100, so this is four doublings: 200, 400, 800, 1600. The loss below is
    // no higher, although the visitor has no checker out.
    EXPECT_EQ(visitor->stake, 1600);
    EXPECT_EQ(before - Coins(), 1600);
}

TEST_F(MatchTests, WhoeverComesBackToAnOfferIsAskedAgain) {
    const auto visitor = Visit();
    // The first offer is met with a new start, as from a client that lost its connection, and only
    // the second is declined. The flag lives in the lambda and is set on the first call.
    visitor->answer = [&, isBack = false]() mutable {
        if (std::exchange(isBack, true))
            visitor->Call(gameplayhub::Method::DoubleRequest, std::string("Decline"));
        else
            visitor->Call(gameplayhub::Method::Start, visitor->match.MatchingId);
    };
    Run("position 12:15 2:-10");
    visitor->Search(1);
    PlayToTheEnd(*visitor);
    // The start is told anew and the offer with it; otherwise the visitor would wait for a
    // question that never comes.
    EXPECT_THAT(visitor->heard, HasSubstr("Started TurnStarted DoubleRequest TurnStarted Ended"));
}

TEST_F(MatchTests, WhoeverLosesTheThreadMayStillDouble) {
    const auto visitor = Visit();
    // Starts anew on the first turn and then does nothing, so that what was heard last stays the
    // last.
    visitor->act = [&, isBack = false]() mutable {
        if (!std::exchange(isBack, true)) visitor->Call(gameplayhub::Method::Start, visitor->match.MatchingId);
    };
    visitor->Search(1);
    PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("Started CanDouble TurnStarted "); });
}

TEST_F(MatchTests, WhoeverDoesNotAcceptADoublePaysTheStakeOnce) {
    const std::pair<EndGameReason, std::function<void(Visitor&)>> cases[] = {
        {EndGameReason::DeclineDoubleOffer,
         [](Visitor& visitor) { visitor.Call(gameplayhub::Method::DoubleRequest, std::string("Decline")); }},
        {EndGameReason::ChoseToLose, [](Visitor& visitor) { visitor.Call(gameplayhub::Method::EndMatch); }},
        {EndGameReason::OpponentLeave, [](Visitor& visitor) { visitor.Leave(); }},
        {EndGameReason::MoveTimeOut, [](Visitor&) {}},
    };
    for (const auto& [reason, refuse] : cases) {
        SCOPED_TRACE(ToText(reason));
        const auto visitor = Visit();
        visitor->answer = [&] { refuse(*visitor); };
        const std::int64_t before = Coins();
        Run("position 12:15 2:-10");  // a gammon is as good as won
        visitor->Search(1);
        PlayToTheEnd(*visitor);
        EXPECT_EQ(visitor->ends.back().EndReason, reason);
        // Refusing ends the match at the stake before the double, even in a position that promises
        // a gammon.
        EXPECT_EQ(visitor->ends.back().WinType, MatchWinType::Normal);
        EXPECT_EQ(before - Coins(), BoardWithId(*server, 1).MinBet);
    }
}

TEST_F(MatchTests, AMatchThatEndsWithTheServerCostsNothing) {
    const auto visitor = Visit();
    const std::int64_t before = Coins();
    // Keeps the match in the visitor's first turn until the server goes.
    visitor->act = [] {};
    visitor->Search(1);
    PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("CanDouble TurnStarted "); });
    // The stake is gone from the wallet as soon as the match runs, so the full sum at the end
    // means that it was given back.
    EXPECT_EQ(Coins(), before - 100);
    Start();
    PlayToTheEnd(*visitor);
    EXPECT_EQ(visitor->ends.back().EndReason, EndGameReason::GameClosed);
    EXPECT_EQ(Coins(), before);

    visitor->heard.clear();
    visitor->Search(1);
    // The search must have reached the old server, or the restart would come before it and
    // interrupt nothing.
    PlayUntil({visitor.get()}, [&] { return server->received().back().path == "MatchingHub.StartMatching"; });
    Start();
    PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("MatchingFailed "); });
}

TEST_F(MatchTests, WhoeverOpensTheGameAnewGoesOnWithTheirMatch) {
    auto visitor = Visit();
    const std::int64_t coins = Coins();
    visitor->Search(1);
    PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("RolledDice OpponentMove "); });
    const auto table = visitor->match.MatchingId;
    // A copy, as the visitor is destroyed before it's compared.
    const Board board = visitor->board;

    // The old client has to be gone before the new one connects, as when the game is closed and
    // opened.
    visitor.reset();
    visitor = std::make_unique<Visitor>(userId, server->http.url());
    visitor->hubs.GameplayConnect([] {}, server->http.url());
    PlayUntil({visitor.get()}, [&] { return visitor->heard == "Started "; });
    EXPECT_EQ(visitor->board, board);
    // Searching leads back to the table already taken, which its id shows below; no second stake
    // is due.
    visitor->Search(1);
    PlayToTheEnd(*visitor);
    EXPECT_EQ(visitor->match.MatchingId, table);
    const MatchEndInfo& end = visitor->ends.back();
    EXPECT_EQ(Coins() - coins, end.WinnerId == userId ? end.Coins : -end.Coins);
}

TEST_F(MatchTests, NobodyWaitsForeverForWhoeverWasFound) {
    const auto visitor = Visit();
    const std::int64_t before = Coins();
    visitor->Search(1);
    PlayUntil({visitor.get()}, [&] { return visitor->heard.ends_with("MatchingFound "); });
    // Only the stage's time passes: neither network nor visitor is stepped, so nobody answers for
    // the player.
    for (int frames = 0; frames < 650; ++frames) Frame();  // the player's device sleeps
    PlayUntil({visitor.get()}, [&] { return !visitor->heard.ends_with("MatchingFound "); });
    EXPECT_THAT(visitor->heard, testing::EndsWith("MatchingFound OpponentLeft "));
    EXPECT_EQ(Coins(), before);
}

TEST_F(MatchTests, WhoSignsInElsewhereCanComeBackUntilThereIsAThirdPlace) {
    const auto here = Visit();
    PlayUntil({here.get()}, [&] { return here->hubs.ApiConnectionState() == ConnectionState::Connected; });
    SignIn("device-1");
    const auto there = Visit();
    const auto stateIs = [](const auto& client, ConnectionState state) {
        return client->hubs.ApiConnectionState() == state;
    };
    // Two sessions of one player may be connected side by side.
    PlayUntil({here.get(), there.get()},
              [&] { return stateIs(here, ConnectionState::Connected) && stateIs(there, ConnectionState::Connected); });
    SignIn("device-1");
    // The third sign-in closes the oldest session and leaves the second.
    PlayUntil({here.get(), there.get()},
              [&] { return stateIs(here, ConnectionState::Closed) && stateIs(there, ConnectionState::Connected); });
}

TEST_F(MatchTests, FriendsMeetByACodeAndPlayUntilOneLeaves) {
    const auto host = Visit();
    // Taken before the next sign-in, which makes userId the guest's.
    Player& hosting = *server->players.Find(userId);
    SignIn("device-2");
    const auto guest = Visit();
    Player& visiting = *server->players.Find(userId);
    const auto allCoins = [&] { return hosting.Get<Wallet>().Coins + visiting.Get<Wallet>().Coins; };
    const std::int64_t before = allCoins();

    host->offers = guest->offers = 30;
    host->Meet("");
    // 0 until the server has made the invitation, so it serves as a condition too.
    const auto code = [&] { return hosting.Get<Invitation>().Code; };
    PlayUntil({host.get()}, code);
    // Empties the guest's wallet for the first attempt; the sum in before still counts these
    // coins.
    const std::int64_t purse = std::exchange(visiting.Get<Wallet>().Coins, 0);
    const auto calls = [&] {
        return std::ranges::count(server->received(), "MatchingHub.StartPvFMatching", &PracticeServer::Request::path);
    };
    guest->Meet(std::to_string(code()));
    // The host's call was the first. Waiting for the guest's makes sure that the open invitation
    // was really tried.
    PlayUntil({host.get(), guest.get()}, [&] { return calls() == 2; });
    EXPECT_TRUE(code()) << "who can't pay leaves the invitation open";
    visiting.Get<Wallet>().Coins = purse;
    guest->Meet(std::to_string(code()));
    for (std::size_t matches = 1; matches <= 10; ++matches) {
        PlayUntil({host.get(), guest.get()},
                  [&] { return host->ends.size() == matches && guest->ends.size() == matches; });
        const MatchEndInfo &one = host->ends.back(), &other = guest->ends.back();
        EXPECT_EQ(one.WinnerId, other.WinnerId);
        // Each match gives one point to one side, so after the third the scores add up to 3.
        EXPECT_EQ(one.PlayerScore + other.PlayerScore, matches);
        // Coins only pass between the two.
        EXPECT_EQ(allCoins(), before);
        // Cleared before the guest asks, or the comparison would find the last match in front of
        // the question.
        host->heard.clear();
        guest->Rematch();
        PlayUntil({host.get(), guest.get()}, [&] { return host->heard == "PlayAgain "; });
        // The next match needs the consent of both.
        host->Rematch();
    }
    PlayUntil({host.get(), guest.get()}, [&] { return host->heard.find("Started ") != std::string::npos; });
    guest->Leave();
    PlayUntil({host.get(), guest.get()}, [&] { return host->heard.ends_with("Ended OpponentLeft "); });
}

TEST_F(MatchTests, AnInvitationEndsWhenItsHostGoes) {
    auto host = Visit();
    for (const bool comesBack : {true, false}) {
        host->Meet("");
        const Invitation& invitation = server->players.Find(userId)->Get<Invitation>();
        PlayUntil({host.get()}, [&] { return WithInvitation(*server, invitation.Code); });
        // Visit() runs before the old visitor is destroyed, so the host is back before the old
        // connection goes. The invitation must end all the same.
        host = comesBack ? Visit() : nullptr;
        // No visitor is left to step; the server has to notice by itself.
        PlayUntil({}, [&] { return !WithInvitation(*server, invitation.Code); });
    }
}

TEST_F(MatchTests, OnlyTheOtherSideOfTheTableIsWrittenTo) {
    const auto host = Visit();
    SignIn("device-2");
    const auto guest = Visit();
    const auto write = [&](const std::string& text) {
        MakeSimpleCall(guest->contexts.backend(), chathub::Method::SendMessage, ChatMessageTO{0, host->id, text, {}});
        // The call is done once none is pending; the host then runs once more to take in what has
        // arrived.
        PlayUntil({host.get(), guest.get()}, [&] { return guest->contexts.backend().count() == 0; });
        host->Run();
    };
    // Nobody moves, so apart from the messages nothing happens that could be heard.
    host->act = guest->act = [] {};
    write("Good evening!");
    EXPECT_THAT(host->heard, Not(HasSubstr("Message"))) << "they don't know each other";

    host->Meet("");
    const Invitation& invitation = server->players.Find(host->id)->Get<Invitation>();
    PlayUntil({host.get(), guest.get()}, [&] { return invitation.Code; });
    guest->Meet(std::to_string(invitation.Code));
    PlayUntil({host.get(), guest.get()}, [&] { return host->heard.ends_with("TurnStarted "); });
    host->heard.clear();
    write(std::string(197, '!'));
    write("Good evening!");
    // One message out of two: the one with 197 characters was too long and wasn't passed on.
    EXPECT_EQ(host->heard, "Message ");
}

TEST_F(MatchTests, TheInnkeeperPlaysWithWhoeverKnowsHisCode) {
    const auto visitor = Visit();
    // No other guest is there and nobody made an invitation; this code alone brings an opponent.
    visitor->Meet("246810");
    PlayToTheEnd(*visitor);
    EXPECT_EQ(visitor->match.Opponent.Template.Name, "Old Brock");
}

TEST_F(MatchTests, ASearchMayFail) {
    const auto visitor = Visit();
    const auto fails = [&] {
        PlayUntil({visitor.get()}, [&] { return !visitor->heard.empty(); });
        // Empties what was heard, so that the second search is judged by its own answer.
        return std::exchange(visitor->heard, "") == "MatchingFailed ";
    };
    visitor->Search(1);
    // Takes back the search while it's still running.
    MakeSimpleCall(visitor->contexts.backend(), matchinghub::Method::TryFinishMatching);
    EXPECT_TRUE(fails());

    // Half of the 100 that board 1 asks for.
    Run("coins 50");
    visitor->Search(1);
    EXPECT_TRUE(fails());
}

}  // namespace game::practice
