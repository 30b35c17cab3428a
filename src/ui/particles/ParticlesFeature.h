#pragma once

namespace engine {
class Transform;
}

/// Coins and experience fly from where they were won to where they are counted. Each flight is an entity of the
/// Particles context, made by a ParticlesSpawner; ParticlesCompleted says that all have arrived.
namespace game {

class ParticlesContext;

/// Ends the first flight from there.
void CancelParticles(ParticlesContext& particles, const engine::Transform& parent);

}  // namespace game
