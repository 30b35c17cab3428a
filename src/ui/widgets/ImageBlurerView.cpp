#include "ui/widgets/ImageBlurerView.h"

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

const engine::ComponentClass ImageBlurerView::type = engine::Describe<ImageBlurerView>(
    "ImageBlurerView",
    {{"camera", &ImageBlurerView::_camera}, {"canvas", &ImageBlurerView::_canvas}, {"image", &ImageBlurerView::_image}},
    {}, &ReactiveViewBase::type);

void ImageBlurerView::ViewAwake() {
    SubscribeEntityWithComponents(PopupMatcher::PopupRequest(), [this](PopupEntity& popup) { OnPopupOpened(popup); });
    SubscribeEntityWithComponents(CleanupMatcher::UiPopupPlayAnimation(), [this](CleanupEntity&) { OnPopupClosed(); });
}

void ImageBlurerView::OnPopupOpened(const PopupEntity& popup) {
    if (!_camera || !_canvas || !_image)
        return engine::LogWarning("PopupBackView isn't prepared to execute! Please assign all required components.");
    const PopupRequestComponent& request = popup.popupRequest();
    if (request.Show && AreEquals(request.Alias, BackBluredPopups) && !_isMadeScreenshot) MakeScreenshot();
}

void ImageBlurerView::MakeScreenshot() {
    _isMadeScreenshot = true;
    const engine::Rectangle area = _canvas->pixelRectangle();
    const auto width = static_cast<int>(area.width), height = static_cast<int>(area.height);
    const auto capture = engine::Texture::Target("capture", width, height);
    const auto blurred = engine::Texture::Target("blurred", width, height);

    _camera->Render(capture);
    engine::Camera::Copy(capture, blurred, engine::Material::Find("blur").get());

    _image->texture(blurred);
    _image->enabled(true);
    FadeTo(1);
    _blured = engine::Stage::current().After(1, [] { C().view().isBlured(true); });
}

void ImageBlurerView::OnPopupClosed() {
    const auto isOpen = [](PopupAlias alias) { return IsShowingNowOrPending(C().popup(), alias); };
    if (!_isMadeScreenshot || std::ranges::any_of(BackBluredPopups, isOpen)) return;
    _isMadeScreenshot = false;
    FadeTo(0);
    _blured.End();
    C().view().isBlured(false);
}

void ImageBlurerView::FadeTo(float alpha) {
    _t = 0;
    _fadeValue = alpha;
}

void ImageBlurerView::OnFrame() {
    if (_t >= 1 || !_image) return;
    _t += engine::Stage::current().clock().deltaTime() / 2;
    _image->alpha(_image->alpha() + (_fadeValue - _image->alpha()) * std::min(_t, 1.f));
    if (_t < 1 || _fadeValue > 0) return;
    _image->enabled(false);
    _image->texture(nullptr);
}

}  // namespace game
