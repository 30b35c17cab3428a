#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/Math.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

namespace engine {

class Material;
class SceneObject;

/// What an object gets from those above it on its canvas.
struct Surroundings {
    float alpha = 1;
    bool isInteractable = true, receivesHits = true;
    /// In the world; nothing outside is drawn or touched.
    std::optional<Rectangle> mask;
    /// Drawn off its place by this much of the world, as a word on a key that is pressed.
    Vector2 shift;

    void Narrow(Rectangle other);
};

/// A corner of a shape: where it is in the object's own space, and in the sprite, from (0, 0) at the bottom left.
struct ShapePoint {
    Vector2 position, picture;
};

/// Draws the parts of canvases, each in its object's own space.
class Painter {
public:
    /// Shows a part of the world in a target of that size.
    Painter(Renderer& renderer, Rectangle world, int width, int height);

    /// From now on in that object's space.
    void Enter(SceneObject& object, const Surroundings& surroundings);

    void DrawShape(const Sprite& sprite, std::span<const ShapePoint> corners, Look look);
    void DrawSprite(const Sprite& sprite, Rectangle area, const Look& look);
    /// Keeps the corners as they are.
    void DrawSliced(const Sprite& sprite, Rectangle area, Look look);
    /// Pixel by pixel where nothing turns or stretches it; the place is of its top left corner.
    void DrawText(const std::shared_ptr<Texture>& texture, Vector2 place, float density, const Look& look);

    /// Pixels to one of the object's space.
    float density() const;
    /// Whether anything drawn in that area can be seen.
    bool Shows(Rectangle area) const;

private:
    Vector2 ToPixels(Vector2 point) const { return _origin + _right * point.x + _up * point.y; }
    void DrawPart(const Sprite& sprite, std::span<const ShapePoint> corners, const Look& look);
    void Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> corners, Look look);

    Renderer& _renderer;
    Rectangle _world, _target;
    float _scale;
    /// The object's axes, in pixels.
    Vector2 _right, _up, _origin;
    float _alpha = 1;
    /// In pixels.
    Rectangle _mask;
    std::vector<Vertex> _corners, _cut;
};

}  // namespace engine
