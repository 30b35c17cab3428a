/*
 * Plays purchases through the whole client against a practice server and a practice store, and
 * compares what the popups tell the player with what the server has booked. The fixture signs in
 * as a guest and enters the lobby; a test then places an order, answers the store's question and
 * waits for the result popup. Commands set the store's behaviour or disturb requests before an
 * order is placed. Client and server live on through a test, so balances and request counts carry
 * over from one purchase to the next.
 */
#include <random>
#include <set>

#include "Application.h"
#include "WholeGame.h"
#include "backend/records/UpdSpecialsale.h"
#include "backend/records/WalletData.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Purchases.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/sales/SpecialSales.h"
#include "engine/platform/HostPage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Purchases.h"
#include "platform/store/PracticePurchaseView.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "practice/Purchases.h"
#include "server/Command.h"
#include "server/answers/Wallet.h"
#include "views/ConsentPopupView.h"
#include "views/DynamicSpecialSalePopupView.h"
#include "views/PurchaseResultPopupView.h"
#include "views/SignInView.h"

using testing::Contains;
using testing::StartsWith;
using testing::UnorderedElementsAreArray;

namespace game {
namespace {

constexpr int packageCoins = 5000;

class PurchaseTests : public WholeGame {
protected:
    void SetUp() override {
        WholeGame::SetUp();
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::SignIn) && gameFlow.isShowSignIn(); }));
        Tap(ViewsLookup::SignInViewName, ViewsLookup::SignInView::PlayAsGuest);
        ASSERT_TRUE(Reach([&] { return IsShowingNow(contexts.popup(), PlatformPopup::ConsentPopup); }));
        Tap(ViewsLookup::ConsentPopupViewName, ViewsLookup::ConsentPopupView::Accept);
        EnterLobby();
    }

    // Needed again after each Start. The switch is set before the wait, so the server has it by
    // the time the lobby opens.
    void EnterLobby() {
        server->switches["offers"] = false;
        ASSERT_TRUE(Reach([&] { return IsIn(gameFlow, GameState::Lobby); }));
    }

    practice::Purchases& Books() { return server->players.All().at(0)->Get<practice::Purchases>(); }
    std::int64_t Coins() { return practice::WalletOf(*server->players.All().at(0)).Coins; }
    void Command(const std::string& line) { practice::Command::Run(*server, line); }

    void BuyPackage() {
        Buy(contexts, {.ItemId = "coins.5000",
                       .ProductId = "coins.5000",
                       .StoreId = "1",
                       .PriceUsd = .99f,
                       .Source = "Bankroll"});
    }
    // The question opens some time after the order, so AnswerOpen is tried until it reports that
    // it has answered one. False means that no question came in time.
    bool Answer(bool isPaying) {
        return Reach([=] { return PracticePurchaseView::AnswerOpen(isPaying); });
    }
    /// Waits for the next result, and closes its popup.
    std::optional<PurchaseResultPopupComponent> Result() {
        if (!Reach([&] { return IsShowingNow(contexts.popup(), EconomyPopup::PurchaseResult); })) return {};
        // Copied before the tap, because the popup's entity may be gone once the popup has closed.
        const auto result = GetPopupEntity(contexts.popup(), EconomyPopup::PurchaseResult)->purchaseResultPopup();
        Tap(ViewsLookup::PurchaseResultPopupViewName, ViewsLookup::PurchaseResultPopupView::OkButton);
        // Without this wait a second call could take the same popup for the next result.
        Reach([&] { return !IsShowingNow(contexts.popup(), EconomyPopup::PurchaseResult); });
        return result;
    }
};

/// Whatever happens on the way: who has paid gets it, and gets it once.
TEST_F(PurchaseTests, WhatWasPaidForIsDeliveredOnce) {
    const std::int64_t before = Coins();
    std::set<std::string> paid;
    // Payments leave the list once they are settled, so their ids are gathered frame by frame. The
    // set counts a payment seen in many frames once.
    const auto watch = [&] {
        for (const PracticePayment& payment : Books().Payments) paid.insert(payment.TransactionId);
    };
    const unsigned seed = 12;
    std::mt19937 random(seed);
    // Gives 0 to end - 1: below(3) is 0, 1 or 2, and so true in two cases of three.
    const auto below = [&](int end) { return static_cast<int>(random() % end); };
    const auto oneOf = [&](const std::vector<std::string>& words) {
        return words[below(static_cast<int>(words.size()))];
    };

    int cancelled = 0, restarts = 0;
    for (int i = 0; i < 60; ++i) {
        if (below(3)) Command("shop " + oneOf({"declined", "unavailable", "silent", "twice", "late"}));
        for (int troubles = below(3); troubles > 0; --troubles)
            Command(oneOf({"fail", "garble", "delay"}) + " " +
                    oneOf({"/shop", "/shop/pay", "/shop/confirm", "/mobile/payment/report"}) + " " +
                    std::to_string(below(4) ? 1 + below(4) : 20));
        BuyPackage();
        const bool isPaying = below(5);
        cancelled += !isPaying;
        // From 0 to 1799 frames pass, so the next order or a restart can cut in at any stage of
        // this one. The question may not open in that time, which is why AnswerOpen is called
        // directly and its return value ignored.
        for (int frames = below(60 * 30); frames > 0; --frames) {
            client->loop.Step();
            PracticePurchaseView::AnswerOpen(isPaying);
            watch();
        }
        // About one round in four ends with a restart, perhaps with a payment still unsettled,
        // which must then be delivered afterwards.
        if (below(4) == 0) {
            ++restarts;
            Start();
            EnterLobby();
        }
    }
    // With the troubles cleared and the client started afresh, nothing should hold back an open
    // payment, so the list has to run empty.
    server->troubles = {};
    Start();
    EnterLobby();
    EXPECT_TRUE(Reach([&] { return Books().Payments.empty(); }));

    // Had hardly anyone paid, cancelled or restarted, the checks below would pass without proving
    // much.
    EXPECT_GT(paid.size(), 10u);
    EXPECT_GT(cancelled, 3);
    EXPECT_GT(restarts, 5);
    // An id booked twice fails here just as a missing one does, because the matcher pairs the
    // elements one to one.
    EXPECT_THAT(Books().Transactions, UnorderedElementsAreArray(paid));
    EXPECT_EQ(Coins(), before + static_cast<std::int64_t>(paid.size()) * packageCoins);
}

TEST_F(PurchaseTests, ThePlayerHearsHowEachPurchaseEnded) {
    const std::int64_t before = Coins();
    // Failures are expected first, in the order listed, and successes after them. A late shop
    // gives one pending failure and then one success; a refusal gives one failure and nothing
    // more.
    const struct {
        const char* disturbance;
        bool isPaying;
        std::vector<StoreFailureReason> failures;
        int successes;
    } cases[] = {
        {"shop paid", true, {}, 1},
        {"shop paid", false, {StoreFailureReason::UserCancelled}, 0},
        {"shop unavailable", true, {StoreFailureReason::PurchasingUnavailable}, 0},
        {"shop twice", true, {}, 1},
        // The report is repeated until it has been answered.
        {"fail /mobile/payment/report 3", true, {StoreFailureReason::ExistingPurchasePending}, 1},
        // The money is on its way, and comes.
        {"shop late", true, {StoreFailureReason::ExistingPurchasePending}, 1},
    };
    int packages = 0;
    for (const auto& [disturbance, isPaying, failures, successes] : cases) {
        SCOPED_TRACE(disturbance);
        const int questions = Requests("/api/wallet");
        Command(disturbance);
        BuyPackage();
        ASSERT_TRUE(Answer(isPaying));
        for (const StoreFailureReason reason : failures) {
            const auto result = Result();
            ASSERT_TRUE(result && !result->Success);
            EXPECT_EQ(result->FailureReason, reason);
            EXPECT_EQ(result->Source, "Bankroll");
        }
        for (int i = 0; i < successes; ++i) {
            const auto result = Result();
            EXPECT_TRUE(result && result->Success);
        }
        // A sale that went through without a failure asks for the wallet exactly once, even under
        // "shop twice".
        if (failures.empty()) {
            EXPECT_EQ(Requests("/api/wallet"), questions + 1);
        }
        EXPECT_FALSE(IsPurchasing(contexts));
        // The total grows along the table: packages is 1, 1, 1, 2, 3 and 4 after the six cases, so
        // the last balance is 20000 above the first.
        EXPECT_EQ(Coins(), before + (packages += successes) * packageCoins);
    }

    // Nobody pays again for what is still to come.
    Command("shop late");
    // Both orders meet the pending failure, yet one delivery follows, which makes five packages or
    // 25000 coins in the whole test.
    for (int i = 0; i < 2; ++i) {
        BuyPackage();
        ASSERT_TRUE(Answer(true));
        const auto result = Result();
        EXPECT_TRUE(result && result->FailureReason == StoreFailureReason::ExistingPurchasePending);
    }
    const auto result = Result();
    EXPECT_TRUE(result && result->Success);
    EXPECT_FALSE(Result());
    EXPECT_EQ(Coins(), before + ++packages * packageCoins);
}

/// It only says how its sale has ended, and only that is shown: the coins are what the server says.
TEST_F(PurchaseTests, ThePageAroundTheGameSellsInItsOwnWay) {
    TestApplication page;
    page.hasPage = true;
    contexts.dI().ReplaceApplicationHolder(&page);
    const auto say = [](const char* action) { engine::PageMessages().Next({"CatchJsAction", action}); };
    const StoreItemComponent package{.Category = "chips", .Price = .99f, .ItemProductId = "coins.5000"};
    // The two literals join into one string, matched as a prefix, so whatever follows store_id is
    // left open. The result's Source is the Bankroll of click_source, not the Coins Store of
    // source.
    const char order[] =
        R"(page.bg.user.facebook.purchase({"product": "chips","item_id": "coins.5000","item_guid": "",)"
        R"("source": "Coins Store","click_source": "Bankroll","store_id": "1",)";
    const std::int64_t before = Coins();
    // Success and purchaseFail share the reason Unknown, so isSuccess has to be checked as well to
    // tell them apart.
    const struct {
        const char* answer;
        bool isSuccess;
        StoreFailureReason failure;
    } cases[] = {
        {"purchaseSuccess", true, StoreFailureReason::Unknown},
        {"purchaseCancel", false, StoreFailureReason::UserCancelled},
        {"purchaseFail", false, StoreFailureReason::Unknown},
    };
    for (const auto& [answer, isSuccess, failure] : cases) {
        SCOPED_TRACE(answer);
        // An order left from the previous round would satisfy the wait below at once.
        page.calls.clear();
        Buy(contexts, CoinStorePurchaseRequest(contexts, package, "Bankroll", "1"));
        ASSERT_TRUE(Reach([&] { return testing::Value(page.calls, Contains(StartsWith(order))); }));
        say(answer);
        const auto result = Result();
        ASSERT_TRUE(result);
        EXPECT_EQ(result->Success, isSuccess);
        EXPECT_EQ(result->FailureReason, failure);
        EXPECT_EQ(result->Source, "Bankroll");
        // The sale has ended already, so a further success must not bring up a second popup.
        say("purchaseSuccess");
        EXPECT_FALSE(Result()) << "nothing is being sold";
    }
    // Here the sale starts on the page and not with Buy. The frame in between lets the game take
    // up the beginning before it hears of the end.
    say("purchaseBeginTopStore");
    client->loop.Step();
    say("purchaseSuccess");
    EXPECT_EQ(Result().value().Source, "JS Top Panel");
    EXPECT_EQ(Coins(), before);
}

TEST_F(PurchaseTests, AnOfferAfterAnEventStaysUntilItIsBoughtOrDeclined) {
    const PopupAlias alias = GetSpecialSalePopupAlias(contexts.gameInfo());
    const auto isOffered = [&](const std::string& id) {
        return Reach([&] {
            return IsShowingNow(contexts.popup(), alias) &&
                   GetPopupEntity(contexts.popup(), alias)->specialSale().Id == id;
        });
    };
    const auto announce = [&](const std::string& id, std::int64_t coins) {
        UpdSpecialsale sale{.Type = SpecialSaleType::EventDriven, .Event = SpecialSaleActivationEvent::Win, .Id = id};
        sale.Price = 1;
        sale.ItemProductId = "coins.5000";
        sale.Items.push_back({.Type = SpecialSaleItemType::coins, .Amount = coins});
        contexts.gameInfo().CreateEntity().AddPendingSpecialSale(std::make_shared<UpdSpecialsale>(sale));
        client->loop.Step();
    };
    const auto tap = [&](int element) { Tap(ViewsLookup::DynamicSpecialSalePopupViewName, element); };
    ASSERT_EQ(alias, EconomyPopup::DynamicSpecialSale);

    // Both cost the same, so 200 coins beat 100. The worse offer is not expected again: next
    // follows the purchase, and after that nothing.
    announce("better", 200);
    announce("worse", 100);
    ASSERT_TRUE(ShowPendingSpecialSale(contexts));
    ASSERT_TRUE(isOffered("better"));
    announce("next", 300);
    tap(ViewsLookup::DynamicSpecialSalePopupView::Buy);
    ASSERT_TRUE(Answer(false));
    ASSERT_TRUE(Result());
    ASSERT_TRUE(isOffered("better")) << "nothing was bought";
    tap(ViewsLookup::DynamicSpecialSalePopupView::Buy);
    ASSERT_TRUE(Answer(true));
    ASSERT_TRUE(Result());
    ASSERT_TRUE(isOffered("next"));
    tap(ViewsLookup::DynamicSpecialSalePopupView::Close);
    EXPECT_TRUE(Reach([&] { return !contexts.gameInfo().hasEventDrivenSpecialSale(); }));
    // Waits in vain for a popup of any kind; a leftover offer would turn up here.
    EXPECT_FALSE(Reach([&] { return IsShowingNow(contexts.popup(), GamePopup::Any); }));
}

}  // namespace
}  // namespace game
