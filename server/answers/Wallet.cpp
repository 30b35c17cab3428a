/*
 * Moves coins between a player's purse and the table, and pays gifts and promises. Changes to the
 * purse go through MoveCoins, which refuses to let it fall below zero and leaves the new total in
 * EventsUpdate. Staked coins leave Coins and are counted in Stake, so a settlement has to pay them
 * back as part of its amount. ShowWallet pushes the state of the wallet through the hub, while the
 * answer and the console command below serve requests for it.
 */
#include "server/answers/Wallet.h"

#include <algorithm>

#include "backend/records/CoinsUpdateData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/WalletData.h"
#include "backend/requests/GetUserWalletRequest.h"
#include "practice/Wallet.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"

namespace game::practice {

void MoveCoins(Player& player, std::int64_t amount) {
    auto& wallet = player.Get<practice::Wallet>();
    // Checked before anything changes, so a refusal leaves the purse as it was. With 100 coins,
    // -100 passes and leaves 0, but -101 throws.
    if (wallet.Coins + amount < 0) throw Refusal(402);
    wallet.Coins += amount;
    player.Get<EventsUpdate>().UpdCoins = std::make_shared<CoinsUpdateData>(CoinsUpdateData{wallet.Coins});
}

bool PayOnce(Player& player, const std::string& reason, std::int64_t coins) {
    auto& gifts = player.Get<practice::Wallet>().Gifts;
    if (std::ranges::count(gifts, reason)) return false;
    MoveCoins(player, coins);
    // Noted only after the coins have moved: if MoveCoins throws, the reason stays unused.
    gifts.push_back(reason);
    return true;
}

void PayPromise(Player& player) {
    auto& wallet = player.Get<practice::Wallet>();
    // The promise is zeroed as it is read, so a second call pays nothing.
    if (wallet.Promised) MoveCoins(player, std::exchange(wallet.Promised, 0));
}

void Stake(Player& player, std::int64_t amount) {
    // Goes first, because it throws when the purse is too small, and then Stake must not have
    // grown.
    MoveCoins(player, -amount);
    auto& wallet = player.Get<practice::Wallet>();
    wallet.Stake += amount;
    wallet.HasStaked = true;
}

void Settle(Player& player, std::int64_t amount) {
    player.Get<practice::Wallet>().Stake = 0;
    MoveCoins(player, amount);
}

void ReturnStakes(const Players& players) {
    for (Player* player : players.All())
        if (const std::int64_t stake = player->Get<practice::Wallet>().Stake) Settle(*player, stake);
}

WalletData WalletOf(Player& player) {
    const auto& wallet = player.Get<practice::Wallet>();
    return {player.id(), wallet.Coins, wallet.Stake, "ok"};
}

void ShowWallet(PracticeServer& server, Player& player) {
    server.hubs.Send(player, "PlayerHub", "UpdateWallet", WalletOf(player));
}

/// Whoever is asked about: nobody looks into another one's purse.
static const Answer<GetUserWalletRequest> wallet([](Call& call, const GetUserWalletRequest&) {
    // Whoever hears that the coins have changed asks for them here.
    call.player->Get<EventsUpdate>().UpdCoins = nullptr;
    return WalletOf(*call.player);
});

static const Command coins("coins 250", "what is in the purse",
                           [](PracticeServer& server, Player& player, const Command::Words& words) {
                               // The command names the total, not the change: with 100 in the
                               // purse, "coins 250" moves 150.
                               MoveCoins(player, std::stoll(words.at(0)) - player.Get<practice::Wallet>().Coins);
                               ShowWallet(server, player);
                           });

}  // namespace game::practice
