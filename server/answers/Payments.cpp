#include "server/answers/Payments.h"

#include <algorithm>
#include <boost/json.hpp>
#include <map>

#include "backend/records/ConfigSignature.h"
#include "backend/records/MobilePaymentReportResponseData.h"
#include "backend/records/UserInfo.h"
#include "backend/requests/MobilePaymentReportRequest.h"
#include "backend/requests/MobilePaymentStartRequest.h"
#include "practice/Purchases.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Configuration.h"

namespace game::practice {

namespace json = boost::json;

namespace {

struct Offer {
    float dollars;
    std::function<void(Call&)> deliver;
};

}  // namespace

static std::map<std::string, Offer>& Offers() {
    static std::map<std::string, Offer> offers;
    return offers;
}

Product::Product(std::string id, float dollars, std::function<void(Call&)> deliver) {
    Offers()[std::move(id)] = {dollars, std::move(deliver)};
}

static const Answer<MobilePaymentStartRequest> start([](Call& call, const MobilePaymentStartRequest& request) {
    auto& started = call.player->Get<Purchases>().Started;
    if (Offers().contains(request.ProductId) && !std::ranges::count(started, request.ProductId))
        started.push_back(request.ProductId);
});

static bool IsPaid(PracticeServer& server, const std::string& transaction) {
    return std::ranges::any_of(server.players.All(), [&](Player* player) {
        return std::ranges::count(player->Get<Purchases>().Transactions, transaction) > 0;
    });
}

/// The receipt names what was paid for. It comes as JSON that was made the inside of a text; where it is a secret of
/// the store, the client is believed.
static std::string ProductOf(const MobilePaymentReportRequest& request) {
    json::error_code error;
    const json::value text = json::parse('"' + request.Receipt + '"', error);
    const json::value receipt = text.is_string() ? json::parse(text.get_string(), error) : json::value();
    const json::value* product = receipt.is_object() ? receipt.get_object().if_contains("productId") : nullptr;
    return product && product->is_string() ? std::string(product->get_string()) : request.ItemId;
}

/// No application store stands behind this server, so only test purchases count. One that was delivered before succeeds
/// again, that the client may forget it.
static const Answer<MobilePaymentReportRequest> report([](Call& call, const MobilePaymentReportRequest& request) {
    const std::string product = ProductOf(request);
    const auto offer = Offers().find(product);
    if (!request.Test || request.TransactionId.empty() || offer == Offers().end())
        return MobilePaymentReportResponseData{false, request.Receipt, false, request.Test};
    auto& purchases = call.player->Get<Purchases>();
    const bool isFirst = purchases.Transactions.empty();
    std::erase(purchases.Started, product);
    if (IsPaid(call.server, request.TransactionId)) return MobilePaymentReportResponseData{true, {}, false, true};
    purchases.Transactions.push_back(request.TransactionId);
    purchases.Prices.push_back(offer->second.dollars);
    offer->second.deliver(call);
    return MobilePaymentReportResponseData{true, request.Receipt, isFirst, true};
});

static const ConfigPart purchases([](Call& call, ConfigSignature& config) {
    const auto& purchases = call.player->Get<Purchases>();
    config.UserInfo->PendingPurchases = purchases.Started;
    config.UserInfo->HasAnyPurchase = !purchases.Transactions.empty();
});

}  // namespace game::practice
