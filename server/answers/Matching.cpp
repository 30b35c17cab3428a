/*
 * Finds a table for a player: by searching on an ordinary board, by searching for a challenge, or
 * by an invitation among friends. Each way builds a Game from a board and passes it to
 * server.rooms, which does the rest. For an invitation the host calls StartPvFMatching without a
 * code and gets one; the guest calls the same method with that code, and a room opens for both.
 */
#include <algorithm>

#include "backend/records/EmptyObject.h"
#include "backend/records/MatchingStartDataTO.h"
#include "backend/records/StartMatchingChallengeInfo.h"
#include "backend/records/StartMatchingInfo.h"
#include "practice/Experience.h"
#include "practice/Invitation.h"
#include "server/Answer.h"
#include "server/HubAnswer.h"
#include "server/Hubs.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Challenge.h"
#include "server/answers/Coupons.h"
#include "server/answers/Friends.h"
#include "server/answers/Profile.h"

namespace game::practice {

static const HubAnswer<StartMatchingInfo, void> search(
    "MatchingHub", "StartMatching", [](HubClient& client, const StartMatchingInfo& wish) {
        const Level board = BoardWithId(client.server, std::stoi(wish.LocationId));
        // Whoever comes back to a match has used the coupon for it before.
        const Room* room = client.server.rooms.Find(client.player);
        // Somebody whose match on this same board is still under way may return without passing
        // the level or coupon test again.
        const bool isThere = room && room->isUnderWay() && room->game.board.LevelId == board.LevelId;
        // The tests stop at the first that holds, so the coupon is looked at last: a player of
        // level 5 on a board from level 3 never gets that far.
        const bool isOpen = isThere || board.MinXpLevel <= client.player.Get<practice::Experience>().Level ||
                            CanPlayWith(client.player, wish.CouponId, board.LevelId);
        if (board.Type != LocationTypeEnum::Backgammon || !isOpen) throw Refusal(403);
        client.server.rooms.Search(client.player, {board});
    });

static const HubAnswer<StartMatchingChallengeInfo, void> searchForChallenge(
    "MatchingHub", "StartEventMatching", [](HubClient& client, const StartMatchingChallengeInfo& wish) {
        // The event and the benchmark together decide the board. The benchmark goes into the Game
        // as well, beside the board.
        const Level board = ChallengeBoard(client.server, client.player, wish.EventId, wish.BenchmarkId);
        client.server.rooms.Search(client.player, {board, wish.BenchmarkId});
    });

static const HubAnswer<EmptyObject, void> stop("MatchingHub", "TryFinishMatching",
                                               [](HubClient& client, const EmptyObject&) {
                                                   client.server.rooms.StopSearch(client.player);
                                               });

static int Invite(HubClient& client, const StartMatchingInfo& wish) {
    auto& invitation = client.player.Get<Invitation>();
    // The code has six digits, 100'000 plus a number below 900'000. It is stored with the player
    // before it is tested, since the test asks who is found by it: anybody but this player means
    // that the code is taken, and another is drawn. Codes of the inn's own hosts are avoided too.
    // Storing it replaces the player's former invitation.
    do invitation = {100'000 + client.server.chance.Below(900'000), wish.BetId, wish.TimerId};
    while (client.server.rooms.hostsOfTheInn.contains(invitation.Code) ||
           WithInvitation(client.server, invitation.Code) != &client.player);
    return invitation.Code;
}

// The place comes from the wish, but bets and time per move come from the host's terms. Host and
// guest both pass the host's id here, so the guest can't bring other terms along.
static Game FriendlyMatch(PracticeServer& server, const StartMatchingInfo& wish, std::int64_t host) {
    const MatchingSettings terms = TermsOf(server, host);
    Level board = BoardWithId(server, std::stoi(wish.LocationId));
    board.MinBet = terms.MinBet;
    board.MaxBet = terms.MaxBet;
    board.SecondsPerMove = terms.SecondsPerMove;
    return {board};
}

static constexpr char invitationIsClosed[] = "This invitation is no longer open.";

static const HubAnswer<MatchingStartDataTO, MatchingStartDataTO> validate(
    "MatchingHub", "ValidateInviteCode", [](HubClient& client, const MatchingStartDataTO& asked) {
        return MatchingStartDataTO{asked.InviteCode, HostOf(client.server, asked.InviteCode) ? "" : invitationIsClosed};
    });

/// Friends meet on the board for invitations, by the code that one has told the other.
static const HubAnswer<StartMatchingInfo, MatchingStartDataTO> meet(
    "MatchingHub", "StartPvFMatching", [](HubClient& client, const StartMatchingInfo& wish) -> MatchingStartDataTO {
        Rooms& rooms = client.server.rooms;
        // Happens before the code is looked at, so even a guest whose code turns out to be closed
        // has left the former room.
        rooms.Leave(client.player);
        if (wish.InviteCode.empty()) {
            const int code = Invite(client, wish);
            rooms.AwaitGuest(client.player, FriendlyMatch(client.server, wish, client.player.id()));
            return {code, ""};
        }
        // Unlike stoi, atoi doesn't throw on text that is no number but gives 0.
        const int code = std::atoi(wish.InviteCode.c_str());
        const std::int64_t host = HostOf(client.server, code);
        if (!host) return {code, invitationIsClosed};
        const Game game = FriendlyMatch(client.server, wish, host);
        // Tested while the invitation is still open: a guest with too few coins doesn't use up the
        // code.
        if (CoinsOf(client.server, client.player.id()) < game.board.MinBet)
            return {code, "You need more coins for that."};
        // Closes the invitation before the room opens, so a player's code brings in one guest. A
        // host who isn't found as a player has nothing to close.
        if (Player* player = WithInvitation(client.server, code)) player->Get<Invitation>() = {};
        rooms.Open(game, host, client.player.id());
        return {code, ""};
    });

}  // namespace game::practice
