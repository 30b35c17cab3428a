#pragma once

#include "engine/scene/Component.h"

namespace game {

/// Turns its object evenly until somebody knows where it is to stop. Then it slows down for a set time and stands there
/// exactly:
///
///     _wheel->Turn(-540);
///     _wheel->StopAt(45, 4);
class Turning final : public engine::Component, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    /// Degrees a second; below 0 clockwise.
    void Turn(float speed);
    /// It keeps its direction, and makes as many whole turns as suit its speed. One that stands takes the shorter way.
    void StopAt(float angle, float seconds);

    void OnFrame() override;

private:
    void OnDisabled() override;

    void angle(float degrees);

    float _angle = 0, _speed = 0;
    /// Of the stop, in degrees; the power tells how long it keeps its speed.
    float _end = 0, _way = 0, _power = 1;
    float _seconds = 0, _left = 0;
};

}  // namespace game
