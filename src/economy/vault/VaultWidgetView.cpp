/*
 * Shows the vault in the lobby: its fill, door, lure and countdown. Four data groups call an
 * update method when their component changes, yet vault data reach the picture only while
 * _isFollowing is set. A change of game state clears that flag, and a lobby state sets it again
 * one second later and calls UpdatedVault by hand to catch up. The click on the button is handled
 * apart from the view, by the ViewInput at the end.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "economy/vault/Vault.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/VaultWidgetView.h"

namespace game {
namespace {

/// The vault in the top bar. Whoever comes back from a match sees it as it was, and a moment later what has come into
/// it.
class VaultWidgetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &VaultWidgetView::UpdatedConfig};
    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &VaultWidgetView::UpdatedState};
    DataGroup<PlayerDataEntity, VaultInfoComponent> Vault{*this, &VaultWidgetView::UpdatedVault};
    // Told of removal too, so that the timer is hidden once the time is gone.
    DataGroup<PlayerDataEntity, TimeToVaultExpireComponent> Time{*this, &VaultWidgetView::UpdatedTime, AddedOrRemoved};

private:
    void UpdatedConfig() { _button->SetActive(IsVaultOfCoinsFeatureOn(C().gameInfo())); }

    void UpdatedState() {
        constexpr double aMoment = 1;
        _isFollowing = false;
        // Ends a wait that is still running, or leaving the lobby within the second would still
        // set the flag.
        _arrival.End();
        if (!IsLobbyExtended(State->State)) return;
        _arrival = engine::Stage::current().After(aMoment, [this] {
            _isFollowing = true;
            UpdatedVault();
        });
    }

    void UpdatedVault() {
        // What is skipped here isn't lost: the delayed call in UpdatedState reads the vault as it
        // is by then.
        if (!_isFollowing || !Vault) return;
        const auto& vault = Vault.Get<VaultInfoComponent>();
        _coins->fillAmount = VaultFill(vault);
        // The door stands open while the vault isn't full, so equal values mean that it has to
        // move. Full and open gives MoveDoor(false); full and shut does nothing, which keeps
        // effects and sound from repeating with further updates.
        if (IsFull(vault) == _door->GetBool("Open")) MoveDoor(!IsFull(vault));
        _lure->object().SetActive(vault.VaultWidgetParticle.has_value());
        if (vault.VaultWidgetParticle) _lure->color(*vault.VaultWidgetParticle);
    }

    void MoveDoor(bool isOpening) {
        _door->SetBool("Open", isOpening);
        for (const auto& effect : isOpening ? _opening : _shutting) effect->Play();
        // Only the shutting has a sound, since the door shuts just when the vault is full.
        if (!isOpening) C().dI().soundManager()->PlayOnce(SoundsEnum::VaultFullInLobby, SoundGroup::SoundEffect);
    }

    void UpdatedTime() {
        _timer->SetActive(bool{Time});
        if (Time) _timeText->text(VaultTime(Time.Get<TimeToVaultExpireComponent>(), true));
    }

    engine::Ref<engine::SceneObject> _button, _timer;
    engine::Ref<engine::Animator> _door;
    engine::Ref<engine::Image> _coins, _lure;
    engine::Ref<engine::Text> _timeText;
    std::vector<engine::Ref<engine::Particles>> _opening, _shutting;
    bool _isFollowing = false;
    engine::Subscription _arrival;
};

const engine::ComponentClass VaultWidgetView::type =
    engine::Describe<VaultWidgetView>("VaultWidgetView",
                                      {{"button", &VaultWidgetView::_button},
                                       {"door", &VaultWidgetView::_door},
                                       {"coins", &VaultWidgetView::_coins},
                                       {"lure", &VaultWidgetView::_lure},
                                       {"timer", &VaultWidgetView::_timer},
                                       {"time", &VaultWidgetView::_timeText},
                                       {"opening", &VaultWidgetView::_opening},
                                       {"shutting", &VaultWidgetView::_shutting}},
                                      {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::VaultWidgetViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::VaultWidgetView::VaultButton, [&] {
        // The update flag is replaced only when OpenPopup gives true.
        if (OpenPopup(contexts.popup(), EconomyPopup::VaultPopup)) contexts.playerData().ReplaceMakeVaultUpdate(false);
    });
});

}  // namespace
}  // namespace game
