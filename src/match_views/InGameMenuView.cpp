/*
 * Shows the match menu and keeps its two sound switches in step with the settings. Clicks don't
 * touch the view: they change the game menu component or the sound settings, and the data groups
 * bring the change back to UpdatedMenu or UpdatedSoundSettings. Both end in ShowToggles, which
 * does nothing while the menu is closed.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "gameflow/SoundSettings.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "ui/animators/ToggleTrigger.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/InGameMenuView.h"

namespace game {
namespace {

/// The menu of a match: sounds, music, and the way to give up.
class InGameMenuView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // On removal Menu is empty, and UpdatedMenu then closes the menu.
    DataGroup<GameplayEntity, GameMenuComponent> Menu{*this, &InGameMenuView::UpdatedMenu, AddedOrRemoved};
    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &InGameMenuView::UpdatedSoundSettings};

private:
    void UpdatedMenu() {
        _menu->SetActive(Menu && Menu->IsOpened);
        // Settings may have changed while the menu was closed, so the switches are set anew at
        // each opening. The forced flag sets this case apart from a switch made in the open menu.
        if (_menu->activeSelf()) ShowToggles(true);
    }

    void UpdatedSoundSettings() { ShowToggles(false); }

    void ShowToggles(bool isForced) {
        // SoundSettings may not have arrived when the menu opens; UpdatedSoundSettings then makes
        // up for it.
        if (!SoundSettings || !_menu->activeSelf()) return;
        _musicToggle->SetTrigger(ToggleTrigger(SoundSettings->IsMusicEnabled, isForced));
        _soundEffectsToggle->SetTrigger(ToggleTrigger(SoundSettings->IsSoundEffectsEnabled, isForced));
    }

    engine::Ref<engine::SceneObject> _menu;
    engine::Ref<engine::Animator> _musicToggle, _soundEffectsToggle;
};

const engine::ComponentClass InGameMenuView::type =
    engine::Describe<InGameMenuView>("InGameMenuView",
                                     {{"menu", &InGameMenuView::_menu},
                                      {"music", &InGameMenuView::_musicToggle},
                                      {"sounds", &InGameMenuView::_soundEffectsToggle}},
                                     {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::InGameMenuViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::InGameMenuView;
    GameplayContext& gameplay = contexts.gameplay();
    on.OnClick(OpenMenu, [&] {
        // Without a menu component there is nothing to toggle, and the click is ignored.
        if (gameplay.hasGameMenu()) gameplay.ReplaceGameMenu(!gameplay.gameMenu().IsOpened);
    });
    on.OnClick(Resign, [&] {
        // The possible loss is worked out at the click and handed to the popup. If no popup opens,
        // the menu still closes.
        if (PopupEntity* popup = OpenPopup(contexts.popup(), MatchPopup::Resign))
            popup->AddResignPopup(false, PotentialLostValue(contexts));
        gameplay.ReplaceGameMenu(false);
    });
    // The switches move only when the changed settings come back through the data group.
    on.OnClick(Sound, [&] { SwitchSoundEffects(contexts.gameFlow()); });
    on.OnClick(Music, [&] { SwitchMusic(contexts.gameFlow()); });
});

}  // namespace
}  // namespace game
