#include "app/DataGroup.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "engine/scene/Fields.h"
#include "gameinfo/WalletHolds.h"
#include "util/CounterComponent.h"

namespace game {
namespace {

/// The player's coins where others fly to them. However the popup around it ends, nobody holds the wallet any more.
class PurseView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayerDataEntity, WalletComponent> Wallet{*this, &PurseView::UpdatedWallet};

private:
    void ViewEnable() override { _isCounting = false; }
    void ViewDisable() override {
        for (const WalletHolder holder : _holders) ReleaseWallet(C().gameInfo(), holder);
    }

    void UpdatedWallet() {
        constexpr float counting = .5f;
        _coins->CountTo(Wallet->Coins, std::exchange(_isCounting, true) ? counting : 0);
    }

    engine::Ref<CounterComponent> _coins;
    std::vector<WalletHolder> _holders;
    bool _isCounting = false;
};

const engine::ComponentClass PurseView::type = engine::Describe<PurseView>(
    "PurseView", {{"coins", &PurseView::_coins}, {"holders", &PurseView::_holders}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
