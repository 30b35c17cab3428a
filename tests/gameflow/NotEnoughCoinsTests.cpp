/*
 * Checks which coin package the out-of-coins popup offers for a shortage and a last purchase. The
 * fixture stocks three packages, Lack() reports a shortage, and the test runs each case through
 * the same contexts, closing the popups in between.
 */
#include "gameflow/GameFlow.h"
#include "popups/EconomyPopup.h"

namespace game {

class NotEnoughCoinsTests : public GameFlowTests {
protected:
    NotEnoughCoinsTests() {
        systems.Initialize();
        for (const auto& [price, amount] : {std::pair{9.99f, 20'000}, {1.99f, 1'000}, {4.99f, 5'000}})
            contexts.gameInfo().CreateEntity().Put(StoreItemComponent{.Price = price, .Amount = amount});
    }

    void Lack(std::int64_t coins) {
        GameFlowEntity& shortage = gameFlow.CreateEntity();
        shortage.AddNotEnoughCoins(coins);
        shortage.AddOOCCallPoint("'Play'");
    }
};

TEST_F(NotEnoughCoinsTests, ThePlayerIsOfferedTheUsualPackageIfItIsEnough) {
    // The package at the last price is offered if it covers the shortage, as 4.99 does for 2'000.
    // For 6'000 the offer moves up to 20'000, which also has to do for 30'000, a shortage that no
    // package covers.
    const struct {
        std::int64_t missing;
        float lastPurchase;
        std::int64_t offered;
    } cases[] = {
        {2'000, 4.99f, 5'000}, {6'000, 4.99f, 20'000}, {30'000, 4.99f, 20'000}, {500, 0, 1'000},
        {2'000, 0, 5'000},     {500, 50, 20'000},      {0, 4.99f, 5'000},
    };
    for (const auto& [missing, lastPurchase, offered] : cases) {
        contexts.gameInfo().Put(StoreComponent{.LastPurchase = lastPurchase});
        Lack(missing);
        Lack(1'000'000);
        Step();
        const PopupEntity* popup = GetPopupEntity(contexts.popup(), EconomyPopup::OutOfCoins);
        ASSERT_NE(popup, nullptr);
        EXPECT_EQ(popup->notEnoughCoins().CoinsRequired, missing) << "the first one counts";
        EXPECT_EQ(popup->storeItem().Amount, offered) << missing << " after " << lastPurchase;
        KillAllPopups(contexts.popup());
        Step();
    }
}

}  // namespace game
