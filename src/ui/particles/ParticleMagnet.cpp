/*
 * Steers the living particles of an object towards a target and removes them there. OnFrame counts
 * down the time of emission, while OnFixedStep moves, removes and reports; both share _emitTime,
 * which tells a pause between particles from the end. EmitParticles sets the time and the two
 * callbacks, and FlyTo wraps it all for a single burst from a copied pattern.
 */
#include "ui/particles/ParticleMagnet.h"

#include "diagnostics/TransformTrackingTag.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "util/Geometry.h"

namespace game {

const engine::ComponentClass ParticleMagnet::type =
    engine::Describe<ParticleMagnet>("ParticleMagnet", {{"target", &ParticleMagnet::_target, engine::Optional},
                                                        {"force", &ParticleMagnet::_magnitForce},
                                                        {"area", &ParticleMagnet::_area},
                                                        {"radius", &ParticleMagnet::_magnitRadius},
                                                        {"ellipse-origin", &ParticleMagnet::_ellipseOrigin},
                                                        {"ellipse-axes", &ParticleMagnet::_ellipseAxes},
                                                        {"disappear-distance", &ParticleMagnet::_disappearDistance}});

static void CallOnce(std::function<void()>& action) {
    // The callback is emptied before it runs, so it can call EmitParticles and set a new one
    // without that being wiped afterwards. An empty one is skipped.
    if (const auto once = std::exchange(action, nullptr)) once();
}

void ParticleMagnet::OnCreated() { _particles = object().GetComponent<engine::Particles>(); }

void ParticleMagnet::EmitParticles(float seconds, std::function<void()> onComplete,
                                   std::function<void()> onParticlesDisappear) {
    _emitTime = seconds;
    _completed = std::move(onComplete);
    _particlesDisappear = std::move(onParticlesDisappear);
    _particles->Play();
}

void ParticleMagnet::Scale(engine::Vector3 scale) {
    // Works on the present size, so calls multiply: 2 and then 3 make 6 times the first size.
    const engine::Vector2 size = _particles->startSize;
    _particles->startSize = {size.x * scale.x, size.y * scale.y};
}

void ParticleMagnet::OnFrame() {
    if (_emitTime > 0)
        _emitTime = std::max(_emitTime - engine::Stage::current().clock().deltaTime(), 0.f);
    else
        _particles->Stop();
}

engine::Transform* ParticleMagnet::Target() {
    // Searches the stage while there is no target and keeps the first match, so later steps need
    // no search.
    if (!_target)
        for (TransformTrackingTag* tag : engine::Stage::current().FindAll<TransformTrackingTag>())
            if (!_target && tag->Tag == TransformTag::TopBarWalletCoin) _target = tag->transform();
    return _target.get();
}

void ParticleMagnet::OnFixedStep() {
    std::vector<engine::Particles::Particle>& particles = _particles->particles();
    if (particles.empty()) {
        // No particles while time is left may just mean that none has come out yet; it is the end
        // once the time is up too.
        if (_emitTime <= 0) CallOnce(_particlesDisappear);
        return;
    }
    // Without a target the particles go on as they were, and none is removed here.
    if (!Target()) return;
    const engine::Vector3 target = Target()->position();
    // Particles live in the object's local space. Distances are measured in world space, and the
    // centre is taken back to local space for steering.
    const engine::Matrix toWorld = transform().localToWorld(), toLocal = transform().worldToLocal();
    // For an ellipse the point of arrival is shifted from the target by the ellipse's origin.
    const engine::Vector2 centre = (_area == MagnetArea::Ellipse ? target + _ellipseOrigin : target).xy();
    bool hasArrived = false;
    for (engine::Particles::Particle& particle : particles) {
        const engine::Vector2 place = toWorld.Point(particle.position).xy();
        // A fast one would fly past within a step.
        const float step = Length(particle.velocity) * .02f;
        // At a speed of 500 a step covers 10, so the particle counts as arrived within 10 and not
        // just within the usual 2.
        if (Length(centre - place) <= std::max(_disappearDistance, step)) {
            // Ends its life instead of erasing it, which would upset the loop over the vector.
            particle.remainingLifetime = 0;
            hasArrived = true;
        } else if (Captures(place, target)) {
            Steer(particle, toLocal.Point(centre).xy());
        }
    }
    // After the loop, because the callback may change the particles; several arrivals in one step
    // still make one call.
    if (hasArrived) CallOnce(_completed);
}

bool ParticleMagnet::Captures(engine::Vector2 particle, engine::Vector3 target) const {
    if (_area == MagnetArea::Ellipse)
        return PointIsInsideTheEllipse({_ellipseOrigin, _ellipseAxes.x, _ellipseAxes.y}, particle, target);
    // With the default radius of 0 a circle steers nothing: a particle at distance 0 has already
    // arrived.
    return Length(target.xy() - particle) <= _magnitRadius;
}

static engine::Vector2 Unit(engine::Vector2 vector) {
    const float length = Length(vector);
    // A vector of almost no length has no direction; zero is returned instead of dividing by it.
    return length > 1e-5f ? vector * (1 / length) : engine::Vector2();
}

/// It keeps its speed.
void ParticleMagnet::Steer(engine::Particles::Particle& particle, engine::Vector2 target) const {
    const engine::Vector2 now = Unit(particle.velocity), wanted = Unit(target - particle.position);
    // Blends the two directions and gives the result the old speed. With force 0.5, velocity (10,
    // 0) and the target straight up, the blend (0.5, 0.5) becomes about (7.1, 7.1). Force 1 turns
    // it at once.
    particle.velocity = Unit(now + (wanted - now) * std::clamp(_magnitForce, 0.f, 1.f)) * Length(particle.velocity);
}

// The pattern must have both a ParticleMagnet and Particles, as they are used without a test. With
// a count of 0 nothing arrives: the copy is destroyed and onFirst is not called.
void FlyTo(engine::Transform& target, const engine::SceneObject& pattern, engine::SceneObject& parent,
           engine::Vector3 start, int count, engine::SpritePtr picture, std::function<void()> onFirst) {
    engine::SceneObject& flight = pattern.Copy(&parent);
    flight.transform().position(start);
    flight.SetActive(true);
    auto& magnet = *flight.GetComponent<ParticleMagnet>();
    auto& particles = *flight.GetComponent<engine::Particles>();
    magnet.SetTarget(target);
    if (picture) particles.sprite(std::move(picture));
    particles.Emit(count);
    // Zero seconds of emission leave just the burst above. The copy destroys itself through its
    // own magnet, so the captured reference is still valid when that runs.
    magnet.EmitParticles(0, std::move(onFirst), [&flight] { flight.Destroy(); });
}

}  // namespace game
