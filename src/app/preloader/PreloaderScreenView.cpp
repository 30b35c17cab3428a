/*
 * Runs the bar and its text to each new percent within one second, and changes the background once
 * the new texture is there. Both the tween and the reset go through ShowProgress, which remembers
 * what is shown as the start of the next run.
 */
#include "app/preloader/PreloaderScreenView.h"

#include "engine/animation/Tween.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass PreloaderScreenView::type =
    engine::Describe<PreloaderScreenView>("PreloaderScreenView",
                                          {{"background", &PreloaderScreenView::_backgroundImage},
                                           {"progress", &PreloaderScreenView::_progressTextField},
                                           {"bar", &PreloaderScreenView::_progressBarSlider}},
                                          {}, &ReactiveViewBase::type);

void PreloaderScreenView::UpdatedPercent() {
    // Two tweens at once would both write the progress, and the bar would jump between them.
    engine::CancelTweens(object());
    const float percent = PreloadedPercent->Value;
    // The start is copied because ShowProgress overwrites _progressPercent at each step. From 0.5
    // to 1, a share of 0.5 gives 0.75, shown as 75%.
    const auto fill = [this, from = _progressPercent, percent](float share) {
        ShowProgress(from + (percent - from) * share);
    };
    // What a custom picture took to load is over; now the bar shows the rest.
    const bool beginsAgain = percent >= 1 && IsIn(C().gameFlow(), GameState::CustomPreloader);
    // The state was read before the tween: FillPreloaderSystem waits a second too and may have
    // changed it by the end.
    engine::StartTween(object(), {{.seconds = 1, .change = fill}}, [this, beginsAgain] {
        if (beginsAgain) ShowProgress(0);
    });
}

void PreloaderScreenView::UpdatedBackground() {
    if (Background->Value) StartRoutine(ChangeBackground(Background->Value));
}

/// The old picture stays until the new one is decoded.
engine::Routine PreloaderScreenView::ChangeBackground(engine::SpritePtr picture) {
    while (!picture->texture->isThere()) co_await engine::NextFrame();
    _backgroundImage->sprite(picture);
}

void PreloaderScreenView::ShowProgress(float percent) {
    _progressPercent = percent;
    // The cast cuts off the fraction, so 0.999 still shows 99%.
    _progressTextField->text(Format("{0}%", static_cast<int>(percent * 100)));
    _progressBarSlider->SetValueSilently(percent);
}

}  // namespace game
