#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"

namespace game {

/// Switches music and sound effects as the player wants. One is enough for the whole game.
class SoundSettingView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSetting{*this, &SoundSettingView::UpdateView};

private:
    void UpdateView();
    void ViewEnable() override { UpdateView(); }
};

}  // namespace game
