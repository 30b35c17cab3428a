#include "resources/InputSoundView.h"

#include "contexts/DI.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"

namespace game {

const engine::ComponentClass InputSoundView::type = engine::Describe<InputSoundView>(
    "InputSoundView", {{"sounds", &InputSoundView::_usualSounds}}, {}, &ReactiveViewBase::type);

void InputSoundView::UpdatedSoundInput() {
    ISoundManager& sounds = *C().dI().soundManager();
    if (SoundInput->CustomAudioClip)
        sounds.PlayOnce(SoundInput->CustomAudioClip, SoundGroup::SoundEffect);
    else if (const SoundTrigger* usual = FindTrigger(_usualSounds, SoundInput->EventType))
        sounds.PlayOnce(usual->AudioClip, SoundGroup::SoundEffect);
}

}  // namespace game
