/*
 * Turns sprites, slices and text given in an object's own space into textured polygons in target
 * pixels, cuts them at the mask and passes them to the Renderer. Enter has to come before any
 * drawing or visibility test for an object, as it sets the axes, origin, opacity and mask that the
 * other methods read. Shapes, plain sprites and slices all go through DrawPart, which finds pixels
 * and texture coordinates, while text works out its own corners. Both ways end in Draw, the one
 * place where opacity and mask are applied.
 */
#include "engine/ui/Painter.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Rectangles that don't meet give a width or height of 0, not a negative one: spans 0 to 10 and 20
// to 30 start at 20 and get max(0, 10 - 20) = 0.
static Rectangle Common(Rectangle a, Rectangle b) {
    const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::max(0.f, std::min(a.right(), b.right()) - left),
            std::max(0.f, std::min(a.top(), b.top()) - bottom)};
}

// A mask can only get smaller on the way down; without one so far, the other is taken whole.
void Surroundings::Narrow(Rectangle other) { mask = mask ? Common(*mask, other) : other; }

// The smaller ratio lets the whole world rectangle fit. A world of 200 by 100 in a target of 400
// by 400 gets scale 2 and fills the lower 200 pixels, as nothing centres it.
Painter::Painter(Renderer& renderer, Rectangle world, int width, int height)
    : _renderer(renderer),
      _world(world),
      _target{0, 0, static_cast<float>(width), static_cast<float>(height)},
      _scale(std::min(width / world.width, height / world.height)) {}

void Painter::Enter(SceneObject& object, const Surroundings& surroundings) {
    const Matrix& matrix = object.transform().localToWorld();
    // The axes are directions, so only the origin takes the shift and the corner of the world.
    _right = matrix.right.xy() * _scale;
    _up = matrix.up.xy() * _scale;
    _origin = (matrix.origin.xy() + surroundings.shift - Vector2(_world.x, _world.y)) * _scale;
    _alpha = surroundings.alpha;
    // Without a mask the edges of the target still limit everything.
    _mask = _target;
    if (const auto& mask = surroundings.mask) {
        const Vector2 corner = (Vector2(mask->x, mask->y) - Vector2(_world.x, _world.y)) * _scale;
        _mask = Common(_target, {corner.x, corner.y, mask->width * _scale, mask->height * _scale});
    }
}

// Says no only when all four corners lie beyond the same edge. A turned area that passes by a
// corner of the mask may thus count as shown, but one that can be seen is never left out.
bool Painter::Shows(Rectangle area) const {
    const Vector2 corners[] = {ToPixels({area.x, area.y}), ToPixels({area.right(), area.y}),
                               ToPixels({area.x, area.top()}), ToPixels({area.right(), area.top()})};
    const auto isBeyond = [&](auto test) { return std::ranges::all_of(corners, test); };
    return !isBeyond([&](Vector2 corner) { return corner.x < _mask.x; }) &&
           !isBeyond([&](Vector2 corner) { return corner.x > _mask.right(); }) &&
           !isBeyond([&](Vector2 corner) { return corner.y < _mask.y; }) &&
           !isBeyond([&](Vector2 corner) { return corner.y > _mask.top(); });
}

float Painter::density() const { return std::max(Length(_right), Length(_up)); }

// Texture and local places move along with the position, so a cut doesn't shift or squeeze the
// picture.
static Vertex Between(const Vertex& from, const Vertex& to, float share) {
    return {Lerp(from.position, to.position, share), Lerp(from.texture, to.texture, share),
            Lerp(from.local, to.local, share)};
}

/// Keeps what lies on one side of an upright or level line.
static void Cut(std::vector<Vertex>& corners, std::vector<Vertex>& kept, float Vector2::*axis, float limit,
                float side) {
    // Goes round the polygon edge by edge. A side of 1 keeps what lies above the limit, -1 what
    // lies below it.
    kept.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vertex &from = corners[i], &to = corners[(i + 1) % corners.size()];
        const float before = (from.position.*axis - limit) * side, after = (to.position.*axis - limit) * side;
        if (before >= 0) kept.push_back(from);
        // The edge crosses the line here, so the two distances differ and the division is defined.
        // Distances of 3 and -1 put the new corner at 3 / 4 of the way.
        if ((before >= 0) != (after >= 0)) kept.push_back(Between(from, to, before / (before - after)));
    }
    // The result goes back into the first list, ready for the next cut, and the old one serves as
    // its buffer.
    corners.swap(kept);
}

void Painter::Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> corners, Look look) {
    // The look is a copy, so the caller can use its own again for the next part.
    look.color.a *= _alpha;
    if (look.color.a <= 0) return;
    const auto isInside = [&](const Vertex& corner) {
        return corner.position.x >= _mask.x && corner.position.x <= _mask.right() && corner.position.y >= _mask.y &&
               corner.position.y <= _mask.top();
    };
    if (!std::ranges::all_of(corners, isInside)) {
        // The span can't be changed, so cutting works on a copy. Four cuts in turn, one for each
        // edge, leave the part inside the mask.
        _cut.assign(corners.begin(), corners.end());
        std::vector<Vertex> kept;
        Cut(_cut, kept, &Vector2::x, _mask.x, 1);
        Cut(_cut, kept, &Vector2::x, _mask.right(), -1);
        Cut(_cut, kept, &Vector2::y, _mask.y, 1);
        Cut(_cut, kept, &Vector2::y, _mask.top(), -1);
        corners = _cut;
    }
    _renderer.Draw(texture, corners, look);
}

void Painter::DrawShape(const Sprite& sprite, std::span<const ShapePoint> corners, Look look) {
    const auto shrink = [&](const ShapePoint& from, const ShapePoint& to) {
        const Vector2 way = to.position - from.position, pixels = (to.picture - from.picture) * sprite.rectangle.size();
        // Sprite pixels to one target pixel along an edge: 100 of them drawn over 50 give 2. The
        // lower bound keeps an edge without length from dividing by zero.
        return Length(pixels) / std::max(Length(_right * way.x + _up * way.y), .01f);
    };
    // The first two edges stand for the whole shape, and the one that is shrunk more decides.
    if (corners.size() > 2) look.shrink = std::max(shrink(corners[0], corners[1]), shrink(corners[1], corners[2]));
    DrawPart(sprite, corners, look);
}

void Painter::DrawPart(const Sprite& sprite, std::span<const ShapePoint> corners, const Look& look) {
    const Vector2 whole(sprite.texture->width(), sprite.texture->height());
    const Rectangle part = sprite.rectangle;
    _corners.clear();
    for (const ShapePoint& corner : corners) {
        // From a share of the sprite to a pixel of its texture. With a part 64 wide at 128 in a
        // texture of 256, a share of .5 is pixel 160, or .625 of the texture. Sprites count from
        // the bottom and texture coordinates from the top, hence the 1 - y below.
        const Vector2 pixel{part.x + corner.picture.x * part.width, part.y + corner.picture.y * part.height};
        _corners.push_back({ToPixels(corner.position), {pixel.x / whole.x, 1 - pixel.y / whole.y}, corner.picture});
    }
    Draw(sprite.texture, _corners, look);
}

// Goes round from the bottom left, so that DrawShape finds a level edge first and an upright one
// second.
static std::array<ShapePoint, 4> Quad(Rectangle area, Rectangle picture) {
    return {{{{area.x, area.y}, {picture.x, picture.y}},
             {{area.right(), area.y}, {picture.right(), picture.y}},
             {{area.right(), area.top()}, {picture.right(), picture.top()}},
             {{area.x, area.top()}, {picture.x, picture.top()}}}};
}

void Painter::DrawSprite(const Sprite& sprite, Rectangle area, const Look& look) {
    DrawShape(sprite, Quad(area, {0, 0, 1, 1}), look);
}

namespace {

struct Stripe {
    float start, end, pictureStart, pictureEnd;
};

/// One direction of a nine-slice picture, as shares of the picture.
std::vector<Stripe> Stripes(float start, float length, float before, float after, float whole, float shrink,
                            bool isTiled) {
    if (before + after <= 0 && !isTiled) return {{start, start + length, 0, 1}};
    // Only the places shrink; the shares of the picture below stay, so the whole border is still
    // shown.
    const float first = start + before * shrink, last = start + length - after * shrink;
    const float from = before / whole, to = 1 - after / whole, middle = whole - before - after;
    std::vector<Stripe> stripes;
    if (before > 0) stripes.push_back({start, first, 0, from});
    // Tiles are never cut off but stretched a little to come out even: a room of 105 for a middle
    // of 20 takes 5 tiles of 21.
    const int count = isTiled && middle > 0 ? std::max(1, static_cast<int>(std::lround((last - first) / middle))) : 1;
    // Where the borders use up all the room, the middle is left out.
    for (int i = 0; i < count && last > first; ++i) {
        stripes.push_back({first + (last - first) * i / count, first + (last - first) * (i + 1) / count, from, to});
    }
    if (after > 0) stripes.push_back({last, start + length, to, 1});
    return stripes;
}

}  // namespace

// Cuts the area into columns and rows and draws a part for each pair. One shrink factor serves
// both directions: borders of 30 and 30 in a width of 40 give 2 / 3, if the height asks for no
// less, and so become 20 each.
void Painter::DrawSliced(const Sprite& sprite, Rectangle area, Look look) {
    const Insets& slices = sprite.slices;
    if (slices == Insets() && !sprite.isTiled) return DrawSprite(sprite, area, look);
    // The same for all parts, however much some of them are stretched.
    look.shrink = sprite.density / std::max(density(), .01f);
    const float width = std::abs(sprite.rectangle.width) / sprite.density,
                height = std::abs(sprite.rectangle.height) / sprite.density;
    // Where there is no room for the corners they become smaller, but stay as round.
    const float shrink = std::min({1.f, area.width / std::max(slices.left + slices.right, 1e-3f),
                                   area.height / std::max(slices.top + slices.bottom, 1e-3f)});
    const auto columns = Stripes(area.x, area.width, slices.left, slices.right, width, shrink, sprite.isTiled);
    for (const Stripe& row : Stripes(area.y, area.height, slices.bottom, slices.top, height, shrink, sprite.isTiled)) {
        for (const Stripe& column : columns) {
            // Goes past DrawShape, which would work out a shrink for each part and replace the
            // common one.
            DrawPart(sprite,
                     Quad({column.start, row.start, column.end - column.start, row.end - row.start},
                          {column.pictureStart, row.pictureStart, column.pictureEnd - column.pictureStart,
                           row.pictureEnd - row.pictureStart}),
                     look);
        }
    }
}

void Painter::DrawText(const std::shared_ptr<Texture>& texture, Vector2 place, float density, const Look& look) {
    const Vector2 size = Vector2(texture->width(), texture->height()) * (1 / density);
    // The place is the top left corner, so the text extends downwards from it.
    const Vector2 right = _right * size.x, down = _up * -size.y;
    Vector2 corner = ToPixels(place);
    // True when a texture pixel falls on about one target pixel, upright and not mirrored. A
    // texture 200 wide at density 2 spans 100 units, and fits where a unit is 2 pixels.
    const bool isPlain = std::abs(right.x - texture->width()) < .5f && std::abs(down.y + texture->height()) < .5f &&
                         std::abs(right.y) < .01f && std::abs(down.x) < .01f;
    // A corner between pixels would blur the letters, so it goes to a whole one, and the size
    // below is the texture's own.
    if (isPlain) corner = {std::round(corner.x), std::round(corner.y)};
    const Vector2 across = isPlain ? Vector2(texture->width(), 0) : right,
                  below = isPlain ? Vector2(0, -texture->height()) : down;
    // The same order as in Quad. Texture coordinates count from the top, local ones from the
    // bottom.
    const Vertex corners[] = {{corner + below, {0, 1}, {0, 0}},
                              {corner + below + across, {1, 1}, {1, 0}},
                              {corner + across, {1, 0}, {1, 1}},
                              {corner, {0, 0}, {0, 1}}};
    Draw(texture, corners, look);
}

}  // namespace engine
