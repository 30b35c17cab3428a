/*
 * Draws the start's progress as a bar, a number and a picture behind them, fed by two data groups.
 * A new percentage starts a one-second tween from the value on the screen to the new one, while a
 * new background waits in a routine until its texture can be shown. Both the tween and its end go
 * through ShowProgress, which writes the text, the bar and the remembered value together, so the
 * next tween starts from what is seen.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "engine/animation/Tween.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "util/Format.h"

namespace game {
namespace {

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

    void UpdatedPercent() {
        // Without this an earlier tween would go on writing the bar beside the new one. Where it
        // stopped is kept in _progressPercent, from which the new one starts: from 0.25 to 0.75,
        // half the time gives 0.5 if the share grows evenly.
        engine::CancelTweens(object());
        const float percent = PreloadedPercent->Value;
        const auto fill = [this, from = _progressPercent, percent](float share) {
            ShowProgress(from + (percent - from) * share);
        };
        // What a custom picture took to load is over; now the bar shows the rest.
        const bool beginsAgain = percent >= 1 && IsIn(C().gameFlow(), GameState::CustomPreloader);
        // The game state was read above, before the tween: by its end, a second later, the game
        // may have left CustomPreloader, and the bar would not go back to 0.
        engine::StartTween(object(), {{.seconds = 1, .change = fill}}, [this, beginsAgain] {
            if (beginsAgain) ShowProgress(0);
        });
    }

    void UpdatedBackground() {
        if (Background->Value) StartRoutine(ChangeBackground(Background->Value));
    }

    /// The old picture stays until the new one is decoded.
    engine::Routine ChangeBackground(engine::SpritePtr picture) {
        while (!picture->texture->isDecoded()) co_await engine::NextFrame();
        _backgroundImage->sprite(picture);
    }

    void ShowProgress(float percent) {
        _progressPercent = percent;
        // The cast cuts off and does not round: 0.999 is still 99%, so 100% appears only at a full
        // 1.
        _progressTextField->text(Format("{0}%", static_cast<int>(percent * 100)));
        _progressBarSlider->SetValueSilently(percent);
    }

    engine::Ref<engine::Image> _backgroundImage;
    engine::Ref<engine::Text> _progressTextField;
    engine::Ref<engine::Slider> _progressBarSlider;
    float _progressPercent = 0;
};

const engine::ComponentClass PreloaderScreenView::type =
    engine::Describe<PreloaderScreenView>("PreloaderScreenView",
                                          {{"background", &PreloaderScreenView::_backgroundImage},
                                           {"progress", &PreloaderScreenView::_progressTextField},
                                           {"bar", &PreloaderScreenView::_progressBarSlider}},
                                          {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
