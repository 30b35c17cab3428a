#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {

/// Shows whether the game fills the screen.
class FullscreenButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> FullscreenModeEnabled{
        *this, &FullscreenButtonView::UpdatedFullscreenModeEnabled, ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewEnable() override { UpdatedFullscreenModeEnabled(); }
    void UpdatedFullscreenModeEnabled();

    engine::Ref<engine::SceneObject> _isFullscreenOn, _isFullscreenOff;
};

class HandleFullscreenButtonViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleFullscreenButtonViewInputSystem(Contexts& contexts);
};

}  // namespace game
