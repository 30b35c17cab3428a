/*
 * Shows the wallet's coins and counts from the previous amount to the new one. A wallet change
 * stops the count that is running and starts another, and hiding the view jumps to the final
 * amount. The remembered amount is the goal of the latest count, not the figure on screen.
 */
#include <cmath>
#include <optional>
#include <utility>

#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "util/Logger.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// The player's coins. Each change is counted.
class BalanceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    static constexpr float CountingTime = 1;

    void ViewDisable() override {
        engine::CancelTween(_counting);
        // The count was cut off, so its goal is shown. Unless it remembers, the next update then
        // counts as the first and appears without counting.
        if (_prevCoins) Show(*_prevCoins);
        if (!_remembers) _prevCoins.reset();
    }

    void UpdatedWallet() {
        Log().Info("Wallet update received");
        const std::int64_t coins = Wallet->Coins;
        // With no earlier amount both are equal and nothing is counted. A change in the middle of
        // a count starts from the old goal.
        const std::int64_t from = std::exchange(_prevCoins, coins).value_or(coins);
        engine::CancelTween(_counting);
        if (from == coins || C().gameInfo().isUpdateBalanceImmediately()) return Show(coins);
        const auto count = [this, from, coins](float share) {
            // From 100 to 250 a share of 0.5 shows 100 + 75 = 175. Double keeps large balances
            // exact where float would round them.
            Show(from + std::llround(static_cast<double>(coins - from) * share));
        };
        _counting = engine::StartTween(object(), {{CountingTime, count}});
    }

    void Show(std::int64_t coins) { _coins->text(ToBalanceFormat(coins)); }

    DataGroup<PlayerDataEntity, WalletComponent> Wallet{*this, &BalanceView::UpdatedWallet};

    engine::Ref<engine::Text> _coins;
    /// Whoever comes back sees what has changed since.
    bool _remembers = false;
    /// None have been shown yet.
    std::optional<std::int64_t> _prevCoins;
    int _counting = 0;
};

const engine::ComponentClass BalanceView::type = engine::Describe<BalanceView>(
    "BalanceView", {{"coins", &BalanceView::_coins}, {"remembers", &BalanceView::_remembers}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
