/*
 * Gives coins once for a rating and once for a connected account, and chooses when to ask for
 * either. The configuration part announces the same amounts that the answers pay. After a match
 * the result parts look at the player's state and raise a wish for the fitting popup, and the
 * client's requests then lead to the payment.
 */
#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/InvFriends.h"
#include "backend/records/Invite.h"
#include "backend/records/Popups.h"
#include "backend/records/Promotion.h"
#include "backend/records/RateUs.h"
#include "backend/requests/AckFbConnectPopupShownRequest.h"
#include "backend/requests/GetFbConnectionBonusRequest.h"
#include "backend/requests/RateAppRequest.h"
#include "platform/LoginType.h"
#include "practice/Account.h"
#include "practice/Record.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Flow.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"

/// Thanks for a rating and for a connected account.
namespace game::practice {

// Shown in the configuration and paid by the answers, so one change keeps both in step.
constexpr std::int64_t coinsForRating = 500, coinsForConnection = 1'000;
constexpr int winsBeforeRating = 3;

static const ConfigPart config([](Call& call, ConfigSignature& config) {
    config.Promotion = std::make_shared<Promotion>();
    config.Promotion->Url = call.server.http.url() + "/art/backgrounds/splash.png";
    config.Promotion->RateUs = std::make_shared<RateUs>();
    config.Promotion->RateUs->BonusAmount = coinsForRating;
    config.Promotion->RateUs->StoreMinRate = 4;
    // Popups must exist by now, unlike Promotion, which is created above and replaces any earlier
    // one.
    config.Popups->Invite = std::make_shared<Invite>();
    config.Popups->Invite->InvFriends = std::make_shared<InvFriends>();
    config.Popups->Invite->InvFriends->FbConnectAmount = coinsForConnection;
});

static const Answer<RateAppRequest> rate([](Call& call, const RateAppRequest& request) {
    // Any rating from 1 to 5 earns the same; the number of stars does not change the payment.
    if (request.Stars < 1 || request.Stars > 5) throw Refusal(400);
    PayOnce(*call.player, "rating", coinsForRating);
});

static const ResultPart wins("rating", [](PracticeServer&, Player& player, const MatchResult&) {
    // The same word that the rating is paid under, so whoever has been paid is not asked again.
    // Change both together.
    const bool hasRated = std::ranges::count(player.Get<practice::Wallet>().Gifts, "rating") > 0;
    if (!hasRated && player.Get<practice::Record>().Streak >= winsBeforeRating && !IsFirstEvening(player))
        Wish(player, "RateUs");
});

static const Answer<GetFbConnectionBonusRequest> connected([](Call& call, const GetFbConnectionBonusRequest&) {
    // The coins depend on a login that the server has stored, not on the client's word. The wallet
    // is shown either way, paid or not.
    if (std::ranges::any_of(call.player->Get<Account>().Logins,
                            [](const std::string& login) { return login.starts_with(ToText(LoginType::Facebook)); }))
        PayOnce(*call.player, "connection", coinsForConnection);
    ShowWallet(call.server, *call.player);
});

/// A present for whoever has lost much, and whom no other service knows yet.
static const ResultPart lowBalance("fbconnectionpopup", [](PracticeServer&, Player& player, const MatchResult&) {
    constexpr std::int64_t nearlyEmpty = 1'000;
    // Any login at all rules the player out, and so does a purse of 1000; 999 still qualifies.
    if (!player.Get<Account>().Logins.empty() || player.Get<practice::Wallet>().Coins >= nearlyEmpty) return;
    Wish(player, "FbConnection");
    player.Get<EventsUpdate>().FbConnectionPopupLowBalance = true;
});

// Nothing is kept; the empty handler only gives the request an answer.
static const Answer<AckFbConnectPopupShownRequest> seen([](Call&, const AckFbConnectPopupShownRequest&) {});

}  // namespace game::practice
