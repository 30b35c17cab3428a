#include "ui/widgets/ScreenChangeView.h"

#include "contexts/GameFlow.h"
#include "engine/animation/Tween.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"

namespace game {

const engine::ComponentClass ScreenChangeView::type = engine::Describe<ScreenChangeView>(
    "ScreenChangeView", {{"camera", &ScreenChangeView::_camera}, {"image", &ScreenChangeView::_image}}, {},
    &ReactiveViewBase::type);

constexpr float FadeTime = .35f;

/// Told before any screen has changed.
void ScreenChangeView::ViewAwake() {
    SubscribeEntityWithComponents(GameFlowMatcher::GameState(),
                                  [this](GameFlowEntity& entity) { OnGameState(entity.gameState().State); });
}

void ScreenChangeView::OnGameState(GameState state) {
    if (std::exchange(_state, state).value_or(state) == state) return;
    const engine::Screen& screen = engine::Screen::current();
    const auto before = engine::Texture::Target("before", screen.width, screen.height);
    _camera->Render(before);
    _image->texture(before);
    _image->alpha(1);
    _image->enabled(true);

    engine::CancelTween(_fade);
    const auto fade = [this](float share) { _image->alpha(1 - share); };
    _fade = engine::StartTween(object(), {{FadeTime, fade, engine::Ease::InOutSine}}, [this] {
        _image->enabled(false);
        _image->texture(nullptr);
    });
}

}  // namespace game
