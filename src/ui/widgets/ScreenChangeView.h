#pragma once

#include "app/ReactiveViewBase.h"
#include "gameflow/GameState.h"

namespace engine {
class Camera;
class RawImage;
}  // namespace engine

namespace game {

/// One screen fades into the next: a picture of what was there stands in front for a moment.
class ScreenChangeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override;
    void OnGameState(GameState state);

    /// It doesn't see popups: they come and go by themselves.
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::RawImage> _image;
    std::optional<GameState> _state;
    int _fade = 0;
};

}  // namespace game
