#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Fields.h"

namespace engine {

/// How a change gathers and loses speed. Files write "out-back".
enum class Ease {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    OutQuint,
    OutSine,
    InOutSine,
    InCirc,
    OutCirc,
    InBack,
    OutBack,
    In,       ///< popups leaving
    Out,      ///< buttons, carousel, hit checkers
    InOut,    ///< flying coins
    Popup,    ///< popups coming in, a little beyond their place and back
    Checker,  ///< checkers on their way
    Dice,     ///< slows down with one bounce
};

const EnumNames& EnumTypeOf(Ease);

constexpr float Overshoot = 1.70158f;

/// The changed share for a share of the time: 0 and 1 stay as they are. Overshoot is how far the back ones swing out.
float Eased(Ease ease, float share, float overshoot = Overshoot);

/// A smooth line through points of time and value: "0 0, 0.4 1.2, 1 1" in a file.
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<Vector2> points) : _points(std::move(points)) {}

    /// Before the first point and after the last it stays level.
    float At(float time) const;

private:
    float Slope(std::size_t point) const;

    std::vector<Vector2> _points;
};

void ReadValue(std::string_view text, const ViewScope& scope, Curve& value);

}  // namespace engine
