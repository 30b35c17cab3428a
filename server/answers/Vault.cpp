/*
 * Keeps a vault that fills with a share of each bet and is opened by paying for it. Matches and
 * the command add coins through Put, a purchase pays them out and starts the next vault, and
 * canceling empties one whose time is over. VaultOf sets and extends the end of the vault, so the
 * code reads the vault through it before it relies on the time.
 */
#include <algorithm>
#include <cmath>

#include "backend/records/ConfigSignature.h"
#include "backend/records/VaultData.h"
#include "backend/records/VaultProgressUpdate.h"
#include "backend/requests/GetCurrentVaultRequest.h"
#include "backend/requests/SetVaultLastChanceCanceled.h"
#include "practice/Vault.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Economy.h"
#include "server/answers/Payments.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

using economy::vaults;

constexpr engine::Color glimmer{.95f, .72f, .32f, 1};

// Sizes count from 0 and products from 1: size 0 is sold as "vault.1".
static std::string ProductOf(std::size_t size) { return "vault." + std::to_string(size + 1); }
// Vaults beyond the last size keep that size: if there were four sizes, vault 6 would have index
// 3. The number must be at least 1, as the subtraction is unsigned.
static std::size_t SizeOf(const practice::Vault& vault) {
    return std::min<std::size_t>(vault.Number, std::size(vaults)) - 1;
}

// Returns the stored vault with its end brought up to date. A size with 0 days gets no end here.
// Otherwise a missing end is set, and one less than a day away moves if the vault is too empty: of
// 1000 coins, 249 get more time and 250 don't.
static practice::Vault& VaultOf(Player& player) {
    auto& vault = player.Get<practice::Vault>();
    const auto& [capacity, dollars, days] = vaults[SizeOf(vault)];
    // Nobody is asked to pay for a handful of coins: a vault below a quarter gets more time, before the client hears of
    // its end.
    if (days && (!vault.End || (vault.End <= Now() + secondsOfDay && vault.Coins * 4 < capacity)))
        vault.End = Now() + days * secondsOfDay;
    // Whoever has paid gets the coins, however late the money comes.
    if (vault.End && vault.End <= Now() && IsAwaited(player, ProductOf(SizeOf(vault)))) vault.End = Now() + 3600;
    return vault;
}

static VaultData Show(Call& call) {
    const practice::Vault& vault = VaultOf(*call.player);
    const std::size_t size = SizeOf(vault);
    const std::string art = call.server.http.url() + "/art/";
    VaultData data;
    // The key goes on counting with each vault, while the tier stops at the last size.
    data.Key = std::to_string(vault.Number);
    data.TierId = std::to_string(size + 1);
    data.Progress = vault.Coins;
    data.Capacity = vaults[size].capacity;
    data.Enabled = IsOn(call.server, "vaultofcoins");
    data.ShowTimer = vault.End > 0;
    // Zero once the time is over, never negative.
    data.Duration = std::max<std::int64_t>(vault.End - Now(), 0);
    data.Price = vaults[size].dollars;
    data.Percentage = economy::percentOfBet;
    data.WebItemId = data.MobileItemId = data.ItemGuid = data.ItemProductId = ProductOf(size);
    data.IconFew = art + "vault/few.png";
    data.IconMany = art + "vault/many.png";
    data.AttractionParticlesColour = glimmer;
    return data;
}

static std::vector<Product> Sell() {
    std::vector<Product> products;
    for (std::size_t size = 0; size < std::size(vaults); ++size)
        products.emplace_back(
            ProductOf(size), "The coins in the vault", vaults[size].dollars,
            [size](Call& call) {
                // A copy, because the stored vault is overwritten below while its coins and number
                // are still needed.
                const practice::Vault opened = VaultOf(*call.player);
                // Who has paid for a small vault doesn't get a large one.
                MoveCoins(*call.player, std::min(opened.Coins, vaults[size].capacity));
                // The end of 0 lets VaultOf start the time of the new vault at the next access.
                practice::Vault& next = call.player->Get<practice::Vault>() = {opened.Number + 1, 0, 0};
                // The first coins depend on the size of the new vault, so its number must be set
                // before: with a capacity of 2000 and 10 percent it starts with 200.
                next.Coins = vaults[SizeOf(next)].capacity * economy::percentAtFirst / 100;
            },
            "vault/full");
    return products;
}
static const std::vector<Product> products = Sell();

static const ConfigPart config([](Call& call, ConfigSignature& config) {
    config.VaultData = std::make_shared<VaultData>(Show(call));
});

static const Answer<GetCurrentVaultRequest> current([](Call& call, const GetCurrentVaultRequest&) {
    return Show(call);
});

/// Gives up a vault whose time is over; its coins are lost.
static const Answer<SetVaultLastChanceCanceled> cancel([](Call& call, const SetVaultLastChanceCanceled&) {
    practice::Vault& vault = VaultOf(*call.player);
    // VaultOf has already given more time to a vault whose payment is awaited, so that one keeps
    // its coins. The number stays, and Show starts the time of the emptied vault anew.
    if (vault.End && vault.End <= Now()) vault = {vault.Number, 0, 0};
    return Show(call);
});

// Coins beyond the capacity are lost: 980 and 50 more make 1000 in a vault of 1000. The client
// gets the amounts before and after.
static void Put(PracticeServer& server, Player& player, std::int64_t coins) {
    practice::Vault& vault = VaultOf(player);
    const std::int64_t before = vault.Coins, capacity = vaults[SizeOf(vault)].capacity;
    vault.Coins = std::min(capacity, before + coins);
    server.hubs.Send(player, "PlayerHub", "UpdateVaultProgress",
                     VaultProgressUpdate{player.id(), vault.Coins, before, capacity, {}});
}

static const ResultPart fill("vaultofcoins", [](PracticeServer& server, Player& player, const MatchResult& result) {
    // The extra of the board is added to the percentage, not multiplied with it.
    const float percent = economy::percentOfBet + BoardWithId(server, result.boardId).ExtraVaultPercentage;
    // Rounded up, so that a small bet still adds a coin: 3.5 percent of 250 are 8.75 and bring 9.
    Put(server, player, static_cast<std::int64_t>(std::ceil(percent * result.bet / 100)));
});

static const Command fillNow("vault full", "so many coins more in the vault, or as many as it holds",
                             [](PracticeServer& server, Player& player, const Command::Words& words) {
                                 const bool isFull = words.at(0) == "full";
                                 // Adding the whole capacity fills the vault from any amount,
                                 // since Put cuts off the rest.
                                 Put(server, player,
                                     isFull ? vaults[SizeOf(VaultOf(player))].capacity : std::stoll(words[0]));
                             });

}  // namespace game::practice
