#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace game {

/// Leaves its object switched on in development builds only.
class DevelopmentSceneObject final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnCreated() override;

    bool _disableDebug = false;
};

/// Enables some components for players whom the server calls developers, and others for everybody else.
class DevelopmentComponents final : public engine::Component {
public:
    static const engine::ComponentClass type;

private:
    void OnEnabled() override;

    std::vector<engine::Ref<engine::Component>> _inDebugBehaviours, _notInDebugBehaviours;
};

}  // namespace game
