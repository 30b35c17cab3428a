#include "app/preloader/PreloaderScreenView.h"

#include "contexts/EventHandlers.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass PreloaderScreenView::type =
    engine::Describe<PreloaderScreenView>("PreloaderScreenView",
                                          {{"background", &PreloaderScreenView::_backgroundImage},
                                           {"progress", &PreloaderScreenView::_progressTextField},
                                           {"bar", &PreloaderScreenView::_progressBarSlider}},
                                          {}, &ReactiveViewBase::type);

void PreloaderScreenView::Inject(EventHandlersContext& eventHandlers) {
    EventHandlersEntity& listener = eventHandlers.CreateEntity();
    listener.AddGameStateListeners(this);
    _listenerEntity = ecs::WeakEntity(listener);
}

void PreloaderScreenView::Updated(const GameStateComponent& gameState) {
    _gameState = gameState.State;
    object().SetActive(_gameState < GameState::Lobby);
}

void PreloaderScreenView::ViewEnable() {
    ShowProgress(0);
    SubscribeEntityWithComponents(
        GameFlowMatcher::PreloadedPercent(),
        [this](GameFlowEntity& entity) { SetProgress(entity.preloadedPercent().Value); },
        ObserveFlags::DisposeOnDisable);
    SubscribeEntityWithComponents(
        GameResourcesMatcher::PreloaderBackground(),
        [this](GameResourcesEntity& entity) { ShowBackground(entity.preloaderBackground().Value); },
        ObserveFlags::DisposeOnDisable);
}

void PreloaderScreenView::ViewDisable() {
    if (ecs::Entity* listener = _listenerEntity ? _listenerEntity->get() : nullptr) listener->Destroy();
    object().Destroy();
}

void PreloaderScreenView::SetProgress(float percent) {
    engine::CancelTweens(object());
    const auto fill = [this, from = _progressPercent, percent](float share) {
        ShowProgress(from + (percent - from) * share);
    };
    // What a custom picture took to load is over; now the bar shows the rest.
    const bool beginsAgain = percent >= 1 && _gameState == GameState::CustomPreloader;
    engine::StartTween(object(), {{.seconds = 1, .change = fill}}, [this, beginsAgain] {
        if (beginsAgain) ShowProgress(0);
    });
}

void PreloaderScreenView::ShowProgress(float percent) {
    _progressPercent = percent;
    if (_progressTextField) _progressTextField->text(Format("{0}%", static_cast<int>(percent * 100)));
    if (_progressBarSlider) _progressBarSlider->SetValueSilently(percent);
}

void PreloaderScreenView::ShowBackground(const engine::SpritePtr& background) {
    if (_backgroundImage && background) _backgroundImage->sprite(background);
}

}  // namespace game
