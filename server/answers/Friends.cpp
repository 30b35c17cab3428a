#include "server/answers/Friends.h"

#include <algorithm>

#include "backend/records/InvitationPopupInfo.h"
#include "backend/records/PvFConfig.h"
#include "backend/requests/GetPvFConfigRequest.h"
#include "backend/requests/GetPvFInvitationSettingsRequest.h"
#include "backend/requests/MobileRecentRecipientChunkRequest.h"
#include "practice/Invitation.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Profile.h"

namespace game::practice {

static const std::vector<PlayWithFriendsBetSettings> bets{
    {"1", 100, 1'600, 0, true}, {"2", 500, 8'000, 0, false}, {"3", 2'500, 40'000, 0, false}};
static const std::vector<PlayWithFriendsTimerSettings> timers{{"1", 60, true}, {"2", 40, false}, {"3", 20, false}};

template <class T>
static const T& Chosen(const std::vector<T>& list, const std::string& id) {
    const auto found = std::ranges::find(list, id, &T::Id);
    return found == list.end() ? list.front() : *found;
}

MatchingSettings FriendlyMatch(const std::string& betId, const std::string& timerId) {
    const PlayWithFriendsBetSettings& bet = Chosen(bets, betId);
    return {bet.MinBet, bet.MaxBet, Chosen(timers, timerId).SecondsPerMove};
}

Player* WithInvitation(PracticeServer& server, int code) {
    for (Player* player : server.players.All())
        if (code && player->Get<Invitation>().Code == code && server.hubs.IsHere(*player)) return player;
    return nullptr;
}

static const Answer<GetPvFConfigRequest> config([](Call&, const GetPvFConfigRequest&) {
    return PvFConfig{bets, timers};
});

static const Answer<GetPvFInvitationSettingsRequest> invitation([](Call& call,
                                                                   const GetPvFInvitationSettingsRequest& request) {
    InvitationPopupInfo info;
    Player* host = WithInvitation(call.server, request.InviteCode);
    if (!host && request.InviteCode != codeOfInnkeeper) {
        info.ErrorMessage = "This invitation is no longer open.";
        return info;
    }
    const Invitation open = host ? host->Get<Invitation>() : Invitation();
    const MatchingSettings match = FriendlyMatch(open.BetId, open.TimerId);
    const UserDetails details = DetailsOf(call.server, host ? host->id() : innkeeper);
    return InvitationPopupInfo{match.MinBet,      match.SecondsPerMove, details.Name,
                               details.AvatarUrl, details.Xp_level,     {}};
});

/// Nobody is written to from here: the client's platform sends its invitations itself.
static const Answer<MobileRecentRecipientChunkRequest> recipients([](Call&, const MobileRecentRecipientChunkRequest&) {
});

}  // namespace game::practice
