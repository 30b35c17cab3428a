/*
 * Finds who stands behind an invitation code and on what terms they play. A code belongs either to
 * a player who is connected or to one of the inn's folk, whom the console can assign. HostOf
 * settles which, and TermsOf turns the host's chosen ids into stakes and a time per move. The
 * invitation popup is built from both, with the host's profile added.
 */
#include "server/answers/Friends.h"

#include <algorithm>

#include "backend/records/InvitationPopupInfo.h"
#include "backend/records/PvFConfig.h"
#include "backend/requests/GetPvFConfigRequest.h"
#include "backend/requests/GetPvFInvitationSettingsRequest.h"
#include "practice/Invitation.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Profile.h"

namespace game::practice {

// The first entry of each list is also the fallback for an unknown id, so it should stay the usual
// choice. The upper bet is 16 times the lower one.
static const std::vector<PlayWithFriendsBetSettings> bets{
    {"1", 100, 1'600, 0, true}, {"2", 500, 8'000, 0, false}, {"3", 2'500, 40'000, 0, false}};
static const std::vector<PlayWithFriendsTimerSettings> timers{{"1", 60, true}, {"2", 40, false}, {"3", 20, false}};

template <class T>
static const T& Chosen(const std::vector<T>& list, const std::string& id) {
    // The result refers into the list passed in, which must outlive it and must not be empty.
    const auto found = std::ranges::find(list, id, &T::Id);
    return found == list.end() ? list.front() : *found;
}

Player* WithInvitation(PracticeServer& server, int code) {
    // Code 0 matches nobody. A player who has the code but isn't connected is passed over, and the
    // search goes on.
    for (Player* player : server.players.All())
        if (code && player->Get<Invitation>().Code == code && server.hubs.IsHere(*player)) return player;
    return nullptr;
}

std::int64_t HostOf(PracticeServer& server, int code) {
    // Players come before the folk, so a connected player's code hides an equal one in
    // hostsOfTheInn.
    if (const Player* player = WithInvitation(server, code)) return player->id();
    const auto folk = server.rooms.hostsOfTheInn.find(code);
    return folk == server.rooms.hostsOfTheInn.end() ? 0 : folk->second;
}

MatchingSettings TermsOf(PracticeServer& server, std::int64_t host) {
    Player* player = server.players.Find(host);
    // The folk have no player record to read, so they get a default Invitation. For a player with
    // bet "2" and timer "3" the terms are 500 to 8'000 coins and 20 seconds a move.
    const Invitation invitation = player ? player->Get<Invitation>() : Invitation();
    const PlayWithFriendsBetSettings& bet = Chosen(bets, invitation.BetId);
    return {bet.MinBet, bet.MaxBet, Chosen(timers, invitation.TimerId).SecondsPerMove};
}

static const Answer<GetPvFConfigRequest> config([](Call&, const GetPvFConfigRequest&) {
    return PvFConfig{bets, timers};
});

static const Answer<GetPvFInvitationSettingsRequest> invitation([](Call& call,
                                                                   const GetPvFInvitationSettingsRequest& request) {
    const std::int64_t host = HostOf(call.server, request.InviteCode);
    // This has to come before TermsOf, which would give ordinary terms even for host 0.
    if (!host) {
        InvitationPopupInfo closed;
        closed.ErrorMessage = "This invitation is no longer open.";
        return closed;
    }
    const MatchingSettings match = TermsOf(call.server, host);
    const UserDetails details = DetailsOf(call.server, host);
    return InvitationPopupInfo{match.MinBet,      match.SecondsPerMove, details.Name,
                               details.AvatarUrl, details.Xp_level,     {}};
});

static const Command invite("invitation 482913 5",
                            "one of the inn's folk invites by that code; 0: nobody does any more",
                            [](PracticeServer& server, const Command::Words& words) {
                                const int code = std::stoi(words.at(0)), host = std::stoi(words.at(1));
                                if (host < 0 || host > folkOfTheInn)
                                    throw std::runtime_error("They have the numbers 1 to 16.");
                                // Replaces an earlier host of that code. Storing 0 closes it,
                                // since HostOf returns 0 for no host as well.
                                server.rooms.hostsOfTheInn[code] = host;
                            });

static const Command guests("guests off", "nobody at the inn takes a player's invitation",
                            [](PracticeServer& server, const Command::Words& words) {
                                // Any word but "on" counts as off.
                                server.rooms.hasGuests = words.at(0) == "on";
                            });

}  // namespace game::practice
