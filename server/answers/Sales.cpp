/*
 * Offers coins and items for money, in a sale that changes weekly and in others that follow an
 * empty purse, a special win or a new level. The sales are fixed tables, and Sell makes products
 * of their offers that call Deliver when bought. Announce puts a sale into the player's
 * EventsUpdate for the client. The player's Market remembers the first week, the current one and
 * how much of the weekly sale was bought, which decides what is shown as open or over.
 */
#include "server/answers/Sales.h"

#include <algorithm>

#include "backend/records/CollectRewardItemData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/PackageItem.h"
#include "backend/records/UpdSpecialsale.h"
#include "backend/records/WalletData.h"
#include "practice/Market.h"
#include "progression/UserVIType.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Economy.h"
#include "server/answers/Flow.h"
#include "server/answers/Items.h"
#include "server/answers/Messages.h"
#include "server/answers/Payments.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"
#include "util/Numbers.h"

namespace game::practice {

namespace {

// The usual coins are the crossed-out amount; 0 leaves out the discount.
struct Offer {
    const char* product;
    float dollars;
    std::int64_t coins, usualCoins;
    /// Goes with the coins; 0: none.
    int item = 0, uses = 0;
};

// Deliver recognizes a sale by its address, and the products keep references to sales and offers.
// So these have to stay in the static tables and must not be handed on as copies.
struct Sale {
    const char* id;
    const char* title;
    SpecialSaleActivationEvent event;
    /// Offers stand side by side (Decoy), or each opens the next (Rolling).
    SpecialSaleSubtype subtype;
    // The order matters: the middle offer is shown as the main one, and a Rolling sale opens them
    // from first to last.
    std::vector<Offer> offers;
};

}  // namespace

using Event = SpecialSaleActivationEvent;
using Subtype = SpecialSaleSubtype;

/// They take turns, a week each, beginning with the player's first.
static const Sale ofTheWeek[] = {
    {"sale.week", "Market day", Event::PageLoad, Subtype::None, {{"sale.week", 4.99f, 70'000, 35'000}}},
    {"sale.crates",
     "Three crates",
     Event::PageLoad,
     Subtype::Decoy,
     {{"sale.crates.1", 1.99f, 15'000, 10'000},
      {"sale.crates.2", 9.99f, 150'000, 80'000, 3, 20},
      {"sale.crates.3", 4.99f, 50'000, 35'000, 31, 10}}},
    {"sale.steps",
     "Step by step",
     Event::PageLoad,
     Subtype::Rolling,
     {{"sale.steps.1", .99f, 8'000, 5'000},
      {"sale.steps.2", 2.99f, 30'000, 18'000, 22, 5},
      {"sale.steps.3", 3.99f, 0, 0, 13, 30}}},
};
// Its first offer also sets the price and coins that CoinsOnSale gives.
static const Sale forEmptyPurses{
    "sale.purse", "Another round?", Event::ZeroBankroll, Subtype::None, {{"sale.purse", .99f, 9'000, 5'000}}};
static const Sale forNewLevels{
    "sale.level", "To your new level!", Event::LevelUp, Subtype::None, {{"sale.level", 1.99f, 20'000, 12'000}}};
static const Sale forGammons{
    "sale.gammon", "What a match!", Event::Win, Subtype::None, {{"sale.gammon", 2.99f, 30'000, 18'000}}};

// The first call fixes the week from which the turns are counted. In a new week that start is
// kept, while the count of purchases begins again at 0.
static practice::Market& MarketOf(Player& player) {
    auto& market = player.Get<practice::Market>();
    if (!market.First) market.First = ThisWeek();
    if (market.Week != ThisWeek()) market = {market.First, ThisWeek(), 0};
    return market;
}

// For a player who began in week 100, weeks 100, 101 and 102 bring the first, second and third
// sale, and 103 the first again.
static const Sale& SaleOfTheWeek(Player& player) {
    const practice::Market& market = MarketOf(player);
    return ofTheWeek[(market.Week - market.First) % std::size(ofTheWeek)];
}

// A category outside this list gives 0.
static int TypeOf(const Item& item) {
    constexpr std::pair<std::string_view, UserVIType> types[] = {{"Dice", UserVIType::Dice},
                                                                 {"Cups", UserVIType::Cup},
                                                                 {"Mascots", UserVIType::Mascot},
                                                                 {"Blessings", UserVIType::Blessing}};
    const auto type = std::ranges::find(types, item.category, &std::pair<std::string_view, UserVIType>::first);
    return type == std::end(types) ? 0 : static_cast<int>(type->second);
}

// Begins with an offer of coins alone. With an item it becomes a package if there are coins too,
// or else a plain item.
static specialsale::Item Show(const PracticeServer& server, const Offer& offer) {
    specialsale::Item shown;
    shown.Id = shown.ProductId = shown.ItemGUID = offer.product;
    shown.Type = SpecialSaleItemType::coins;
    shown.Title = "Coins";
    shown.Amount = offer.coins;
    shown.CrossAmount = offer.usualCoins;
    // Multiplied before dividing, as these are whole numbers: 15'000 instead of 10'000 gives 50,
    // 150'000 instead of 80'000 gives 87. The check also keeps offers without coins from dividing
    // by zero.
    if (offer.usualCoins) shown.Discount = static_cast<int>(100 * offer.coins / offer.usualCoins - 100);
    shown.Image = server.http.url() + "/art/coins/5.png";
    shown.Price = offer.dollars;
    if (!offer.item) return shown;

    const Item& item = ItemWithId(offer.item);
    const std::string picture = PictureOf(server, item);
    shown.ItemType = TypeOf(item);
    shown.Title = item.name;
    if (offer.coins) {
        shown.Type = SpecialSaleItemType::package;
        // The package takes the picture of the coins from shown.Image, so this has to happen
        // before the item's picture replaces it below.
        shown.PackageItems = {{"1", offer.coins, shown.Image, SpecialSalePackageCategory::coins, 0},
                              {"2", offer.uses, picture, SpecialSalePackageCategory::virtualitem, shown.ItemType}};
    } else {
        shown.Type = SpecialSaleItemType::virtualItem;
        // Without coins, the amount tells how often the item can be used.
        shown.Amount = offer.uses;
    }
    shown.Image = picture;
    return shown;
}

static std::string TitleOf(const Offer& offer) {
    return offer.coins ? ToBalanceFormat(offer.coins) + " coins" : ItemWithId(offer.item).name;
}

/// Once everything is bought, the sale is over.
static void Announce(const PracticeServer& server, Player& player, const Sale& sale, int bought = 0) {
    // Sales that follow an event are announced with nothing bought, so they are never over here.
    const bool isOver = bought >= static_cast<int>(sale.offers.size());
    const std::string art = server.http.url() + "/art/";
    const Offer& first = sale.offers.front();
    auto shown = std::make_shared<UpdSpecialsale>();
    shown->Result = true;
    shown->Type = sale.event == Event::PageLoad ? SpecialSaleType::Timed : SpecialSaleType::EventDriven;
    shown->Subtype = sale.subtype;
    shown->Event = sale.event;
    shown->Id = sale.id;
    shown->ItemGuid = shown->ItemProductId = first.product;
    // One offer alone says nothing else of what it brings.
    shown->Title = sale.subtype == Subtype::None ? TitleOf(first) : sale.title;
    shown->ServerTime = static_cast<int>(Now());
    // A finished sale is still sent, but it expires at this moment. Otherwise it runs to the end
    // of the week, also when an event brought it.
    shown->ExpiresOn = static_cast<int>(Now() + (isOver ? 0 : SecondsLeftThisWeek()));
    shown->Background = art + (sale.subtype == Subtype::None ? "market/cart.png" : "backgrounds/lobby-special.png");
    shown->ExpiresTitle = "Ends in";
    shown->BtnTitle = "Buy";
    shown->Price = first.dollars;
    shown->CoinsRangeSettings = {5'000, 20'000, 50'000, 100'000};
    for (const Offer& offer : sale.offers) {
        const int place = static_cast<int>(shown->Items.size());
        specialsale::Item& item = shown->Items.emplace_back(Show(server, offer));
        item.TemplateId = place + 1;
        // Of three offers 3 / 2 = 1 picks the second; a single one is its own main offer.
        item.IsMainOffer = place == static_cast<int>(sale.offers.size()) / 2;
        // After one purchase the first offer is Purchased, the second Unlocked and the third
        // Locked. Only the number of purchases is known, so this relies on their being bought in
        // order.
        if (sale.subtype == Subtype::Rolling)
            item.State = place < bought    ? SpecialSaleState::Purchased
                         : place == bought ? SpecialSaleState::Unlocked
                                           : SpecialSaleState::Locked;
    }
    // There is room for one sale, so a later announcement takes the place of one still waiting.
    player.Get<EventsUpdate>().UpdSpecialsale = std::move(shown);
}

/// Of several offers each is handed over in a message, while the others can still be bought.
static void Deliver(Call& call, const Sale& sale, const Offer& offer) {
    // Only coins are handed over here, so an offer in a sale of subtype None must not have an
    // item.
    if (sale.subtype == Subtype::None) {
        MoveCoins(*call.player, offer.coins);
    } else {
        std::vector<CollectRewardItemData> items;
        if (offer.coins) items.push_back(CoinsToCollect(call.server, offer.coins));
        if (offer.item) items.push_back(ItemToCollect(call.server, offer.item, offer.uses));
        SendReward(call.server, *call.player, std::move(items), CollectMessageType::SpecialSale, sale.title, sale.id);
    }
    // Purchases from event sales, or from a weekly sale whose turn is over, are delivered but not
    // counted.
    if (&sale != &SaleOfTheWeek(*call.player)) return;
    // Counted before it is announced, so that the next step shows as open or the sale as over.
    Announce(call.server, *call.player, sale, ++MarketOf(*call.player).Bought);
}

static std::vector<Product> Sell() {
    std::vector<Product> products;
    const auto sell = [&](const Sale& sale) {
        for (const Offer& offer : sale.offers) {
            // The references stay valid after Sell has returned, because they lead to the static
            // tables and not to local copies.
            products.emplace_back(offer.product, TitleOf(offer), offer.dollars,
                                  [&sale, &offer](Call& call) { Deliver(call, sale, offer); });
            // The same coins can also be bought under an id made of their amount, such as
            // coins.9000. That way brings no item and doesn't count for the weekly sale.
            if (offer.coins)
                products.emplace_back("coins." + std::to_string(offer.coins), TitleOf(offer), offer.dollars,
                                      [&offer](Call& call) { MoveCoins(*call.player, offer.coins); });
        }
    };
    for (const Sale& sale : ofTheWeek) sell(sale);
    // Pointers, because a list of the sales themselves would hold copies that are gone after the
    // loop.
    for (const Sale* sale : {&forEmptyPurses, &forNewLevels, &forGammons}) sell(*sale);
    return products;
}
// Must stand below the tables: statics of one file are built from top to bottom, and Sell reads
// them at once.
static const std::vector<Product> products = Sell();

// The count goes along, so a player who comes back finds the steps as they were left.
static const ConfigPart config([](Call& call, ConfigSignature&) {
    if (!IsOn(call.server, "sales")) return;
    Announce(call.server, *call.player, SaleOfTheWeek(*call.player), MarketOf(*call.player).Bought);
    Wish(*call.player, "SpecialSale");
});

// At most one sale follows a match, and the empty purse goes first: whoever wins a gammon but
// still has too little sees the sale for the purse. In other cases nothing is announced or wished
// for.
static const ResultPart afterMatch("sales", [](PracticeServer& server, Player& player, const MatchResult& result) {
    if (WalletOf(player).Coins < economy::emptyPurse) {
        Announce(server, player, forEmptyPurses);
        // The store gives as much, also to who buys before the sale shows.
        player.Get<EventsUpdate>().UpdStore = true;
    } else if (result.isWon && result.winType != MatchWinType::Normal && !IsFirstEvening(player)) {
        Announce(server, player, forGammons);
    } else {
        return;
    }
    Wish(player, "EventDrivenSpecialSale");
});

// Gives 0 when no better amount applies. Prices are compared exactly, so the caller has to pass
// the same float as the offer's .99f, which then brings 9'000 coins.
std::int64_t CoinsOnSale(const PracticeServer& server, Player& player, float dollars) {
    const Offer& offer = forEmptyPurses.offers.front();
    const bool isOffered = IsOn(server, "sales") && WalletOf(player).Coins < economy::emptyPurse;
    return isOffered && offer.dollars == dollars ? offer.coins : 0;
}

// Leaves the count of the weekly sale alone, as only Deliver raises it.
void OfferAtLevelUp(PracticeServer& server, Player& player) {
    if (IsOn(server, "sales") && !IsFirstEvening(player)) Announce(server, player, forNewLevels);
}

}  // namespace game::practice
