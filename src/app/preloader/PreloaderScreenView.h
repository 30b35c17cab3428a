#pragma once

#include "app/ReactiveViewBase.h"
#include "engine/assets/Assets.h"
#include "gameflow/GameState.h"
#include "ui/IAbstractListener.h"
#include "ui/IEventInjectable.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace game {

class EventHandlersEntity;
struct GameStateComponent;

/// Shows how far the start has come, until the first lobby appears; then it is gone for good.
class PreloaderScreenView final : public ReactiveViewBase,
                                  public IEventInjectable,
                                  public IAbstractListener<GameStateComponent> {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;
    void Updated(const GameStateComponent& gameState) override;

private:
    void ViewEnable() override;
    void ViewDisable() override;

    void SetProgress(float percent);
    void ShowProgress(float percent);
    void ShowBackground(const engine::SpritePtr& background);

    engine::Ref<engine::Image> _backgroundImage;
    engine::Ref<engine::Text> _progressTextField;
    engine::Ref<engine::Slider> _progressBarSlider;
    std::optional<ecs::WeakEntity> _listenerEntity;
    GameState _gameState = GameState::Initialising;
    float _progressPercent = 0;
};

}  // namespace game
