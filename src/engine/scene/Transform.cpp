/*
 * Turns anchors, pivot, size, angles and scale into a rectangle in the object's own space and a
 * matrix into the world. Rectangles are worked out on each call, climbing to the parent where
 * anchors stretch; the world matrix is cached until Moved drops it. Setters therefore end in
 * Moved, or in Resized when the size may change, and a new setter must do the same.
 */
#include "engine/scene/Transform.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/SceneObject.h"

namespace engine {

constexpr Rectangle WholeScreen{-960, -540, 1920, 1080};

// fmod keeps the sign, so -90 becomes 270. The second fmod is for tiny negatives: -1e-9 + 360
// rounds to 360, which must become 0.
static float Turn(float degrees) {
    const float rest = std::fmod(degrees, 360.f);
    return rest < 0 ? std::fmod(rest + 360, 360.f) : rest;
}

static Vector3 Turn(Vector3 degrees) { return {Turn(degrees.x), Turn(degrees.y), Turn(degrees.z)}; }

/// The opposite of Matrix::From for a matrix that only turns.
static Vector3 AnglesOf(const Matrix& rotation) {
    const auto degrees = [](float radians) { return radians * 180 / std::numbers::pi_v<float>; };
    // Rounding can push the sine just past 1, where asin gives NaN.
    const float sine = std::clamp(-rotation.forward.y, -1.f, 1.f);
    // Looking straight up or down, y and z turn about the same axis, so z is set to 0 and y takes
    // the whole turn.
    const bool isUpright = std::abs(sine) < .99999f;
    const float y = isUpright ? std::atan2(rotation.forward.x, rotation.forward.z)
                              : std::atan2(-rotation.right.z, rotation.right.x);
    const float z = isUpright ? std::atan2(rotation.right.y, rotation.up.y) : 0;
    return Turn(Vector3(degrees(std::asin(sine)), degrees(y), degrees(z)));
}

// Leaves the scales out, as AnglesOf needs a matrix that only turns.
static Matrix WorldRotation(SceneObject* object) {
    Matrix rotation;
    for (; object; object = object->parent())
        rotation = Matrix::From({}, object->transform().localAngles(), {1, 1, 1}) * rotation;
    return rotation;
}

void Transform::anchors(Vector2 min, Vector2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Resized();
}

void Transform::anchoredPosition(Vector2 position) {
    if (position == _anchoredPosition) return;
    _anchoredPosition = position;
    Moved();
}

void Transform::sizeDelta(Vector2 size) {
    if (size == _sizeDelta) return;
    _sizeDelta = size;
    Resized();
}

void Transform::pivot(Vector2 pivot) {
    _pivot = pivot;
    Moved();
}

Vector2 Transform::offsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }

Vector2 Transform::offsetMax() const { return offsetMin() + _sizeDelta; }

// With a pivot of .5, min (10, 20) and max (-30, -40) give a sizeDelta of (-40, -60) and an
// anchoredPosition of (-10, -10).
void Transform::offsets(Vector2 min, Vector2 max) {
    _anchoredPosition = min + (max - min) * _pivot;
    _sizeDelta = max - min;
    Resized();
}

Rectangle Transform::ParentRectangle() const {
    return _object.parent() ? _object.parent()->transform().rectangle() : WholeScreen;
}

// Stretched from 0 to 1 across a parent 1920 wide, a sizeDelta of -40 gives a width of 1880 and,
// with a pivot of .5, an x of -940.
Rectangle Transform::rectangle() const {
    Vector2 size = _sizeDelta;
    if (_anchorMin != _anchorMax) size = size + ParentRectangle().size() * (_anchorMax - _anchorMin);
    return {-size.x * _pivot.x, -size.y * _pivot.y, size.x, size.y};
}

// The anchors' span stays the same, so only the difference is added: from 1880 to 1000, a
// sizeDelta of -40 becomes -920.
void Transform::size(Vector2 size) { sizeDelta(_sizeDelta + size - this->size()); }

void Transform::width(float width) { size({width, size().y}); }

void Transform::height(float height) { size({size().x, height}); }

// The point between the anchors that matches the pivot, in the parent's space; anchoredPosition
// counts from here.
Vector2 Transform::AnchorPoint() const {
    const Rectangle parent = ParentRectangle();
    return Vector2{parent.x, parent.y} + parent.size() * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
}

Vector3 Transform::localPosition() const {
    const Vector2 point = AnchorPoint() + _anchoredPosition;
    return {point.x, point.y, _z};
}

void Transform::localPosition(Vector3 position) {
    _anchoredPosition = position.xy() - AnchorPoint();
    _z = position.z;
    Moved();
}

void Transform::localAngles(Vector3 degrees) {
    _angles = Turn(degrees);
    Moved();
}

void Transform::localScale(Vector3 scale) {
    if (scale == _scale) return;
    _scale = scale;
    Moved();
}

Vector3 Transform::position() const { return localToWorld().origin; }

void Transform::position(Vector3 position) {
    SceneObject* parent = _object.parent();
    localPosition(parent ? parent->transform().worldToLocal().Point(position) : position);
}

Vector3 Transform::angles() const { return AnglesOf(WorldRotation(&_object)); }

void Transform::angles(Vector3 degrees) {
    // Takes the parent's turn off the wanted one, which leaves the local angles.
    localAngles(AnglesOf(WorldRotation(_object.parent()).Inverse() * Matrix::From({}, degrees, {1, 1, 1})));
}

Vector3 Transform::worldScale() const {
    Vector3 scale = _scale;
    for (SceneObject* object = _object.parent(); object; object = object->parent()) {
        const Vector3 outer = object->transform().localScale();
        scale = {scale.x * outer.x, scale.y * outer.y, scale.z * outer.z};
    }
    return scale;
}

const Matrix& Transform::localToWorld() const {
    if (!_isPlaced) {
        _localToWorld = Matrix::From(localPosition(), _angles, _scale);
        // Asking the parent places it too, which keeps the rule that Moved relies on.
        if (SceneObject* parent = _object.parent()) _localToWorld = parent->transform().localToWorld() * _localToWorld;
        _isPlaced = true;
    }
    return _localToWorld;
}

Rectangle Transform::worldRectangle() const {
    const Rectangle own = rectangle();
    const Matrix& world = localToWorld();
    // All four corners are needed, as a turn can make any of them the outermost.
    const Vector3 corners[] = {world.Point({own.x, own.y}), world.Point({own.right(), own.y}),
                               world.Point({own.x, own.top()}), world.Point({own.right(), own.top()})};
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

void Transform::Moved() {
    // Whoever is placed has had its ancestors placed, so below one that isn't nobody is.
    if (!_isPlaced) return;
    _isPlaced = false;
    for (const auto& child : _object._children) child->_transform.Moved();
}

void Transform::Resized() {
    // Its own matrix doesn't depend on its size, but its children's anchor points do. Comes before
    // TellResized, so whoever is told reads fresh places.
    Moved();
    _object.TellResized();
    for (SceneObject* child : _object.children())
        if (child->_transform._anchorMin != child->_transform._anchorMax) child->_transform.Resized();
}

}  // namespace engine
