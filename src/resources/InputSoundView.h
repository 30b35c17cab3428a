#pragma once

#include "app/DataGroup.h"
#include "contexts/Sound.h"
#include "resources/SoundInput.h"

namespace game {

/// Sounds when the player touches a control that has a SoundInput. One is enough for the whole game.
class InputSoundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<SoundEntity, SoundInputComponent> SoundInput{*this, &InputSoundView::UpdatedSoundInput};

private:
    void UpdatedSoundInput();

    std::vector<SoundTrigger> _usualSounds;
};

}  // namespace game
