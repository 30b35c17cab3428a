/*
 * Reshapes a share of time into a share of change, by formula, by a curve solved numerically, or
 * by points read from a file. Eased returns exactly 0 and 1 at the ends, though between them some
 * curves go outside that range. A Curve relies on growing times, which ReadValue checks before it
 * builds one.
 */
#include "engine/animation/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

const EnumNames& EnumTypeOf(Ease) {
    static constexpr EnumNames::Member members[] = {
        {int(Ease::Linear), "linear"},
        {int(Ease::InQuad), "in-quad"},
        {int(Ease::OutQuad), "out-quad"},
        {int(Ease::InOutQuad), "in-out-quad"},
        {int(Ease::InCubic), "in-cubic"},
        {int(Ease::OutCubic), "out-cubic"},
        {int(Ease::OutQuint), "out-quint"},
        {int(Ease::OutSine), "out-sine"},
        {int(Ease::InOutSine), "in-out-sine"},
        {int(Ease::InCirc), "in-circ"},
        {int(Ease::OutCirc), "out-circ"},
        {int(Ease::InBack), "in-back"},
        {int(Ease::OutBack), "out-back"},
        {int(Ease::In), "in"},
        {int(Ease::Out), "out"},
        {int(Ease::InOut), "in-out"},
        {int(Ease::Popup), "popup"},
        {int(Ease::Checker), "checker"},
        {int(Ease::Dice), "dice"},
    };
    static constexpr EnumNames names{members};
    return names;
}

/// The curve from (0, 0) to (1, 1) with these two control points, by its x.
static float Bezier(Vector2 first, Vector2 second, float x) {
    const auto at = [](float a, float b, float t) {
        return 3 * a * t * (1 - t) * (1 - t) + 3 * b * t * t * (1 - t) + t * t * t;
    };
    // Halves the range 20 times to find the t whose x is the one asked for, to about a millionth.
    // This needs x to grow with t, so both control points keep x between 0 and 1. For "in" at 0.5
    // the first middle has x 0.6575, so the upper end comes down to 0.5.
    float low = 0, high = 1;
    for (int i = 0; i < 20; ++i) {
        const float middle = (low + high) / 2;
        (at(first.x, second.x, middle) < x ? low : high) = middle;
    }
    return at(first.y, second.y, low);
}

/// There at three fifths, up again a little, and down at the end.
static float Bounce(float t) {
    constexpr float Landing = .6f, Height = .12f;
    if (t < Landing) return t * t / (Landing * Landing);
    // The dip is deepest midway: at t = 0.8 flight is 0.5 and the result is 1 - 0.12 = 0.88.
    const float flight = (t - Landing) / (1 - Landing);
    return 1 - 4 * Height * flight * (1 - flight);
}

float Eased(Ease ease, float t, float overshoot) {
    // Written this way round so that NaN gives 0 as well.
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    constexpr float pi = std::numbers::pi_v<float>;
    const float rest = 1 - t;
    switch (ease) {
        case Ease::Linear: return t;
        case Ease::InQuad: return t * t;
        case Ease::OutQuad: return 1 - rest * rest;
        case Ease::InOutQuad: return t < .5f ? 2 * t * t : 1 - 2 * rest * rest;
        case Ease::InCubic: return t * t * t;
        case Ease::OutCubic: return 1 - rest * rest * rest;
        case Ease::OutQuint: return 1 - rest * rest * rest * rest * rest;
        case Ease::OutSine: return std::sin(t * pi / 2);
        case Ease::InOutSine: return (1 - std::cos(t * pi)) / 2;
        case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
        case Ease::OutCirc: return std::sqrt(1 - rest * rest);
        // Below 0 at first: with the default overshoot t = 0.5 gives about -0.088, and OutBack,
        // its mirror, 1.088.
        case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
        case Ease::OutBack: return 1 - rest * rest * ((overshoot + 1) * rest - overshoot);
        case Ease::In: return Bezier({.42f, 0}, {1, 1}, t);
        case Ease::Out: return Bezier({0, 0}, {.58f, 1}, t);
        case Ease::InOut: return Bezier({.42f, 0}, {.58f, 1}, t);
        case Ease::Popup: return Bezier({.2f, .9f}, {.3f, 1.1f}, t);
        case Ease::Checker: return Bezier({.3f, 0}, {.2f, 1}, t);
        case Ease::Dice: return Bounce(t);
    }
    return t;
}

float Curve::Slope(std::size_t point) const {
    // Level at both ends; between them, the slope of the line joining the neighbours, which is 1
    // at the middle of "0 0, 0.4 1.2, 1 1".
    if (point == 0 || point + 1 == _points.size()) return 0;
    const Vector2 way = _points[point + 1] - _points[point - 1];
    return way.y / way.x;
}

float Curve::At(float time) const {
    if (_points.empty()) return 0;
    const auto next = std::ranges::upper_bound(_points, time, {}, &Vector2::x);
    if (next == _points.begin()) return _points.front().y;
    if (next == _points.end()) return _points.back().y;
    const std::size_t end = next - _points.begin(), begin = end - 1;
    // A cubic that meets both points with their slopes. For "0 0, 0.4 1.2, 1 1" at 0.2, t is 0.5
    // and the result 0.25 * (2.4 - 0.2) = 0.55.
    const float length = _points[end].x - _points[begin].x, t = (time - _points[begin].x) / length, rest = 1 - t;
    return rest * rest * ((1 + 2 * t) * _points[begin].y + t * length * Slope(begin)) +
           t * t * ((1 + 2 * rest) * _points[end].y - rest * length * Slope(end));
}

void ReadValue(std::string_view text, const ViewScope& scope, Curve& value) {
    std::vector<Vector2> points;
    ReadValue(text, scope, points);
    // Equal times are refused too: At searches by time, and Slope divides by a difference of
    // times.
    for (std::size_t i = 1; i < points.size(); ++i)
        if (points[i].x <= points[i - 1].x) scope.Fail("The times of '" + std::string(text) + "' must grow");
    value = Curve(std::move(points));
}

}  // namespace engine
