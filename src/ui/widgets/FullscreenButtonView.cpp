#include "ui/widgets/FullscreenButtonView.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "engine/scene/Fields.h"
#include "gameflow/GameStates.h"
#include "ui/input/HandleViewInputSystem.h"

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

static const ViewInput input(ViewsLookup::FullscreenButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.On(InputEventType::PointerDown, ViewsLookup::FullscreenButtonView::FullscreenButton,
          [&] { SwitchFullScreen(contexts.gameFlow()); });
});

}  // namespace game
