/*
 * Sells coins in fixed packages and fills the store window for the client. Each package is
 * registered as two products, at its usual and its sale amount, and the window names the product
 * that fits the amount it shows. The amount is thus part of the product's name and ties the window
 * to what a purchase gives. The sale command flips the switch that the window reads and flags the
 * store as changed; opening the store clears that flag.
 */
#include "backend/records/CurrencyData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/LocalizedCurrencyData.h"
#include "backend/records/ResponceRoot.h"
#include "backend/records/ResponceStoreData.h"
#include "backend/requests/GetLocalizeCurrencyRequest.h"
#include "backend/requests/TryGetStoreRequest.h"
#include "economy/store/HeavyLoss.h"
#include "practice/Purchases.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Flow.h"
#include "server/answers/Items.h"
#include "server/answers/Payments.h"
#include "server/answers/Results.h"
#include "server/answers/Sales.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"
#include "util/Numbers.h"

namespace game::practice {

namespace {

/// Goes with the coins.
struct Extra {
    // An item of 0 marks an empty place, which both the purchase and the window skip.
    int item = 0, uses = 0;
};

struct Package {
    int id;
    const char *name, *picture;
    std::int64_t coins;
    float dollars;
    Extra extras[2] = {};

    /// On sale there are half as many again.
    std::int64_t Coins(bool isSale) const { return isSale ? coins * 3 / 2 : coins; }
};

}  // namespace

// The name is the key between window and purchase, so two packages must not share an amount, not
// even one's sale amount with another's usual one.
static std::string ProductOf(std::int64_t coins) { return "coins." + std::to_string(coins); }

constexpr Package packages[] = {
    {1, "A handful", "handful", 5'000, .99f},
    {2, "A pouch", "pouch", 18'000, 2.99f},
    {3, "A purse", "purse", 35'000, 4.99f},
    {4, "A jar", "jar", 80'000, 9.99f},
    {5, "A strongbox", "strongbox", 180'000, 19.99f},
    {6, "A chest", "chest", 500'000, 49.99f, {{4, 10}}},
    {7, "The cellar", "cellar", 1'200'000, 99.99f, {{6, 25}, {14, 10}}},
};

/// Whoever has an account at the practice service pays in euros.
static const Answer<GetLocalizeCurrencyRequest> currency("/v2.8/me", [](Call&, const GetLocalizeCurrencyRequest&) {
    return LocalizedCurrencyData{std::make_shared<CurrencyData>(CurrencyData{100, 1.1f, .91f, "EUR"}), ""};
});

// Both amounts are always registered, so a purchase begun during a sale still finds its product
// after the sale ends. A handful becomes coins.5000 and coins.7500. The handlers keep a reference
// to the package, which works because packages lives as long as the program.
static std::vector<Product> Sell() {
    std::vector<Product> products;
    for (const Package& package : packages)
        for (const bool isSale : {false, true})
            products.emplace_back(ProductOf(package.Coins(isSale)), ToBalanceFormat(package.Coins(isSale)) + " coins",
                                  package.dollars, [&package, isSale](Call& call) {
                                      MoveCoins(*call.player, package.Coins(isSale));
                                      for (const Extra& extra : package.extras)
                                          if (extra.item) GiveItem(*call.player, extra.item, extra.uses);
                                  });
    return products;
}
static const std::vector<Product> products = Sell();

static const Answer<TryGetStoreRequest> store([](Call& call, const TryGetStoreRequest&) {
    // Whoever hears that the store has changed asks for it here.
    call.player->Get<EventsUpdate>().UpdStore = false;
    const std::string art = call.server.http.url() + "/art/";
    const auto& prices = call.player->Get<Purchases>().Prices;
    auto store = std::make_shared<ResponceStoreData>();
    const bool isSale = IsOn(call.server, "storesale");
    store->Id = 1;
    store->IsSale = isSale;
    store->BackgroundUrl = art + (isSale ? "market/stall-sale.png" : "market/stall.png");
    store->CoinsAmountColor = 0x2B1810;
    store->PriceColor = 0x2B1810;
    store->DefaultItemId = 3;
    store->TabTitle = "Coins";
    store->BtnTitle = "Buy";
    for (const Package& package : packages) {
        coinstore::Item item;
        item.Id = package.id;
        item.Name = package.name;
        item.Category = "coins";
        item.Url = art + "packages/" + package.picture + ".png";
        item.Price = package.dollars;
        // The better of the two offers wins, and 0 from CoinsOnSale leaves the package's own
        // amount. If a handful has 5000 and CoinsOnSale gives 9000, the window shows 9000.
        item.Amount = std::max(package.Coins(isSale), CoinsOnSale(call.server, *call.player, package.dollars));
        // Built from the final Amount, so it has to follow the line above; otherwise the client
        // would order a product with other coins than it shows.
        item.MobileStoreId = item.ItemGuid = item.ItemProductId = ProductOf(item.Amount);
        for (const Extra& extra : package.extras)
            if (extra.item) item.Icons.push_back(PictureOf(call.server, ItemWithId(extra.item)));
        store->Items.push_back(std::move(item));
    }
    if (!prices.empty()) {
        store->LastPurchase = prices.back();
        // Averages the newest five prices, or all if there are fewer: of seven purchases, the last
        // five add a fifth each. Inside this branch count is at least 1, so the division holds.
        const std::size_t count = std::min<std::size_t>(prices.size(), 5);
        for (std::size_t i = 1; i <= count; ++i) store->LastAvgPurchases += prices[prices.size() - i] / count;
    }
    return ResponceRoot{true, std::move(store), "ok"};
});

// Only a lost match can raise the wish, and the loss is weighed against what the wallet holds at
// this moment.
static const ResultPart heavyLoss("coinstore", [](PracticeServer&, Player& player, const MatchResult& result) {
    if (!result.isWon && IsHeavyLoss(result.coins, player.Get<practice::Wallet>().Coins))
        Wish(player, "StoreDropPotential");
});

// Any word but "on" ends the sale. The switch holds for the whole server, while the flag is set
// for the player given here.
static const Command sale("sale on", "more coins for the same money in the store",
                          [](PracticeServer& server, Player& player, const Command::Words& words) {
                              server.switches["storesale"] = words.at(0) == "on";
                              player.Get<EventsUpdate>().UpdStore = true;
                          });

}  // namespace game::practice
