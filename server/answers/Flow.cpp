#include "server/answers/Flow.h"

#include <algorithm>

#include "backend/records/EventsUpdate.h"
#include "backend/records/FlowSection.h"
#include "backend/records/RateUsUpdateData.h"
#include "backend/requests/GetFeaturedQueueRequest.h"
#include "practice/LastWin.h"
#include "practice/Record.h"
#include "practice/Wallet.h"
#include "practice/Wishes.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Economy.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

/// Something that the client may show in the lobby.
struct Step {
    const char* type;
    /// Which it belongs to.
    const char* feature;
    bool isAtLaunch;
    bool isAfterMatch;
    /// 0: sent whenever the lobby asks. Else an offer: sent only after Wish(), so many days apart.
    int rest = 0;
};

}  // namespace

/// The client leaves out what there is no reason for. Of the wishes the first goes before the others. The last steps
/// may lead straight to a board.
constexpr Step steps[] = {
    {"ForceUpdate", "forceupdate", true, false},
    {"FbConnectBonus", "fbconnectionpopup", true, false},
    {"BtbPromotionEnd", "breaktheboard", true, true},
    {"PendingSpinWheel", "spinwheel", true, false},
    {"SpinWheel", "spinwheel", true, false},
    {"ChallengeTimeIsOver", "challengeunity", true, true},
    {"AchievedItems", "achievements", true, true},
    {"CoinItemCoupon", "coupons", true, false},
    {"LocationCoupon", "coupons", true, false},
    {"QuestUnlocked", "questsfeature", false, true},
    {"QuestCollect", "questsfeature", true, true},
    {"UnlockLocation", "newboards", false, true},
    {"VaultLastChance", "vaultofcoins", true, true},
    {"EventDrivenSpecialSale", "sales", true, true, 1},
    {"Announcement", "announcements", true, false, 1},
    {"SpecialSale", "sales", true, false, 7},
    {"StoreDropPotential", "coinstore", false, true, 1},
    {"ConsentPopup", "notifications", false, true, 7},
    {"RateUs", "rating", true, true, 7},
    {"FbConnection", "fbconnectionpopup", true, true, 7},
    {"Tutorial", "backgammontutorial", true, false},
    {"Welcome", "welcome", true, false},
};

constexpr int matchesBetweenWishes = 3;
constexpr std::string_view stars = "RateUs";

/// Somebody wants to see it next.
static std::string wantedStep;

/// Of these features alone; of all if there are none.
static Command::Words wantedFeatures;

static bool IsWanted(const Step& step) {
    return wantedFeatures.empty() || std::ranges::count(wantedFeatures, step.feature);
}

/// As long as there is no store, the innkeeper lends a hand to whoever can't pay the smallest bet and has nothing on a
/// table either.
static void Help(Call& call) {
    const auto& wallet = call.player->Get<practice::Wallet>();
    if (IsOn(call.server, "coinstore") || wallet.Coins + wallet.Stake >= economy::emptyPurse) return;
    MoveCoins(*call.player, economy::loan);
    ShowWallet(call.server, *call.player);
}

static int MatchesOf(Player& player) {
    const auto& record = player.Get<practice::Record>();
    return record.Wins + record.Losses;
}

void Wish(Player& player, const std::string& step) { player.Get<practice::Wishes>().Open.push_back(step); }

bool IsFirstEvening(Player& player) {
    std::int64_t& first = player.Get<practice::Wishes>().First;
    if (!first) first = Now();
    return Now() < first + secondsOfDay / 2;
}

void LeaveInPeace(Player& player, int matches) {
    int& peace = player.Get<practice::Wishes>().Peace;
    peace = std::max(peace, MatchesOf(player) + matches);
}

/// Whoever can't pay for a match is glad of any offer. Others want to play.
static bool IsMomentFor(Player& player, const Step& wish) {
    const auto& wishes = player.Get<practice::Wishes>();
    const bool hasRested = std::ranges::none_of(wishes.Told, [&](const practice::ToldWish& told) {
        return told.Step == wish.type && Today() < told.Day + wish.rest;
    });
    // Whoever has lost since, or gambled the win away, isn't in the mood for it.
    const bool isInMood = wish.type != stars || player.Get<LastWin>().Coins;
    return hasRested && isInMood && std::ranges::count(wishes.Open, wish.type) &&
           ((MatchesOf(player) >= wishes.Peace && !IsFirstEvening(player)) ||
            player.Get<practice::Wallet>().Coins < economy::emptyPurse);
}

static void Tell(Player& player, const Step& wish) {
    auto& wishes = player.Get<practice::Wishes>();
    std::erase_if(wishes.Told, [&](const practice::ToldWish& told) { return told.Step == wish.type; });
    wishes.Told.push_back({wish.type, Today()});
    wishes.Open.clear();
    LeaveInPeace(player, matchesBetweenWishes);
    // The client asks for them when it hears why.
    if (wish.type == stars)
        player.Get<EventsUpdate>().UpdRateus =
            std::make_shared<RateUsUpdateData>(RateUsUpdateData{RateUsEvent::WinsGamesInARow});
}

static const Answer<GetFeaturedQueueRequest> flow([](Call& call, const GetFeaturedQueueRequest& request) {
    Help(call);
    FlowSection flow;
    if (!wantedStep.empty()) flow.FlowItems.push_back({std::exchange(wantedStep, {})});
    if (!IsOn(call.server, "offers")) return flow;
    for (const Step& step : steps) {
        if (!(request.Type == FlowType::AppLaunch ? step.isAtLaunch : step.isAfterMatch) || !IsWanted(step) ||
            !IsOn(call.server, step.feature) || (step.rest && !IsMomentFor(*call.player, step)))
            continue;
        flow.FlowItems.push_back({step.type});
        if (step.rest) Tell(*call.player, step);
    }
    call.player->Get<practice::Wishes>().Open.clear();
    return flow;
});

static const Command step("step TreasurePortalForceOpen", "the next thing that the lobby shows by itself",
                          [](PracticeServer&, const Command::Words& words) { wantedStep = words.at(0); });

static const Command offers("offers coupons sales", "shows whoever arrives in the lobby only these features; on, off",
                            [](PracticeServer& server, const Command::Words& words) {
                                const bool isForAll = words.at(0) == "on" || words[0] == "off";
                                wantedFeatures = isForAll ? Command::Words() : words;
                                // Fails if there is none of that name.
                                for (const std::string& feature : wantedFeatures) IsOn(server, feature);
                                server.switches["offers"] = words[0] != "off";
                            });

}  // namespace game::practice
