/*
 * Turn sets an even speed, StopAt replaces it with a planned way to the end angle, and OnFrame
 * follows whichever is set.
 */
#include "ui/widgets/Turning.h"

#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"

namespace game {

const engine::ComponentClass Turning::type = engine::Describe<Turning>("Turning", {});

void Turning::angle(float degrees) {
    _angle = degrees;
    transform().localAngles({0, 0, degrees});
}

void Turning::Turn(float speed) {
    _speed = speed;
    _left = 0;
}

/// On its way it has covered 1 - (1 - time)^power: with a power of 3, a third of what it would without slowing down.
void Turning::StopAt(float angle, float seconds) {
    constexpr float usualPower = 3;
    const float unhindered = _speed * seconds, toEnd = angle - _angle;
    // Slowing down with a power of 3 covers a third of the even way, so the whole turns are chosen
    // to come nearest to that. From 0 at -540 for 4 seconds: -2160 / 3 = -720, so two turns back
    // and a way of -675.
    _way = toEnd + 360 * std::round((unhindered / usualPower - toEnd) / 360);
    // Rounding may leave no way or one against the direction; one more turn mends that.
    if (_speed && _way * _speed <= 0) _way += std::copysign(360.f, _speed);
    // This power makes the first speed of the stop equal the old one: 2160 / 675 = 3.2, and 675 *
    // 3.2 / 4 = 540.
    _power = _speed ? std::max(unhindered / _way, 1.f) : usualPower;
    _end = angle;
    _seconds = _left = engine::isMotionReduced() ? std::min(seconds, engine::ReducedMotionSeconds) : seconds;
    _speed = 0;
}

void Turning::OnFrame() {
    const float passed = engine::Stage::current().clock().deltaTime();
    if (_speed && !engine::isMotionReduced()) return angle(std::fmod(_angle + _speed * passed, 360.f));
    if (_left <= 0) return;
    _left -= passed;
    angle(_left > 0 ? _end - _way * std::pow(_left / _seconds, _power) : _end);
}

void Turning::OnDisabled() {
    _speed = _left = 0;
    angle(0);
}

}  // namespace game
