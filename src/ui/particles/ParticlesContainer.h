#pragma once

#include <optional>

#include "diagnostics/TransformTracker.h"
#include "ecs/Entity.h"
#include "engine/scene/Component.h"
#include "engine/ui/Particles.h"
#include "ui/particles/ParticleMagnet.h"

namespace game {

class ParticlesEntity;

/// One flight: what flies, and a glow where it arrives.
class ParticlesContainer final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Play(ParticlesEntity& flight);

private:
    void OnDisabled() override;

    void Emit();
    /// Null once it is over.
    ParticlesEntity* Flight() const;

    engine::Ref<ParticleMagnet> _coinsMagnet, _xpMagnet;
    /// Over what has the spawner's tag.
    engine::Ref<TransformTracker> _tracker;
    engine::Ref<engine::Particles> _progressVfx;
    std::optional<ecs::WeakEntity> _flight;
    engine::Subscription _nextFrame;
};

}  // namespace game
