/*
 * Shows what a match added to the vault, in steps that follow each other. New progress sets the
 * old state and starts a short delay, after which SendCoins lets the coins fly if they have
 * somewhere to come from. Fill then plays the sound and effect, moves the bar to the new value and
 * finally sets the door. The steps read Progress when they run, not when they were planned.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "popups/EconomyPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/particles/ParticleMagnet.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// After a match coins fly into the vault; if it is full, they drop against its door.
class VaultProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<PlayerDataEntity, VaultProgressComponent> Progress{*this, &VaultProgressPopupView::UpdatedProgress};

    PopupAlias GetPopupAlias() const override { return EconomyPopup::VaultProgress; }

private:
    void UpdatedProgress() {
        const auto& [current, previous, capacity] = Progress.Get<VaultProgressComponent>();
        // Only the gain is shown, while the bar still stands at the old value: from 100 to 120 of
        // 200 this reads "+20" with the bar at 0.5.
        _value->text("+" + ToBalanceFormat(current - previous));
        _bar->value(ShareOf(previous));
        // The old value decides, so a vault that gets full with this match is still open for its
        // coins.
        _vault->SetBool("Open", previous < capacity);
        // The strip comes in first.
        _start = engine::Stage::current().After(.3, [this] { SendCoins(); });
    }

    // Ends only the delay. Coins that are already flying still call Fill, which checks for itself
    // whether the popup is up.
    void ViewDisable() override { _start.End(); }

    void SendCoins() {
        constexpr float seconds = 1;
        // Both ways lead to Fill, so the bar moves even where no coins fly.
        if (HasStart())
            _coins->EmitParticles(seconds, [this] { Fill(); }, {});
        else
            Fill();
    }

    /// Elsewhere nothing is to be seen that the coins could come from.
    bool HasStart() const {
        return IsIn(C().gameFlow(), GameState::Gameplay) ||
               (IsIn(C().gameFlow(), GameState::Lobby) && IsShowingNow(C().popup(), MinigamesPopup::MiniGames));
    }

    float ShareOf(std::int64_t coins) const {
        // Without a maximum the share is 0, which avoids a division by zero.
        return Progress->MaxValue ? static_cast<float>(coins) / static_cast<float>(Progress->MaxValue) : 0;
    }

    void Fill() {
        // The player has gone on meanwhile.
        if (!IsShowingNow(C().popup(), GetPopupAlias())) return;
        // With 200 of 200 before the match nothing fits in, so the coins bounce off. With 190
        // there was room, and they go in.
        const bool hasRoom = Progress->PreviousValue < Progress->MaxValue;
        C().dI().soundManager()->PlayOnce(
            hasRoom ? SoundsEnum::VaultFillUp : SoundsEnum::VaultFillUpCoinsCantEnterVault, SoundGroup::SoundEffect);
        (hasRoom ? _fillUp : _bounce)->Play();
        _vault->SetTrigger("Collect");
        const float start = ShareOf(Progress->PreviousValue), end = ShareOf(Progress->CurrentValue);
        const auto fill = [this, start, end](float share) { _bar->value(start + (end - start) * share); };
        // Read when the bar has arrived: the door stays open at 120 of 200 and shuts at 200 of
        // 200.
        const auto shut = [this] { _vault->SetBool("Open", Progress->CurrentValue < Progress->MaxValue); };
        // An earlier fill would go on writing to the same bar, so it is stopped before the new one
        // starts.
        engine::CancelTweens(object());
        engine::StartTween(object(), {{1, fill}}, shut);
    }

    engine::Ref<engine::Text> _value;
    engine::Ref<engine::Slider> _bar;
    engine::Ref<engine::Animator> _vault;
    engine::Ref<ParticleMagnet> _coins;
    engine::Ref<engine::Particles> _fillUp, _bounce;
    engine::Subscription _start;
};

// Ties the names used in the scene to the fields. No methods are listed, since the steps here
// start one another.
const engine::ComponentClass VaultProgressPopupView::type =
    engine::Describe<VaultProgressPopupView>("VaultProgressPopupView",
                                             {{"value", &VaultProgressPopupView::_value},
                                              {"bar", &VaultProgressPopupView::_bar},
                                              {"vault", &VaultProgressPopupView::_vault},
                                              {"coins", &VaultProgressPopupView::_coins},
                                              {"fill-up", &VaultProgressPopupView::_fillUp},
                                              {"bounce", &VaultProgressPopupView::_bounce}},
                                             {}, &PopupView::type);

}  // namespace
}  // namespace game
