/*
 * Lays a blurred still of the screen behind the popups that want one. A popup request takes the
 * picture unless one is already up, and a popup's animation event takes it down once no such popup
 * is left. FadeTo only sets the goal, and OnFrame moves the alpha towards it. The flag Blured
 * comes a while after the picture and goes as soon as the picture begins to fade.
 */
#include "app/ReactiveViewBase.h"
#include "contexts/Cleanup.h"
#include "contexts/Popup.h"
#include "contexts/View.h"
#include "engine/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "popups/PopupRequests.h"

namespace game {
namespace {

/// Behind some popups the screen stands still and is blurred: one picture of it, below the popups. The View context's
/// flag Blured says that it is in place.
class ImageBlurerView final : public ReactiveViewBase, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    void OnFrame() override {
        // A share of 1 means that no fade is running.
        if (_t >= 1 || !_image) return;
        _t += engine::Stage::current().clock().deltaTime() / 2;
        // Moves by a growing share of what is left: towards 1, shares of 0.25 and 0.5 give 0.25
        // and then 0.625. The last step has a share of 1 and lands exactly on the goal.
        _image->alpha(_image->alpha() + (_fadeValue - _image->alpha()) * std::min(_t, 1.f));
        // Only a finished fade to nothing lets the picture go; after fading in it has to stay.
        if (_t < 1 || _fadeValue > 0) return;
        _image->enabled(false);
        _image->texture(nullptr);
    }

private:
    void ViewAwake() override {
        SubscribeEntityWithComponents(PopupMatcher::PopupRequest(),
                                      [this](PopupEntity& popup) { OnPopupOpened(popup); });
        SubscribeEntityWithComponents(CleanupMatcher::UiPopupPlayAnimation(),
                                      [this](CleanupEntity&) { OnPopupClosed(); });
    }

    void OnPopupOpened(const PopupEntity& popup) {
        if (!_camera || !_canvas || !_image)
            return engine::LogWarning(
                "PopupBackView isn't prepared to execute! Please assign all required components.");
        const PopupRequestComponent& request = popup.popupRequest();
        // Further popups share the picture that is there.
        if (request.Show && IsBackBlured(request.Alias) && !_isMadeScreenshot) MakeScreenshot();
    }

    void OnPopupClosed() {
        const auto isBehind = [](const PopupEntity& popup) {
            return popup.popupRequest().Show && IsBackBlured(popup.popupRequest().Alias);
        };
        // Another blurred popup that is still shown keeps the picture.
        if (!_isMadeScreenshot ||
            std::ranges::any_of(C().popup().GetGroup(PopupMatcher::PopupRequest()).entities(), isBehind))
            return;
        // Cleared at the start of the fade, so a popup that opens meanwhile takes a new picture
        // and fades in from the alpha reached.
        _isMadeScreenshot = false;
        FadeTo(0);
        // Without this, closing within the first second would let the timer set the flag after it
        // was cleared.
        _blured.End();
        C().view().isBlured(false);
    }

    void MakeScreenshot() {
        _isMadeScreenshot = true;
        const engine::Rectangle area = _canvas->pixelRectangle();
        const auto width = static_cast<int>(area.width), height = static_cast<int>(area.height);
        // Two textures, because the blur reads one while it writes the other.
        const auto capture = engine::Texture::Target("capture", width, height);
        const auto blurred = engine::Texture::Target("blurred", width, height);

        _camera->Render(capture);
        engine::Camera::Copy(capture, blurred, engine::Material::Find("blur").get());

        _image->texture(blurred);
        _image->enabled(true);
        FadeTo(1);
        // The fade takes two seconds, so the flag is set while it is still under way.
        _blured = engine::Stage::current().After(1, [] { C().view().isBlured(true); });
    }

    void FadeTo(float alpha) {
        _t = 0;
        _fadeValue = alpha;
    }

    /// It doesn't see popups.
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::Canvas> _canvas;
    engine::Ref<engine::RawImage> _image;
    bool _isMadeScreenshot = false;
    /// How far the fade is, and the alpha at its end.
    float _t = 0, _fadeValue = 0;
    engine::Subscription _blured;
};

const engine::ComponentClass ImageBlurerView::type = engine::Describe<ImageBlurerView>(
    "ImageBlurerView",
    {{"camera", &ImageBlurerView::_camera}, {"canvas", &ImageBlurerView::_canvas}, {"image", &ImageBlurerView::_image}},
    {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
