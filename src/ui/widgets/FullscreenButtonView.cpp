/*
 * Shows one of two objects for the fullscreen mode and switches the mode when the button is
 * pressed. The two halves don't call each other: the press goes to the GameFlow context, and the
 * view follows the component FullscreenModeEnabled there.
 */
#include "app/DataGroup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "gameflow/GameStates.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/FullscreenButtonView.h"

namespace game {
namespace {

/// Shows whether the game fills the screen.
class FullscreenButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, FullscreenModeEnabledComponent> FullscreenModeEnabled{
        *this, &FullscreenButtonView::UpdatedFullscreenModeEnabled, AddedOrRemoved};

private:
    void UpdatedFullscreenModeEnabled() {
        // The group as a bool says whether the component is there, and exactly one of the two
        // objects is active afterwards.
        const bool isOn{FullscreenModeEnabled};
        _isFullscreenOn->SetActive(isOn);
        _isFullscreenOff->SetActive(!isOn);
    }

    engine::Ref<engine::SceneObject> _isFullscreenOn, _isFullscreenOff;
};

const engine::ComponentClass FullscreenButtonView::type = engine::Describe<FullscreenButtonView>(
    "FullscreenButtonView",
    {{"on", &FullscreenButtonView::_isFullscreenOn}, {"off", &FullscreenButtonView::_isFullscreenOff}}, {},
    &ReactiveViewBase::type);

// Stands at namespace scope, so the handler belongs to no single view object. It acts on the
// press, not on the release.
const ViewInput input(ViewsLookup::FullscreenButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.On(InputEventType::PointerDown, ViewsLookup::FullscreenButtonView::FullscreenButton,
          [&] { SwitchFullScreen(contexts.gameFlow()); });
});

}  // namespace
}  // namespace game
