#include "app/ReactiveViewBase.h"
#include "contexts/GameFlow.h"
#include "engine/animation/Tween.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "gameflow/GameState.h"

namespace game {
namespace {

constexpr float FadeTime = .35f;

/// One screen fades into the next: a picture of what was there stands in front for a moment.
class ScreenChangeView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    /// Told before any screen has changed.
    void ViewAwake() override {
        SubscribeEntityWithComponents(GameFlowMatcher::GameState(),
                                      [this](GameFlowEntity& entity) { OnGameState(entity.gameState().State); });
    }

    void OnGameState(GameState state) {
        // Until the lobby opens there is only one screen.
        if (std::exchange(_state, state) == state || state <= GameState::Preloader) return;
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

    /// It doesn't see popups: they come and go by themselves.
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::RawImage> _image;
    GameState _state{};
    int _fade = 0;
};

const engine::ComponentClass ScreenChangeView::type = engine::Describe<ScreenChangeView>(
    "ScreenChangeView", {{"camera", &ScreenChangeView::_camera}, {"image", &ScreenChangeView::_image}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
