/*
 * Plays both sides of a purchase, the shop and the game's own server, with the player's Purchases
 * as the shared books. Products register themselves in Offers(). Paying adds a payment to the
 * books, reporting it to the server delivers the goods and notes the transaction, and confirming
 * it takes the payment out of the books again. The noted transactions stay, which keeps a payment
 * from being delivered twice. A command can decide how the next payment goes wrong.
 */
#include "server/answers/Payments.h"

#include <algorithm>
#include <map>

#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/MobilePaymentReportResponseData.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/MobilePaymentReportRequest.h"
#include "backend/requests/MobilePaymentStartRequest.h"
#include "platform/store/PracticeConfirmationRequest.h"
#include "platform/store/PracticePaymentRequest.h"
#include "platform/store/PracticeShopRequest.h"
#include "practice/Purchases.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"
#include "util/Guid.h"

namespace game::practice {

namespace {

struct Offer {
    std::string title, picture;
    float dollars;
    // Runs when the server accepts a reported payment, not when the player pays.
    std::function<void(Call&)> deliver;
};

}  // namespace

// The map is made at the first call. Products can be static objects in other files, and the order
// in which those are built isn't fixed, so a plain global map might not exist yet.
static std::map<std::string, Offer>& Offers() {
    static std::map<std::string, Offer> offers;
    return offers;
}

Product::Product(std::string id, std::string title, float dollars, std::function<void(Call&)> deliver,
                 std::string picture) {
    // A second product with the same id replaces the first.
    Offers()[std::move(id)] = {std::move(title), std::move(picture), dollars, std::move(deliver)};
}

// The shop, which takes no money but keeps its books as others do.

static std::vector<PracticePayment>& PaymentsOf(Player& player) { return player.Get<Purchases>().Payments; }

static const Answer<PracticeShopRequest> shop([](Call& call, const PracticeShopRequest&) {
    PracticeShop shown;
    for (const auto& [id, offer] : Offers()) shown.Products.push_back({id, offer.title, offer.picture, offer.dollars});
    // By now the money has come.
    for (PracticePayment& payment : PaymentsOf(*call.player)) payment.IsLate = false;
    // Copied after the loop above, so the client already sees the late payments as arrived. Until
    // the shop is asked for, the report below turns them away.
    shown.Payments = PaymentsOf(*call.player);
    return shown;
});

/// What the next payment meets with.
static std::string& Fate() {
    // One word for the whole server, not one for each player: whoever pays next meets with it.
    static std::string fate;
    return fate;
}

// A payment that was delivered but not yet confirmed is still in the books, yet it isn't awaited,
// because its transaction is among those noted.
bool IsAwaited(Player& player, const std::string& product) {
    const auto& delivered = player.Get<Purchases>().Transactions;
    return std::ranges::any_of(PaymentsOf(player), [&](const PracticePayment& payment) {
        return payment.ProductId == product && !std::ranges::count(delivered, payment.TransactionId);
    });
}

/// As in other shops nobody pays again for what is still to come.
static const Answer<PracticePaymentRequest> pay([](Call& call, const PracticePaymentRequest& request) {
    // The fate is used up at once, even if this payment then fails for another reason, such as an
    // unknown product.
    const std::string fate = std::exchange(Fate(), "");
    if (fate == "declined") return PracticePaymentAnswer{{}, StoreFailureReason::PaymentDeclined};
    if (fate == "unavailable") return PracticePaymentAnswer{{}, StoreFailureReason::PurchasingUnavailable};
    if (!Offers().contains(request.ProductId)) return PracticePaymentAnswer{{}, StoreFailureReason::ProductUnavailable};
    if (IsAwaited(*call.player, request.ProductId))
        return PracticePaymentAnswer{{}, StoreFailureReason::ExistingPurchasePending};
    // From here on the payment is in the books, whatever the client hears. After "silent" it hears
    // of a failure, and paying again gives ExistingPurchasePending until the payment is delivered.
    const PracticePayment& payment =
        PaymentsOf(*call.player).emplace_back(ToText(Guid::New()), request.ProductId, fate == "late");
    if (fate == "silent") return PracticePaymentAnswer{{}, StoreFailureReason::Unknown};
    // "twice" lists the same payment two times with one transaction id, so the second report finds
    // it noted and delivers nothing.
    return PracticePaymentAnswer{std::vector(fate == "twice" ? 2 : 1, payment), {}};
});

static const Answer<PracticeConfirmationRequest> confirm([](Call& call, const PracticeConfirmationRequest& request) {
    // An id that isn't in the books changes nothing. The transaction stays noted, so a later
    // report of it still succeeds.
    std::erase_if(PaymentsOf(*call.player),
                  [&](const PracticePayment& payment) { return payment.TransactionId == request.TransactionId; });
});

static const Command fate("shop declined", "the next payment is declined, unavailable, silent, twice or late",
                          [](PracticeServer&, const Command::Words& words) { Fate() = words.at(0); });

// What the game is told by its own server.

static const Answer<MobilePaymentStartRequest> start([](Call& call, const MobilePaymentStartRequest& request) {
    // Holds a product at most once, however often its purchase is started, until a payment for it
    // is delivered. The configuration shows this list as pending purchases.
    auto& started = call.player->Get<Purchases>().Started;
    if (Offers().contains(request.ProductId) && !std::ranges::count(started, request.ProductId))
        started.push_back(request.ProductId);
});

/// Only what the shop has in its books for this player counts, whatever the receipt says. A payment that was delivered
/// before succeeds again, that the client may forget it.
static const Answer<MobilePaymentReportRequest> report([](Call& call, const MobilePaymentReportRequest& request) {
    auto& purchases = call.player->Get<Purchases>();
    // Comes before the search in the books, because a confirmed payment is no longer found there.
    if (std::ranges::count(purchases.Transactions, request.TransactionId))
        return MobilePaymentReportResponseData{true, {}, false, true};
    const auto payment = std::ranges::find(purchases.Payments, request.TransactionId, &PracticePayment::TransactionId);
    if (payment == purchases.Payments.end() || payment->IsLate)
        return MobilePaymentReportResponseData{false, request.Receipt, false, request.Test};
    // Has to be read before the transaction is added below, or no purchase would ever be the
    // first.
    const bool isFirst = purchases.Transactions.empty();
    // Throws if the product is no longer offered; at this point nothing in the books has changed.
    const Offer& offer = Offers().at(payment->ProductId);
    std::erase(purchases.Started, payment->ProductId);
    purchases.Transactions.push_back(request.TransactionId);
    purchases.Prices.push_back(offer.dollars);
    // The store knows what the player usually pays.
    call.player->Get<EventsUpdate>().UpdStore = true;
    // Comes after the bookkeeping, so what is delivered can already count on the purchase being
    // noted.
    offer.deliver(call);
    return MobilePaymentReportResponseData{true, request.Receipt, isFirst, true};
});

static const ConfigPart purchases([](Call& call, ConfigSignature& config) {
    const auto& purchases = call.player->Get<Purchases>();
    config.UserInfo->PendingPurchases = purchases.Started;
    config.UserInfo->HasAnyPurchase = !purchases.Transactions.empty();
});

}  // namespace game::practice
