/*
 * Draws pictures into the rectangle of their object and tells layouts how much room they would
 * like. An Image first settles its area from aspect and outset, then draws it whole or cut to the
 * shapes of FillShapes; a RawImage just stretches its sprite over the rectangle.
 */
#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/scene/Fields.h"

namespace engine {

// The numbers are the values of FillKind and must follow its order.
static EnumNames EnumTypeOf(FillKind) {
    static constexpr EnumNames::Member members[] = {{0, "none"}, {1, "horizontal"}, {2, "vertical"}, {3, "radial"}};
    return {members};
}

const ComponentClass Image::type = Describe<Image>("Image",
                                                   {{"sprite", &Image::_sprite},
                                                    {"fill", &Image::fill},
                                                    {"amount", &Image::fillAmount},
                                                    {"reversed", &Image::isFillReversed},
                                                    {"aspect", &Image::preservesAspect}},
                                                   {{"SetNativeSize", &Image::SetNativeSize}}, &Graphic::type);

const ComponentClass RawImage::type = Describe<RawImage>("RawImage", {}, {}, &Graphic::type);

// Lets texture() return a reference even when there is no sprite.
const std::shared_ptr<Texture> RawImage::_none;

void Image::PrepareAll(const SceneObject& object) {
    for (const Image* image : object.GetComponentsInChildren<Image>(true))
        if (image->_sprite && image->alpha() > 0) image->_sprite->Prepare();
}

void Image::SetNativeSize() {
    if (_sprite) transform().size(_sprite->size());
}

/// A frame can be as small as its corners.
static Vector2 Wish(const Sprite& sprite) {
    const Insets &slices = sprite.slices, &outset = sprite.outset;
    if (slices == Insets()) return sprite.size();
    // The outset lies outside the rectangle and needs no room: slices of 20 and outsets of 4 on
    // both sides make 20 + 20 - 4 - 4 = 32.
    return {slices.left + slices.right - outset.left - outset.right,
            slices.top + slices.bottom - outset.top - outset.bottom};
}

float Image::PreferredWidth() const { return _sprite ? Wish(*_sprite).x : 0; }

float Image::PreferredHeight() const { return _sprite ? Wish(*_sprite).y : 0; }

void Image::Draw(Painter& painter) {
    const Sprite& sprite = _sprite ? *_sprite : Sprite::Plain();
    Rectangle area = transform().rectangle();
    const Vector2 size = sprite.size();
    float shrink = 1;
    if (preservesAspect && _sprite) {
        // The tighter side decides: a 100 x 100 picture in a 200 x 100 area keeps a factor of 1
        // and is centred.
        shrink = std::min(area.width / size.x, area.height / size.y);
        const Vector2 fitting = size * shrink, corner = area.center() - fitting * .5f;
        area = {corner.x, corner.y, fitting.x, fitting.y};
    } else {
        const Vector2 wish = Wish(sprite);
        shrink = std::min(area.width / std::max(wish.x, 1e-3f), area.height / std::max(wish.y, 1e-3f));
        // The corners of a sliced frame may shrink in a small area but do not grow in a large one.
        if (sprite.slices != Insets()) shrink = std::min(shrink, 1.f);
    }
    const Insets& outset = sprite.outset;
    // Grows the area by the scaled outset, so that the picture without it fills the rectangle.
    area = {area.x - outset.left * shrink, area.y - outset.bottom * shrink,
            area.width + (outset.left + outset.right) * shrink, area.height + (outset.top + outset.bottom) * shrink};
    if (fill == FillKind::None) return painter.DrawSliced(sprite, area, look());
    for (const std::vector<Vector2>& shape : FillShapes(fill, fillAmount, isFillReversed)) {
        std::vector<ShapePoint> corners;
        // The same fraction picks the place in the area and in the picture, so a partial fill cuts
        // the picture off and does not squeeze it.
        for (const Vector2 point : shape) corners.push_back({Vector2(area.x, area.y) + point * area.size(), point});
        painter.DrawShape(sprite, corners, look());
    }
}

void RawImage::Draw(Painter& painter) {
    if (_sprite) painter.DrawSprite(*_sprite, transform().rectangle(), look());
}

}  // namespace engine
