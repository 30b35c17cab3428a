/*
 * Passes the player's sound settings on to the sound manager as two volumes, at each change of the
 * settings and whenever the view is enabled.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"

namespace game {
namespace {

/// Switches music and sound effects as the player wants. One is enough for the whole game.
class SoundSettingView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSetting{*this, &SoundSettingView::UpdateView};

private:
    void UpdateView() {
        ISoundManager* sounds = C().dI().soundManager();
        // Without a manager the change is dropped; the next change or enabling applies the
        // settings anew.
        if (!sounds) return;
        // Missing settings count as off, so both stay silent until they exist.
        const bool isMusicOn = SoundSetting && SoundSetting->IsMusicEnabled;
        const bool isSoundOn = SoundSetting && SoundSetting->IsSoundEffectsEnabled;
        // Music that is on plays at half volume, effects at full.
        sounds->SetVolume(isMusicOn ? .5f : 0, isSoundOn ? 1 : 0);
    }

    void ViewEnable() override { UpdateView(); }
};

const engine::ComponentClass SoundSettingView::type =
    engine::Describe<SoundSettingView>("SoundSettingView", {}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
