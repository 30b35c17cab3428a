/*
 * Declares a view that keeps two objects, for on and off, in step with the fullscreen component of
 * the GameFlow context.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"

namespace game {

/// Shows whether the game fills the screen.
class FullscreenButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // Removal has to be heard too, as it is what leaving fullscreen looks like.
    DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> FullscreenModeEnabled{
        *this, &FullscreenButtonView::UpdatedFullscreenModeEnabled, ecs::GroupEvent::AddedOrRemoved};

private:
    void UpdatedFullscreenModeEnabled();

    engine::Ref<engine::SceneObject> _isFullscreenOn, _isFullscreenOff;
};

}  // namespace game
