/*
 * Small value types for points, colours, areas and placements, passed by value and mostly
 * constexpr. Matrix is built from Vector3 columns, and Lerp works on whatever type has the
 * operators it uses, such as the vectors and Color.
 */
#pragma once

#include <cstdint>

namespace engine {

struct Vector2 {
    float x = 0, y = 0;

    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator*(Vector2 a, float factor) { return {a.x * factor, a.y * factor}; }
    // Multiplies part by part; this isn't a dot product.
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr bool operator==(const Vector2&, const Vector2&) = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vector2 can be passed where a Vector3 is wanted, with z at 0.
    constexpr Vector3(Vector2 point) : x(point.x), y(point.y) {}
    constexpr Vector2 xy() const { return {x, y}; }

    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(Vector3 a, float factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
    // Compares exactly, so values that differ by rounding are unequal.
    friend constexpr bool operator==(const Vector3&, const Vector3&) = default;
};

float Length(Vector2 vector);
float Length(Vector3 vector);

// The share isn't limited: from 10 to 20, a share of .5 gives 15 and 1.5 gives 25.
template <class T>
constexpr T Lerp(T from, T to, float share) {
    return from + (to - from) * share;
}

/// Each part from 0 to 1, not multiplied by alpha.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // Sums and differences aren't clamped and may leave the range; Lerp needs the differences to
    // be negative at times.
    friend constexpr Color operator+(Color x, Color y) { return {x.r + y.r, x.g + y.g, x.b + y.b, x.a + y.a}; }
    friend constexpr Color operator-(Color x, Color y) { return {x.r - y.r, x.g - y.g, x.b - y.b, x.a - y.a}; }
    friend constexpr Color operator*(Color x, float factor) {
        return {x.r * factor, x.g * factor, x.b * factor, x.a * factor};
    }
    friend constexpr bool operator==(const Color&, const Color&) = default;
};

/// y grows upwards: (x, y) is the bottom left corner.
struct Rectangle {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float right() const { return x + width; }
    constexpr float top() const { return y + height; }
    constexpr Vector2 center() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 size() const { return {width, height}; }
    constexpr bool Contains(Vector2 point) const {
        // The left and bottom edges belong to it, the right and top ones don't, so a point on the
        // border of two neighbours lies in just one. With no width or height it contains nothing.
        return point.x >= x && point.x < right() && point.y >= y && point.y < top();
    }
    friend constexpr bool operator==(const Rectangle&, const Rectangle&) = default;
};

/// Places points of one space in another: three columns for the axes, one for the origin.
struct Matrix {
    // The defaults leave a point where it is.
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin{0, 0, 0};

    /// Euler angles in degrees, applied about z, then x, then y.
    static Matrix From(Vector3 position, Vector3 angles, Vector3 scale);

    // Only points are moved by the origin: with the origin at (5, 0, 0) and default axes, the
    // point (1, 0, 0) goes to (6, 0, 0), but as a direction it stays.
    Vector3 Point(Vector3 point) const { return Direction(point) + origin; }
    Vector3 Direction(Vector3 direction) const {
        return right * direction.x + up * direction.y + forward * direction.z;
    }
    /// An axis scaled to nothing stays nothing.
    Matrix Inverse() const;
    friend Matrix operator*(const Matrix& outer, const Matrix& inner);
};

}  // namespace engine
