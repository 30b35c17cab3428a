#pragma once

#include "engine/Math.h"
#include "engine/scene/Component.h"
#include "ui/ParticlesType.h"
#include "util/TransformTag.h"

namespace game {

/// Lets coins or experience fly from its object, as often as it is asked.
class ParticlesSpawner final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void Spawn();
    /// The first of its flights.
    void Cancel();
    void DelayedCancel(float seconds);

private:
    ParticlesType _type{};
    /// With a ParticlesContainer.
    engine::Ref<engine::SceneObject> _containerTemplate;
    float _emissionTime = 1;
    engine::Vector3 _particlesScale{1, 1, 1}, _effectsScale{1, 1, 1};
    TransformTag _tag{};
    std::string _sortingLayer;
    bool _showBubble = false;
};

}  // namespace game
