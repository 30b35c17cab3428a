#include <algorithm>
#include <cmath>

#include "backend/records/ConfigSignature.h"
#include "backend/records/VaultData.h"
#include "backend/records/VaultProgressUpdate.h"
#include "backend/requests/GetCurrentVaultRequest.h"
#include "backend/requests/SetVaultLastChanceCanceled.h"
#include "practice/Vault.h"
#include "server/Answer.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Payments.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"

namespace game::practice {

namespace {

struct Size {
    std::int64_t capacity;
    float dollars;
};

}  // namespace

/// Each vault is larger than the one before, and the last size stays.
constexpr Size sizes[] = {{20'000, 1.99f}, {60'000, 4.99f}, {150'000, 9.99f}};
constexpr float percentOfBet = 20;

static std::string ProductOf(std::size_t size) { return "vault." + std::to_string(size + 1); }
static std::size_t SizeOf(const practice::Vault& vault) {
    return std::min<std::size_t>(vault.Number, std::size(sizes)) - 1;
}

static practice::Vault& VaultOf(Player& player) {
    auto& vault = player.Get<practice::Vault>();
    if (!vault.End) vault.End = Now() + secondsOfWeek;
    return vault;
}

static VaultData Show(Call& call) {
    const practice::Vault& vault = VaultOf(*call.player);
    const std::size_t size = SizeOf(vault);
    const std::string art = call.server.http.url() + "/art/";
    VaultData data;
    data.Key = std::to_string(vault.Number);
    data.TierId = std::to_string(size + 1);
    data.Progress = vault.Coins;
    data.Capacity = sizes[size].capacity;
    data.Enabled = IsOn(call.server, "vaultofcoins");
    data.ShowTimer = true;
    data.Duration = std::max<std::int64_t>(vault.End - Now(), 0);
    data.Price = sizes[size].dollars;
    data.Percentage = percentOfBet;
    data.WebItemId = data.MobileItemId = data.ItemGuid = data.ItemProductId = ProductOf(size);
    data.Background = art + "backgrounds/lobby.png";
    data.IconFew = art + "vault/few.png";
    data.IconMany = art + "vault/many.png";
    return data;
}

static std::vector<Product> Sell() {
    std::vector<Product> products;
    for (std::size_t size = 0; size < std::size(sizes); ++size)
        products.emplace_back(ProductOf(size), sizes[size].dollars, [size](Call& call) {
            const practice::Vault opened = VaultOf(*call.player);
            // Who has paid for a small vault doesn't get a large one.
            MoveCoins(*call.player, std::min(opened.Coins, sizes[size].capacity));
            call.player->Get<practice::Vault>() = {opened.Number + 1, 0, 0};
        });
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
    if (vault.End <= Now()) vault = {vault.Number, 0, 0};
    return Show(call);
});

static const ResultPart fill("vaultofcoins", [](PracticeServer& server, Player& player, const MatchResult& result) {
    practice::Vault& vault = VaultOf(player);
    const std::int64_t before = vault.Coins, capacity = sizes[SizeOf(vault)].capacity;
    const float percent = percentOfBet + BoardWithId(server, result.boardId).ExtraVaultPercentage;
    vault.Coins = std::min(capacity, before + static_cast<std::int64_t>(std::ceil(percent * result.bet / 100)));
    server.hubs.Send(player, "PlayerHub", "UpdateVaultProgress",
                     VaultProgressUpdate{player.id(), vault.Coins, before, capacity, {}});
});

}  // namespace game::practice
