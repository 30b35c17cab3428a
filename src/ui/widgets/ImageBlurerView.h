#pragma once

#include "app/ReactiveViewBase.h"

namespace engine {
class Camera;
class Canvas;
class RawImage;
}  // namespace engine

namespace game {

class PopupEntity;

/// Behind some popups the screen stands still and is blurred: one picture of it, below the popups. The View context's
/// flag Blured says that it is in place.
class ImageBlurerView final : public ReactiveViewBase, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    void OnFrame() override;

private:
    void ViewAwake() override;

    void OnPopupOpened(const PopupEntity& popup);
    void OnPopupClosed();
    void MakeScreenshot();
    void FadeTo(float alpha);

    /// It doesn't see popups.
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::Canvas> _canvas;
    engine::Ref<engine::RawImage> _image;
    bool _isMadeScreenshot = false;
    /// How far the fade is, and the alpha at its end.
    float _t = 0, _fadeValue = 0;
    engine::Subscription _blured;
};

}  // namespace game
