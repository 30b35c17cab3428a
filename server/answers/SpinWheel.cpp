/*
 * Offers the wheel of fortune and settles its spins, one free each day and more for money. The
 * configuration and the pending answer hand out the numbers that a client sends back, and Spin
 * accepts only those numbers. A purchase raises Paid, and a paid spin moves one from Paid to
 * Spent, which also changes the next valid number. Both kinds of spin request end in Spin, so they
 * share its checks and its memory of the last result.
 */
#include "server/answers/SpinWheel.h"

#include <algorithm>
#include <span>

#include "backend/records/ExtraSpin.h"
#include "backend/records/PendingSpinWheelResponse.h"
#include "backend/records/SpinPendingWheelResponse.h"
#include "backend/records/SpinWheelConfigSignature.h"
#include "backend/requests/GetPendingSpinWheelRequest.h"
#include "backend/requests/GetSpinWheelConfigRequest.h"
#include "backend/requests/SpinPendingWheelRequest.h"
#include "backend/requests/SpinWheelRequest.h"
#include "practice/Wallet.h"
#include "practice/Wheel.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Economy.h"
#include "server/answers/Flow.h"
#include "server/answers/Items.h"
#include "server/answers/Payments.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

using economy::bonusOfDays, economy::bonusOfFriend, economy::extraFactor, economy::Slice;

constexpr char product[] = "wheel.spin";

/// Free spins are numbered by their day, paid ones from here on: a repeated request is known by its number.
constexpr int firstPaidId = 1'000'000;

// Spent grows with each paid spin, so each gets a number of its own: 1000000 for the first,
// 1000001 for the second.
static int PaidId(const practice::Wheel& wheel) { return firstPaidId + wheel.Spent; }

// The smaller wheel is the first half of the table. As both start at the same place, an index into
// this span also fits economy::wheel.
static std::span<const Slice> Slices(const PracticeServer& server) {
    return std::span(economy::wheel).first(std::size(economy::wheel) / (IsOn(server, "largewheel") ? 1 : 2));
}

static std::vector<Prize> Prizes(const PracticeServer& server, int factor) {
    std::vector<Prize> prizes;
    for (const Slice& slice : Slices(server)) {
        // Numbers start at 1 in table order, and Spin reports place + 1 to match.
        const int id = static_cast<int>(prizes.size()) + 1;
        if (slice.item)
            prizes.push_back({id, slice.amount * factor, "VirtualItem", PictureOf(server, ItemWithId(slice.item))});
        else
            prizes.push_back({id, slice.amount * factor, "Coins", server.http.url() + "/art/coins/coin.png"});
    }
    return prizes;
}

static ExtraSpin Extra(const PracticeServer& server, int id) {
    ExtraSpin extra;
    extra.Id = id;
    extra.Prizes = Prizes(server, extraFactor);
    extra.Multiplier = std::to_string(extraFactor);
    extra.SpinPrice = economy::extraDollars;
    // The factor is written out in this text, while Multiplier follows extraFactor; change them
    // together.
    extra.SpinAgainTxt = "Spin again for 5x prizes!";
    extra.ProductId = extra.ItemGuid = extra.ItemProductId = product;
    return extra;
}

// Only CountDay sets Day, so paid spins leave the free one untouched.
bool HasFreeSpin(Player& player) { return player.Get<practice::Wheel>().Day != Today(); }

static const Answer<GetSpinWheelConfigRequest> config([](Call& call, const GetSpinWheelConfigRequest&) {
    const auto& wheel = call.player->Get<practice::Wheel>();
    SpinWheelConfigSignature config;
    config.Id = static_cast<int>(Today());
    config.Prizes = Prizes(call.server, 1);
    if (!IsFirstEvening(*call.player))
        config.ExtraSpin = std::make_shared<ExtraSpin>(Extra(call.server, PaidId(wheel)));
    config.IsDailySpin = HasFreeSpin(*call.player);
    config.Status = "ok";
    return config;
});

static const Answer<GetPendingSpinWheelRequest> pending([](Call& call, const GetPendingSpinWheelRequest&) {
    const auto& wheel = call.player->Get<practice::Wheel>();
    // The number is 0 while no paid spin is waiting.
    const int id = wheel.Paid ? PaidId(wheel) : 0;
    return PendingSpinWheelResponse{std::make_shared<ExtraSpin>(Extra(call.server, id)), "ok"};
});

static const Product spin(
    product, "Another spin", economy::extraDollars, [](Call& call) { ++call.player->Get<practice::Wheel>().Paid; },
    "wheel/small");

/// The inn has thanked once for each.
static int FriendsBroughtBy(Player& player) {
    return static_cast<int>(std::ranges::count_if(player.Get<practice::Wallet>().Gifts,
                                                  [](const std::string& gift) { return gift.starts_with("friend "); }));
}

// The old Day must be read before it is overwritten. A gap starts the row again at 1, so the index
// below never drops under 0, and a row longer than the table keeps earning its last bonus.
static void CountDay(Player& player, practice::Wheel& wheel) {
    wheel.DaysInRow = wheel.Day == Today() - 1 ? wheel.DaysInRow + 1 : 1;
    wheel.Day = Today();
    MoveCoins(player, bonusOfDays[std::min<std::size_t>(wheel.DaysInRow, std::size(bonusOfDays)) - 1]);
}

static const SpinWheelSpinResultSignature& Spin(Call& call, int id) {
    auto& wheel = call.player->Get<practice::Wheel>();
    // A repeated request gets the stored result and neither pays nor draws again. This has to come
    // first, because after the spin its number no longer passes the checks below.
    if (id == wheel.LastId) return wheel.LastSpin;
    // Decided before CountDay and the counters change the very fields it reads.
    const bool isFree = id == Today() && wheel.Day != id, isPaid = id == PaidId(wheel) && wheel.Paid;
    if (!isFree && !isPaid) throw Refusal(403);
    if (isFree) {
        CountDay(*call.player, wheel);
    } else {
        --wheel.Paid;
        ++wheel.Spent;
    }
    const int place = call.server.chance.Below(static_cast<int>(Slices(call.server).size()));
    const Slice& won = economy::wheel[place];
    const int amount = won.amount * (isFree ? 1 : extraFactor);
    if (won.item)
        GiveItem(*call.player, won.item, amount);
    else
        MoveCoins(*call.player, amount);

    wheel.LastId = id;
    // Starts from an empty result, or a paid spin would still show the friends' bonus of an
    // earlier free one.
    wheel.LastSpin = {};
    wheel.LastSpin.Success = true;
    wheel.LastSpin.WinningID = place + 1;
    wheel.LastSpin.DaysInRow = isFree ? wheel.DaysInRow : 0;
    wheel.LastSpin.BonusDaysInRow.assign(std::begin(bonusOfDays), std::end(bonusOfDays));
    if (isFree) {
        wheel.LastSpin.BonusPerFriend = bonusOfFriend;
        wheel.LastSpin.TotalFriends = FriendsBroughtBy(*call.player);
        MoveCoins(*call.player, bonusOfFriend * wheel.LastSpin.TotalFriends);
    }
    wheel.LastSpin.SpinsLeft = wheel.Paid;
    return wheel.LastSpin;
}

static const Answer<SpinWheelRequest> spinWheel([](Call& call, const SpinWheelRequest& request) {
    return Spin(call, request.Id);
});

static const Answer<SpinPendingWheelRequest> spinPending([](Call& call, const SpinPendingWheelRequest& request) {
    return SpinPendingWheelResponse{true, Spin(call, request.Id).WinningID};
});

}  // namespace game::practice
