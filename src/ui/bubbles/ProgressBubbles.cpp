/*
 * Three bubbles show coins, an experience bar and a single experience gain. They take their
 * numbers from the popup request in Activate, or from entities they observe once enabled.
 * BubbleAddXp also creates a popup entity that asks for the XpBar bubble, so one gain brings up
 * both. The bar's data and the moment it is shown may come in either order, and the last of the
 * two starts its animation.
 */
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "resources/ISoundManager.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "ui/particles/ParticleMagnet.h"
#include "ui/widgets/XpProgressBarWithLevel.h"
#include "util/CounterComponent.h"
#include "util/Format.h"

/// What the player has gained, over screens that don't show it.
namespace game {
namespace {

/// The balance while coins fly to it.
class WalletBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::Wallet; }
    bool Single() const override { return true; }

    // Both values are settled before the base class takes over, because ViewEnable and its routine
    // read them. Without wallet info the count starts from the current balance and takes 1.
    void Activate(const PopupEntity& request) override {
        _initialCoinsCount = Coins(C().playerData());
        _countingDuration = 1;
        if (request.hasWalletMessageInfo()) {
            _initialCoinsCount = request.walletMessageInfo().Coins;
            _countingDuration = request.walletMessageInfo().CoinAnimDuration;
        }
        BubbleViewBase::Activate(request);
    }

private:
    void ViewEnable() override {
        // A count with duration 0 sets the starting amount, from which the later count runs. With
        // 500 coins and a duration of 2 in the message and 650 in the wallet, the counter is put
        // to 500 and then counts to 650 over 2.
        _coinCounter->CountTo(_initialCoinsCount, 0);
        StartRoutine(CountToBalance());
    }

    /// The reward may come after the first of its coins.
    engine::Routine CountToBalance() {
        co_await engine::Seconds(.25);
        // The handler reads the wallet at each notice, so a balance that changes again while the
        // bubble is up starts a new count to the newer value.
        SubscribeEntityWithComponents(
            PlayerDataMatcher::Wallet(),
            [this](PlayerDataEntity& player) { _coinCounter->CountTo(player.wallet().Coins, _countingDuration); },
            ObserveFlags::DisposeOnDisable);
    }

    engine::Ref<CounterComponent> _coinCounter;
    std::int64_t _initialCoinsCount = 0;
    float _countingDuration = 1;
};

const engine::ComponentClass WalletBubbleView::type = engine::Describe<WalletBubbleView>(
    "WalletBubbleView", {{"coins", &WalletBubbleView::_coinCounter}}, {}, &BubbleViewBase::type);

class XpBarBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::XpBar; }
    bool Single() const override { return true; }

    void OnBubbleShown() override {
        // The exchange lets only the first call after ViewEnable animate; repeated calls do
        // nothing.
        if (!std::exchange(_isShown, true)) _progressBar->AnimateProgress();
    }

private:
    static constexpr float TweenXpTime = 1;

    void ViewEnable() override {
        // Reset at each enabling, so that a bubble used again waits for its own OnBubbleShown.
        _isShown = false;
        SubscribeEntityWithComponents(
            GameInfoMatcher::PlayerXpDelta(),
            [this](GameInfoEntity& progress) {
                // Data that come before the bubble is shown are only prepared here, and
                // OnBubbleShown animates them. Later data animate at once.
                _progressBar->InitProgressData(progress.playerXpDelta(), TweenXpTime);
                if (_isShown) _progressBar->AnimateProgress();
            },
            ObserveFlags::DisposeOnDisable);
    }

    engine::Ref<XpProgressBarWithLevel> _progressBar;
    bool _isShown = false;
};

const engine::ComponentClass XpBarBubbleView::type = engine::Describe<XpBarBubbleView>(
    "XpBarBubbleView", {{"progress", &XpBarBubbleView::_progressBar}}, {}, &BubbleViewBase::type);

/// Experience that flies into its bar.
class BubbleAddXp final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::XpAdded; }

    // The request must carry an XpMessageInfo, as it is read without asking. A gain of 25 reads
    // "+25".
    void Activate(const PopupEntity& request) override {
        const XpMessageInfoComponent& gain = request.xpMessageInfo();
        _xpMessage->text(Format("+{0}", gain.AddXp));
        if (gain.Name == "CaptureOpponentPiece")
            C().dI().soundManager()->PlayOnce("bg_piece_captured", SoundGroup::SoundEffect);
        BubbleViewBase::Activate(request);

        // The bar isn't opened directly: the new entity asks for it and gives it a duration of its
        // own.
        PopupEntity& bar = C().popup().CreateEntity();
        bar.AddBubbleDuration(1.25f);
        bar.AddShowBubble(BubbleAlias::XpBar);
        // The glow is left to the magnet's callback, so the magnet decides when it plays.
        _xpParticle->EmitParticles(1, [this] { _xpProgressVfx->Play(); }, {});
    }

private:
    engine::Ref<engine::Text> _xpMessage;
    engine::Ref<ParticleMagnet> _xpParticle;
    engine::Ref<engine::Particles> _xpProgressVfx;
};

const engine::ComponentClass BubbleAddXp::type =
    engine::Describe<BubbleAddXp>("BubbleAddXp",
                                  {{"message", &BubbleAddXp::_xpMessage},
                                   {"particles", &BubbleAddXp::_xpParticle},
                                   {"glow", &BubbleAddXp::_xpProgressVfx}},
                                  {}, &BubbleViewBase::type);

}  // namespace
}  // namespace game
