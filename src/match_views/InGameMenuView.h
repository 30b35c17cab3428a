/*
 * Declares a view that reacts to two groups of entities. Gaining or losing the menu component
 * leads to UpdatedMenu, and a change of the sound settings leads to ShowToggles.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"

namespace engine {
class Animator;
}

namespace game {

/// The menu of a match: sounds, music, and the way to give up.
class InGameMenuView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // AddedOrRemoved makes the handler run on removal too, so UpdatedMenu must cope with an empty
    // group.
    DataGroup<GameplayEntity, GameMenuComponent> Menu{*this, &InGameMenuView::UpdatedMenu,
                                                      ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &InGameMenuView::UpdatedSoundSettings};

private:
    void UpdatedMenu();
    // A change of the settings always asks for an unforced showing.
    void UpdatedSoundSettings() { ShowToggles(false); }
    void ShowToggles(bool isForced);

    engine::Ref<engine::SceneObject> _menu;
    engine::Ref<engine::Animator> _musicToggle, _soundEffectsToggle;
};

}  // namespace game
