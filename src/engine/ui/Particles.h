#pragma once

#include <vector>

#include "engine/rx/Observable.h"
#include "engine/ui/Graphic.h"

namespace engine {

/// Many small copies of one picture in flight. Code may steer each of them, best in the fixed step.
class Particles : public Graphic, public FixedStepHook {
public:
    static const ComponentClass type;

    struct Particle {
        /// In the object's own space.
        Vector2 position, velocity;
        /// Degrees, and degrees a second.
        float angle = 0, spin = 0;
        Vector2 size{32, 32};
        Color color;
        /// Seconds; at 0 it is gone in the same step.
        float lifetime = 1, remainingLifetime = 1;
    };

    /// Sends out a burst and a stream, for its duration or until it is stopped; what is in flight flies on.
    void Play();
    void Stop();
    bool isPlaying() const { return _isPlaying; }
    /// So many at once, whether it plays or not.
    void Emit(int count);

    std::vector<Particle>& particles() { return _particles; }
    int count() const { return static_cast<int>(_particles.size()); }

    void sprite(SpritePtr sprite) { _sprite = std::move(sprite); }

    /// Of the ones to come.
    Vector2 startSize{32, 32};
    Color startColor, otherStartColor;

    void OnFixedStep() override;
    void Draw(Painter& painter) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void EmitOne();

    SpritePtr _sprite;
    std::vector<Particle> _particles;
    /// From the least to the most.
    Vector2 _lifetime{1, 1}, _speed{200, 300}, _direction{0, 360}, _spin;
    Vector2 _gravity;
    /// Without a duration it goes on.
    float _rate = 0, _duration = 0, _due = 0, _playedFor = 0, _fade = .3f;
    int _burst = 0;
    bool _playsAtOnce = false, _isPlaying = false;
};

}  // namespace engine
