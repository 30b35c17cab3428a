/*
 * Turns the settings of a scene object into flight entities of the Particles context. Spawn only
 * writes down what is wanted, and the systems of ParticlesFeature make the container and play it.
 * No list of flights is kept here: they are found again by the transform they started from, which
 * is how Cancel works.
 */
#include "ui/particles/ParticlesSpawner.h"

#include "contexts/Contexts.h"
#include "contexts/Particles.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "ui/particles/ParticlesFeature.h"

namespace game {

const engine::ComponentClass ParticlesSpawner::type =
    engine::Describe<ParticlesSpawner>("ParticlesSpawner",
                                       {{"kind", &ParticlesSpawner::_type},
                                        {"template", &ParticlesSpawner::_containerTemplate},
                                        {"emission-time", &ParticlesSpawner::_emissionTime},
                                        {"particles-scale", &ParticlesSpawner::_particlesScale},
                                        {"effects-scale", &ParticlesSpawner::_effectsScale},
                                        {"tag", &ParticlesSpawner::_tag},
                                        {"sorting-layer", &ParticlesSpawner::_sortingLayer},
                                        {"bubble", &ParticlesSpawner::_showBubble}},
                                       {{"Spawn", &ParticlesSpawner::Spawn}, {"Cancel", &ParticlesSpawner::Cancel}});

static ParticlesContext& Particles() { return Contexts::sharedInstance().particles(); }

void ParticlesSpawner::Spawn() {
    ParticlesEntity& flight = Particles().CreateEntity();
    flight.AddSpawnParticles(_type, _containerTemplate, _tag, _sortingLayer, _emissionTime, _particlesScale,
                             _effectsScale, _showBubble);
    // SpawnParticleSystem passes over a flight without a parent, and CancelParticles searches by
    // it, so both components are needed.
    flight.AddParent(transform());
}

void ParticlesSpawner::Cancel() { CancelParticles(Particles(), transform()); }

// Which flight ends is decided when the time is up, not when this is called. The callback belongs
// to nobody, hence the reference that is checked: a spawner that has gone by then does nothing.
void ParticlesSpawner::DelayedCancel(float seconds) {
    engine::Stage::current()
        .After(seconds,
               [spawner = engine::Ref<ParticlesSpawner>(*this)] {
                   if (spawner) spawner->Cancel();
               })
        .Forget();
}

}  // namespace game
