/*
 * Declares a view with one object for each state of the fullscreen mode, which is brought up to
 * date on enabling and at each change.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"

namespace game {

/// Shows whether the game fills the screen.
class FullscreenButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override { UpdatedFullscreenModeEnabled(); }
    void UpdatedFullscreenModeEnabled();

    // Removal is heard as well as addition, so that both reach the same handler.
    DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> FullscreenModeEnabled{
        *this, &FullscreenButtonView::UpdatedFullscreenModeEnabled, ecs::GroupEvent::AddedOrRemoved};
    engine::Ref<engine::SceneObject> _isFullscreenOn, _isFullscreenOff;
};

}  // namespace game
