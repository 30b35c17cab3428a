#include "ui/widgets/FullscreenButtonView.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass FullscreenButtonView::type = engine::Describe<FullscreenButtonView>(
    "FullscreenButtonView",
    {{"on", &FullscreenButtonView::_isFullscreenOn}, {"off", &FullscreenButtonView::_isFullscreenOff}}, {},
    &ReactiveViewBase::type);

void FullscreenButtonView::UpdatedFullscreenModeEnabled() {
    const bool isOn{FullscreenModeEnabled};
    _isFullscreenOn->SetActive(isOn);
    _isFullscreenOff->SetActive(!isOn);
}

}  // namespace game
