/*
 * Describes coupons to the client, pays them out and offers one at login. A coupon has no state of
 * its own: it counts as used once its gift name is among the Gifts in the player's wallet. The
 * popup, the payment, the login offer and the right to enter a board are all tied to that name.
 */
#include "server/answers/Coupons.h"

#include <algorithm>

#include "backend/records/ConfigSignature.h"
#include "backend/records/CouponCollectData.h"
#include "backend/records/CouponData.h"
#include "backend/records/Cpn.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/CouponCollectRequest.h"
#include "backend/requests/GetCouponRequest.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "server/answers/Flow.h"
#include "server/answers/Quests.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Coupon {
    std::string_view id;
    const char* title;
    const char* description;
    /// Whoever is led to a board can pay there.
    std::int64_t coins;
    /// Where it leads; 0: nowhere.
    int board;
};

}  // namespace

// The first one is what the login offers, so the order matters.
constexpr Coupon coupons[] = {
    {"HEARTH", "A seat by the fire", "The innkeeper slides a few coins across the table.", 1'000, 0},
    {"LANTERN", "A lantern for the road", "Tonight there is a game under the old tree.", 750, 10},
};

// HEARTH becomes "coupon HEARTH". Payment and lookup must share this name; with another prefix or
// id, coupons already used would look new.
static std::string GiftOf(const Coupon& coupon) { return "coupon " + std::string(coupon.id); }

static bool IsUsed(Player& player, const Coupon& coupon) {
    return std::ranges::count(player.Get<practice::Wallet>().Gifts, GiftOf(coupon)) > 0;
}

bool CanPlayWith(Player& player, const std::string& couponId, int boardId) {
    const auto coupon = std::ranges::find(coupons, couponId, &Coupon::id);
    // Holding the id isn't enough: the coupon must have been collected and must lead to this very
    // board. LANTERN, once used, opens board 10 and no other.
    return coupon != std::end(coupons) && coupon->board == boardId && IsUsed(player, *coupon);
}

static const Answer<GetCouponRequest> issue([](Call& call, const GetCouponRequest& request) {
    CouponData data;
    const auto coupon = std::ranges::find(coupons, request.CpnId, &Coupon::id);
    if (coupon == std::end(coupons)) {
        data.ErrorMessage = "There is no such coupon.";
        return data;
    }
    data.Id = request.CpnId;
    data.Type = coupon->board ? "location" : "item";
    data.IsNew = !IsUsed(*call.player, *coupon);
    data.Title = coupon->title;
    data.Description = coupon->description;
    data.Text = coupon->board ? "Play there, with a little extra in your purse." : "coins";
    // A used coupon shows "OK" whatever its kind. Unused, LANTERN says "Play" and HEARTH
    // "Collect".
    data.Button = !data.IsNew ? "OK" : coupon->board ? "Play" : "Collect";
    data.Amount = coupon->coins;
    data.Background = call.server.http.url() + "/art/prizes/voucher.png";
    // Without a picture it says how many coins there are.
    if (coupon->board) data.Image = call.server.http.url() + "/art/objects/duel.png";
    return data;
});

static const Answer<CouponCollectRequest> collect([](Call& call, const CouponCollectRequest& request) {
    const auto coupon = std::ranges::find(coupons, request.CpnId, &Coupon::id);
    if (coupon == std::end(coupons)) throw Refusal(404);
    PayOnce(*call.player, GiftOf(*coupon), coupon->coins);
    // The client gets the board as text, "10" for LANTERN, and an empty text when the coupon leads
    // nowhere.
    return CouponCollectData{coupon->board ? std::to_string(coupon->board) : "", false};
});

static const ConfigPart welcome([](Call& call, ConfigSignature& config) {
    // One present at a time; a newcomer has others.
    if (!IsOn(call.server, "coupons") || !call.player->Get<practice::Wallet>().HasStaked ||
        IsUsed(*call.player, coupons[0]) || HasQuestToCollect(call.server, *call.player))
        return;
    config.UserInfo->Cpn = std::make_shared<Cpn>(Cpn{std::string(coupons[0].id)});
    // With five matches played, wishes wait until the sixth, unless the purse is nearly empty.
    // Logging in again without a match doesn't lengthen the wait.
    LeaveInPeace(*call.player, 1);
});

}  // namespace game::practice
