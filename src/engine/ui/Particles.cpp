/*
 * Emits sprites that fly, turn and fade within the space of their object. OnFixedStep does all
 * emitting over time, moving and removing, while Draw only reads the particles and makes a turned
 * quad of each. Stop ends the emitting but lets living particles finish; disabling the component
 * removes them at once.
 */
#include "engine/ui/Particles.h"

#include <cmath>
#include <numbers>
#include <random>

#include "engine/scene/Fields.h"

namespace engine {

const ComponentClass Particles::type = Describe<Particles>(
    "Particles",
    {{"sprite", &Particles::_sprite},
     {"lifetime", &Particles::_lifetime},
     {"speed", &Particles::_speed},
     {"direction", &Particles::_direction},
     {"spin", &Particles::_spin},
     {"gravity", &Particles::_gravity},
     {"rate", &Particles::_rate},
     {"duration", &Particles::_duration},
     {"burst", &Particles::_burst},
     {"fade", &Particles::_fade},
     {"start-size", &Particles::startSize},
     {"start-color", &Particles::startColor},
     {"other-start-color", &Particles::otherStartColor},
     {"play", &Particles::_playsAtOnce}},
    {{"Play", &Particles::Play}, {"Stop", &Particles::Stop}, {"Emit", &Particles::Emit}}, &Graphic::type);

// Rates and speeds are multiplied by this, so it has to match the interval at which OnFixedStep is
// called, or everything runs too fast or too slow.
constexpr float StepTime = .02f;

/// Only for looks, so it may differ from everything that decides something.
static float Between(Vector2 range) {
    // One sequence with a fixed seed, shared by all instances.
    static std::minstd_rand random(1);
    // The ends may come in either order: (5, 2) draws from the same range as (2, 5).
    return std::uniform_real_distribution(std::min(range.x, range.y), std::max(range.x, range.y) + 1e-6f)(random);
}

void Particles::OnEnabled() {
    if (_playsAtOnce) Play();
}

void Particles::OnDisabled() {
    _isPlaying = false;
    _particles.clear();
}

void Particles::Play() {
    _isPlaying = true;
    // Living particles stay, so playing again adds a new burst to them.
    _playedFor = _due = 0;
    Emit(_burst);
}

void Particles::Stop() { _isPlaying = false; }

void Particles::Emit(int count) {
    while (count-- > 0) EmitOne();
}

void Particles::EmitOne() {
    const Rectangle area = transform().rectangle();
    // Degrees, with 0 to the right and 90 upwards.
    const float direction = Between(_direction) * std::numbers::pi_v<float> / 180, speed = Between(_speed);
    Particle particle;
    particle.position = {Between({area.x, area.right()}), Between({area.y, area.top()})};
    particle.velocity = Vector2(std::cos(direction), std::sin(direction)) * speed;
    particle.spin = Between(_spin);
    particle.size = startSize;
    // One share for the whole color, so it lies on the line between the two.
    particle.color = Lerp(startColor, otherStartColor, Between({0, 1}));
    particle.lifetime = particle.remainingLifetime = Between(_lifetime);
    _particles.push_back(particle);
}

void Particles::OnFixedStep() {
    if (_isPlaying) {
        _playedFor += StepTime;
        // Fractions carry over to later steps. A rate of 30 adds .6 a step: nothing at .6, one
        // particle at 1.2, and .2 is kept.
        for (_due += _rate * StepTime; _due >= 1; --_due) EmitOne();
        // A duration of 0 goes on until Stop.
        if (_duration > 0 && _playedFor >= _duration) _isPlaying = false;
    }
    for (Particle& particle : _particles) {
        // Velocity changes before the position uses it. Particles emitted in this step already
        // move too.
        particle.velocity = particle.velocity + _gravity * StepTime;
        particle.remainingLifetime -= StepTime;
        particle.position = particle.position + particle.velocity * StepTime;
        particle.angle += particle.spin * StepTime;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
}

void Particles::Draw(Painter& painter) {
    const Sprite& sprite = _sprite ? *_sprite : Sprite::Plain();
    Look look = this->look();
    for (const Particle& particle : _particles) {
        const float angle = particle.angle * std::numbers::pi_v<float> / 180;
        // Half the size along each turned axis, so the particle turns about its centre.
        const Vector2 right = Vector2(std::cos(angle), std::sin(angle)) * (particle.size.x / 2);
        const Vector2 up = Vector2(-std::sin(angle), std::cos(angle)) * (particle.size.y / 2);
        const ShapePoint corners[] = {{particle.position - right - up, {0, 0}},
                                      {particle.position + right - up, {1, 0}},
                                      {particle.position + right + up, {1, 1}},
                                      {particle.position - right + up, {0, 1}}};
        look.color = particle.color;
        // The color was just replaced, so alpha() has to be applied here. With a fade of .5, a
        // particle is full until .5 remains and at half with .25 left.
        look.color.a *= alpha() * (_fade > 0 ? std::min(1.f, particle.remainingLifetime / _fade) : 1);
        painter.DrawShape(sprite, corners, look);
    }
}

}  // namespace engine
