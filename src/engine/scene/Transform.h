#pragma once

#include "engine/Math.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;

/// Where a scene object is: a rectangle laid out in its parent's, then moved, turned and scaled about its pivot.
/// World units are pixels of the 1920 x 1080 screen, with the origin in its middle and y upwards.
class Transform final : public Referable {
public:
    explicit Transform(SceneObject& object) : _object(object) {}

    SceneObject& object() const { return _object; }

    /// Shares of the parent's rectangle that the corners hang on: equal ones pin a point, different ones stretch.
    Vector2 anchorMin() const { return _anchorMin; }
    Vector2 anchorMax() const { return _anchorMax; }
    void anchors(Vector2 min, Vector2 max);
    /// The pivot's distance from its anchor.
    Vector2 anchoredPosition() const { return _anchoredPosition; }
    void anchoredPosition(Vector2 position);
    /// The size beyond what the anchors span.
    Vector2 sizeDelta() const { return _sizeDelta; }
    void sizeDelta(Vector2 size);
    Vector2 pivot() const { return _pivot; }
    void pivot(Vector2 pivot);
    /// Distances of the corners from their anchors.
    Vector2 offsetMin() const;
    Vector2 offsetMax() const;
    void offsets(Vector2 min, Vector2 max);

    /// The rectangle in its own space: the pivot is at (0, 0).
    Rectangle rectangle() const;
    Vector2 size() const { return rectangle().size(); }
    /// Whatever the anchors are.
    void size(Vector2 size);
    void width(float width);
    void height(float height);

    Vector3 localPosition() const;
    void localPosition(Vector3 position);
    Vector3 localAngles() const { return _angles; }
    void localAngles(Vector3 degrees);
    Vector3 localScale() const { return _scale; }
    void localScale(Vector3 scale);

    Vector3 position() const;
    void position(Vector3 position);
    Vector3 angles() const;
    void angles(Vector3 degrees);
    Vector3 worldScale() const;

    const Matrix& localToWorld() const;
    Matrix worldToLocal() const { return localToWorld().Inverse(); }
    /// The smallest upright rectangle around it in the world.
    Rectangle worldRectangle() const;

private:
    friend class SceneObject;

    /// Its own and its descendants' world placement must be computed again.
    void Moved();
    void Resized();
    Vector2 AnchorPoint() const;
    Rectangle ParentRectangle() const;

    SceneObject& _object;
    Vector2 _anchorMin{.5f, .5f}, _anchorMax{.5f, .5f}, _anchoredPosition, _sizeDelta{100, 100}, _pivot{.5f, .5f};
    Vector3 _angles, _scale{1, 1, 1};
    float _z = 0;
    mutable Matrix _localToWorld;
    mutable bool _isPlaced = false;
};

}  // namespace engine
