#pragma once

#include "engine/ui/Fill.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Shows a picture, in nine slices if it has them; a plain area of its colour without one.
class Image : public Graphic, public LayoutSource {
public:
    static const ComponentClass type;

    const SpritePtr& sprite() const { return _sprite; }
    void sprite(SpritePtr sprite) { _sprite = std::move(sprite); }

    FillKind fill = FillKind::None;
    float fillAmount = 1;
    /// From the right, from the top, anticlockwise.
    bool isFillReversed = false;
    /// As large as it fits without being stretched.
    bool preservesAspect = false;

    /// Prepares the pictures of the object and all below it, shown or not.
    static void PrepareAll(const SceneObject& object);

    /// Takes the size of the picture.
    void SetNativeSize();

    float PreferredWidth() const override;
    float PreferredHeight() const override;
    void Draw(Painter& painter) override;

private:
    SpritePtr _sprite;
};

/// Shows a texture as a whole, such as what a camera has drawn.
class RawImage : public Graphic {
public:
    static const ComponentClass type;

    const std::shared_ptr<Texture>& texture() const { return _sprite ? _sprite->texture : _none; }
    void texture(std::shared_ptr<Texture> texture) { _sprite = texture ? Sprite::Of(std::move(texture)) : nullptr; }

    void Draw(Painter& painter) override;

private:
    static const std::shared_ptr<Texture> _none;

    SpritePtr _sprite;
};

}  // namespace engine
