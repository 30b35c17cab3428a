#include "resources/SoundSettingView.h"

#include "contexts/DI.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"

namespace game {

const engine::ComponentClass SoundSettingView::type =
    engine::Describe<SoundSettingView>("SoundSettingView", {}, {}, &ReactiveViewBase::type);

void SoundSettingView::UpdateView() {
    ISoundManager* sounds = C().dI().soundManager();
    if (!sounds) return;
    const bool isMusicOn = SoundSetting && SoundSetting->IsMusicEnabled;
    const bool isSoundOn = SoundSetting && SoundSetting->IsSoundEffectsEnabled;
    sounds->SetVolume(isMusicOn ? .5f : 0, isSoundOn ? 1 : 0);
}

}  // namespace game
