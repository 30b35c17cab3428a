#include "backend/records/ConfigSignature.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/UpdSpecialsale.h"
#include "backend/records/WalletData.h"
#include "practice/LastSale.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Payments.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Sale {
    const char* product;
    const char* title;
    SpecialSaleType type;
    SpecialSaleActivationEvent event;
    std::int64_t coins, usualCoins;
    float dollars;
};

}  // namespace

constexpr Sale ofTheWeek{
    "sale.week", "Market day", SpecialSaleType::Timed, SpecialSaleActivationEvent::PageLoad, 70'000, 35'000, 4.99f};
constexpr Sale forEmptyPurses{"sale.purse",
                              "Another round?",
                              SpecialSaleType::EventDriven,
                              SpecialSaleActivationEvent::ZeroBankroll,
                              9'000,
                              5'000,
                              .99f};
constexpr std::int64_t emptyPurse = 100;

static std::shared_ptr<UpdSpecialsale> Show(const PracticeServer& server, const Sale& sale) {
    const std::string art = server.http.url() + "/art/";
    specialsale::Item item;
    item.Id = item.ProductId = item.ItemGUID = sale.product;
    item.Type = SpecialSaleItemType::coins;
    item.Amount = sale.coins;
    item.CrossAmount = sale.usualCoins;
    item.Discount = static_cast<int>(100 - 100 * sale.usualCoins / sale.coins);
    item.TemplateId = 1;
    item.Image = item.CoinsImage = art + "coins/5.png";
    item.Title = "Coins";
    item.Price = sale.dollars;
    item.IsMainOffer = true;

    auto shown = std::make_shared<UpdSpecialsale>();
    shown->Result = true;
    shown->Type = sale.type;
    shown->Event = sale.event;
    shown->Id = shown->ItemGuid = shown->ItemProductId = sale.product;
    shown->Title = sale.title;
    shown->Items.push_back(std::move(item));
    shown->ServerTime = static_cast<int>(Now());
    shown->ExpiresOn = static_cast<int>(Now() + SecondsLeftThisWeek());
    shown->Background = art + "backgrounds/lobby-special.png";
    shown->ExpiresTitle = "Ends in";
    shown->BtnTitle = "Buy";
    shown->Price = sale.dollars;
    shown->CoinsRangeSettings = {5'000, 20'000, 50'000, 100'000};
    return shown;
}

static const Product week(ofTheWeek.product, ofTheWeek.dollars, [](Call& call) {
    call.player->Get<LastSale>().Week = ThisWeek();
    MoveCoins(*call.player, ofTheWeek.coins);
});
static const Product purse(forEmptyPurses.product, forEmptyPurses.dollars,
                           [](Call& call) { MoveCoins(*call.player, forEmptyPurses.coins); });

static const ConfigPart config([](Call& call, ConfigSignature&) {
    if (IsOn(call.server, "sales") && call.player->Get<LastSale>().Week != ThisWeek())
        call.player->Get<EventsUpdate>().UpdSpecialsale = Show(call.server, ofTheWeek);
});

static const ResultPart lastCoins("sales", [](PracticeServer& server, Player& player, const MatchResult&) {
    if (WalletOf(player).Coins < emptyPurse) player.Get<EventsUpdate>().UpdSpecialsale = Show(server, forEmptyPurses);
});

}  // namespace game::practice
