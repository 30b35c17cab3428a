#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Animator;
}

namespace game {

/// The menu of a match: sounds, music, and the way to give up.
class InGameMenuView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, GameMenuComponent> Menu{*this, &InGameMenuView::UpdatedMenu};
    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &InGameMenuView::UpdatedSoundSettings};

private:
    void ViewEnable() override;
    void UpdatedMenu();
    void UpdatedSoundSettings() { ShowToggles(false); }
    void ShowToggles(bool isForced);

    engine::Ref<engine::SceneObject> _menu;
    engine::Ref<engine::Animator> _musicToggle, _soundEffectsToggle;
};

class HandleInGameMenuViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleInGameMenuViewInputSystem(Contexts& contexts);
};

}  // namespace game
