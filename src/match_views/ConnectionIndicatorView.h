/*
 * Declares a view that ties one scene object to the connection speed, and sets it on enabling as
 * well as on changes.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"

namespace game {

/// There while the server doesn't answer.
class ConnectionIndicatorView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, ConnectionSpeedComponent> ConnectionSpeed{*this, &ConnectionIndicatorView::Update};

private:
    void ViewEnable() override { Update(); }
    void Update();

    engine::Ref<engine::SceneObject> _indicator;
};

}  // namespace game
