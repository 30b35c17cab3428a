#include "backend/records/FlowSection.h"
#include "backend/requests/GetFeaturedQueueRequest.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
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
};

}  // namespace

/// The client leaves out what there is no reason for. The last ones may lead straight to a board.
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
    {"Announcement", "announcements", true, false},
    {"QuestUnlocked", "questsfeature", false, true},
    {"QuestCollect", "questsfeature", true, true},
    {"UnlockLocation", "newboards", false, true},
    {"VaultLastChance", "vaultofcoins", true, true},
    {"SpecialSale", "sales", true, false},
    {"EventDrivenSpecialSale", "sales", true, true},
    {"StoreDropPotential", "coinstore", false, true},
    {"FbConnection", "fbconnectionpopup", true, true},
    {"RateUs", "rating", true, true},
    {"Tutorial", "backgammontutorial", true, false},
    {"Welcome", "welcome", true, false},
    {"ConsentPopup", "notifications", false, true},
};

/// Somebody wants to see it next.
static std::string wantedStep;

constexpr std::int64_t emptyPurse = 100, loan = 1'000;

/// As long as there is no store, the innkeeper lends a hand to whoever can't pay the smallest bet and has nothing on a
/// table either.
static void Help(Call& call) {
    const auto& wallet = call.player->Get<practice::Wallet>();
    if (IsOn(call.server, "coinstore") || wallet.Coins + wallet.Stake >= emptyPurse) return;
    MoveCoins(*call.player, loan);
    ShowWallet(call.server, *call.player);
}

static const Answer<GetFeaturedQueueRequest> flow([](Call& call, const GetFeaturedQueueRequest& request) {
    Help(call);
    FlowSection flow;
    if (!wantedStep.empty()) flow.FlowItems.push_back({std::exchange(wantedStep, {})});
    if (!IsOn(call.server, "offers")) return flow;
    // Newcomers have enough to discover.
    const bool isNewcomer = !call.player->Get<practice::Wallet>().HasStaked;
    for (const Step& step : steps)
        if ((request.Type == FlowType::AppLaunch ? step.isAtLaunch : step.isAfterMatch) &&
            IsOn(call.server, step.feature) && !(isNewcomer && step.feature == std::string_view("sales")))
            flow.FlowItems.push_back({step.type});
    return flow;
});

static const Command step("step TreasurePortalForceOpen", "the next thing that the lobby shows by itself",
                          [](PracticeServer&, const Command::Words& words) { wantedStep = words.at(0); });

static const Command offers("offers off", "nothing is shown to whoever arrives in the lobby",
                            [](PracticeServer& server, const Command::Words& words) {
                                server.switches["offers"] = words.at(0) == "on";
                            });

}  // namespace game::practice
