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
        const bool isOpen = board.MinXpLevel <= client.player.Get<practice::Experience>().Level ||
                            CanPlayWith(client.player, wish.CouponId, board.LevelId);
        if (board.Type != LocationTypeEnum::Backgammon || !isOpen) throw Refusal(403);
        client.server.rooms.Search(client.player, {board});
    });

static const HubAnswer<StartMatchingChallengeInfo, void> searchForChallenge(
    "MatchingHub", "StartEventMatching", [](HubClient& client, const StartMatchingChallengeInfo& wish) {
        const Level board = ChallengeBoard(client.server, client.player, wish.EventId, wish.BenchmarkId);
        client.server.rooms.Search(client.player, {board, wish.BenchmarkId});
    });

static const HubAnswer<EmptyObject, void> stop("MatchingHub", "TryFinishMatching",
                                               [](HubClient& client, const EmptyObject&) {
                                                   client.server.rooms.StopSearch(client.player);
                                               });

static int Invite(HubClient& client, const StartMatchingInfo& wish) {
    auto& invitation = client.player.Get<Invitation>();
    do invitation = {100'000 + client.server.chance.Below(900'000), wish.BetId, wish.TimerId};
    while (invitation.Code == codeOfInnkeeper || WithInvitation(client.server, invitation.Code) != &client.player);
    return invitation.Code;
}

static constexpr char invitationIsClosed[] = "This invitation is no longer open.";

static const HubAnswer<MatchingStartDataTO, MatchingStartDataTO> validate(
    "MatchingHub", "ValidateInviteCode", [](HubClient& client, const MatchingStartDataTO& asked) {
        const bool isOpen = asked.InviteCode == codeOfInnkeeper || WithInvitation(client.server, asked.InviteCode);
        return MatchingStartDataTO{asked.InviteCode, isOpen ? "" : invitationIsClosed};
    });

/// Friends meet on the board for invitations, by the code that one has told the other.
static const HubAnswer<StartMatchingInfo, MatchingStartDataTO> meet(
    "MatchingHub", "StartPvFMatching", [](HubClient& client, const StartMatchingInfo& wish) -> MatchingStartDataTO {
        client.server.rooms.Leave(client.player);
        if (wish.InviteCode.empty()) return {Invite(client, wish), ""};
        const int code = std::atoi(wish.InviteCode.c_str());
        Player* host = WithInvitation(client.server, code);
        if (host == &client.player || (!host && code != codeOfInnkeeper)) return {code, invitationIsClosed};
        const Invitation invitation = host ? host->Get<Invitation>() : Invitation();
        const MatchingSettings settings = FriendlyMatch(invitation.BetId, invitation.TimerId);
        if (CoinsOf(client.server, client.player.id()) < settings.MinBet)
            return {code, "You need more coins for that."};

        Level board = BoardWithId(client.server, std::stoi(wish.LocationId));
        board.MinBet = settings.MinBet;
        board.MaxBet = settings.MaxBet;
        board.SecondsPerMove = settings.SecondsPerMove;
        if (host) host->Get<Invitation>() = {};
        client.server.rooms.Open({board}, host ? host->id() : innkeeper, client.player.id());
        return {code, ""};
    });

}  // namespace game::practice
