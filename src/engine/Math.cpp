/*
 * Works out lengths, turns and matrix products. Matrix::From turns the scaled axes one by one, and
 * both Inverse and the product build on Direction, which leaves the origin out.
 */
#include "engine/Math.h"

#include <cmath>
#include <numbers>

namespace engine {

float Length(Vector2 vector) { return std::hypot(vector.x, vector.y); }

float Length(Vector3 vector) { return std::hypot(vector.x, vector.y, vector.z); }

// The two members pick the plane: with x and y, 90 degrees take (1, 0) to (0, 1). Both are copied
// first, as the first result overwrites one.
static Vector3 Turned(Vector3 vector, float degrees, float Vector3::*first, float Vector3::*second) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(angle), cosine = std::cos(angle);
    const float a = vector.*first, b = vector.*second;
    vector.*first = a * cosine - b * sine;
    vector.*second = a * sine + b * cosine;
    return vector;
}

Matrix Matrix::From(Vector3 position, Vector3 angles, Vector3 scale) {
    const auto turned = [&](Vector3 axis) {
        if (angles.z != 0) axis = Turned(axis, angles.z, &Vector3::x, &Vector3::y);
        if (angles.x != 0) axis = Turned(axis, angles.x, &Vector3::y, &Vector3::z);
        if (angles.y != 0) axis = Turned(axis, angles.y, &Vector3::z, &Vector3::x);
        return axis;
    };
    return {turned({scale.x, 0, 0}), turned({0, scale.y, 0}), turned({0, 0, scale.z}), position};
}

static float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

Matrix Matrix::Inverse() const {
    // The axes stand at right angles, so each is undone by itself.
    const auto undone = [](Vector3 axis) {
        // Dividing by the squared length undoes the scale: (2, 0, 0) becomes (.5, 0, 0), and their
        // product is 1.
        const float square = Dot(axis, axis);
        return square > 0 ? axis * (1 / square) : Vector3();
    };
    const Vector3 x = undone(right), y = undone(up), z = undone(forward);
    // The undone axes go in as rows, which turns the rotation back.
    Matrix inverse{{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}, {}};
    inverse.origin = inverse.Direction(origin) * -1;
    return inverse;
}

// The inner matrix is applied first, then the outer.
Matrix operator*(const Matrix& outer, const Matrix& inner) {
    return {outer.Direction(inner.right), outer.Direction(inner.up), outer.Direction(inner.forward),
            outer.Point(inner.origin)};
}

}  // namespace engine
