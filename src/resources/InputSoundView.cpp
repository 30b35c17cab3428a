#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/Sound.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"
#include "resources/SoundInput.h"

namespace game {
namespace {

/// Sounds when the player touches a control that has a SoundInput. One is enough for the whole game.
class InputSoundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<SoundEntity, SoundInputComponent> SoundInput{*this, &InputSoundView::UpdatedSoundInput};

private:
    void UpdatedSoundInput() {
        ISoundManager& sounds = *C().dI().soundManager();
        if (SoundInput->CustomAudioClip)
            sounds.PlayOnce(SoundInput->CustomAudioClip, SoundGroup::SoundEffect);
        else if (const SoundTrigger* usual = FindTrigger(_usualSounds, SoundInput->EventType))
            sounds.PlayOnce(usual->AudioClip, SoundGroup::SoundEffect);
    }

    std::vector<SoundTrigger> _usualSounds;
};

const engine::ComponentClass InputSoundView::type = engine::Describe<InputSoundView>(
    "InputSoundView", {{"sounds", &InputSoundView::_usualSounds}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
