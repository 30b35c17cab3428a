#include "match_views/ConnectionIndicatorView.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass ConnectionIndicatorView::type = engine::Describe<ConnectionIndicatorView>(
    "ConnectionIndicatorView", {{"indicator", &ConnectionIndicatorView::_indicator}}, {}, &ReactiveViewBase::type);

void ConnectionIndicatorView::Update() {
    _indicator->SetActive(ConnectionSpeed && ConnectionSpeed->Value == ConnectionSpeedEnum::Absent);
}

}  // namespace game
