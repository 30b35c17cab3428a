#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/ui/Particles.h"
#include "ui/MagnetArea.h"

namespace game {

/// Draws the particles of its object to a target; there they are gone.
class ParticleMagnet final : public engine::Component, public engine::FrameHook, public engine::FixedStepHook {
public:
    static const engine::ComponentClass type;

    /// Each of the two is told once: when the first arrives, and when all are gone.
    void EmitParticles(float seconds, std::function<void()> onComplete, std::function<void()> onParticlesDisappear);
    void SetTarget(engine::Transform& target) { _target = target; }
    /// Of the particles to come, in their usual size.
    void Scale(engine::Vector3 scale);

    void OnFrame() override;
    void OnFixedStep() override;

private:
    void OnCreated() override;

    engine::Transform* Target();
    bool Captures(engine::Vector2 particle, engine::Vector3 target) const;
    void Steer(engine::Particles::Particle& particle, engine::Vector2 target) const;

    /// Without one it is the wallet in the top bar.
    engine::Ref<engine::Transform> _target;
    /// The share by which a particle turns towards the target in each step.
    float _magnitForce = 1;
    /// How near it must be for that.
    MagnetArea _area = MagnetArea::Circle;
    float _magnitRadius = 0;
    engine::Vector3 _ellipseOrigin;
    engine::Vector2 _ellipseAxes;
    float _disappearDistance = 2;

    engine::Ref<engine::Particles> _particles;
    float _emitTime = 0;
    std::function<void()> _completed, _particlesDisappear;
};

/// So many fly from a place to the target: as a copy of the pattern, which has a magnet and goes when all have arrived.
/// A picture of theirs takes the place of the pattern's.
void FlyTo(engine::Transform& target, const engine::SceneObject& pattern, engine::SceneObject& parent,
           engine::Vector3 start, int count, engine::SpritePtr picture = {}, std::function<void()> onFirst = {});

}  // namespace game
