/*
 * Connects the loading screen to its data: each of the two groups names the method that brings its
 * component to the screen. Enabling the view starts the bar at zero.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace game {

/// Shows how far the start has come, until the first lobby appears; then it is gone for good.
class PreloaderScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, PreloadedPercentComponent> PreloadedPercent{*this, &PreloaderScreenView::UpdatedPercent};
    DataGroup<GameResourcesEntity, PreloaderBackgroundComponent> Background{*this,
                                                                            &PreloaderScreenView::UpdatedBackground};

private:
    void ViewEnable() override { ShowProgress(0); }
    void ViewDisable() override { object().Destroy(); }

    void UpdatedPercent();
    void UpdatedBackground();
    // The picture is taken by value because the routine goes on in later frames, when a reference
    // to the component's value might no longer hold.
    engine::Routine ChangeBackground(engine::SpritePtr picture);
    void ShowProgress(float percent);

    engine::Ref<engine::Image> _backgroundImage;
    engine::Ref<engine::Text> _progressTextField;
    engine::Ref<engine::Slider> _progressBarSlider;
    // What the bar shows now, as a share of 1. A new percent in the middle of a run goes on from
    // here.
    float _progressPercent = 0;
};

}  // namespace game
