/*
 * Switches one scene object on or off by the connection speed, both when the view is enabled and
 * when the group reports a change.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"

namespace game {
namespace {

/// There while the server doesn't answer.
class ConnectionIndicatorView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, ConnectionSpeedComponent> ConnectionSpeed{*this, &ConnectionIndicatorView::Update};

private:
    void ViewEnable() override { Update(); }

    // Without a speed component the indicator stays hidden: only a reported Absent shows it.
    void Update() { _indicator->SetActive(ConnectionSpeed && ConnectionSpeed->Value == ConnectionSpeedEnum::Absent); }

    engine::Ref<engine::SceneObject> _indicator;
};

const engine::ComponentClass ConnectionIndicatorView::type = engine::Describe<ConnectionIndicatorView>(
    "ConnectionIndicatorView", {{"indicator", &ConnectionIndicatorView::_indicator}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
