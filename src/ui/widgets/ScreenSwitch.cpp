#include "ui/widgets/ScreenSwitch.h"

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass ScreenSwitch::type =
    engine::Describe<ScreenSwitch>("ScreenSwitch", {{"states", &ScreenSwitch::_states}}, {}, &ReactiveViewBase::type);

void ScreenSwitch::Update() {
    const bool isShown = std::ranges::find(_states, Current->State) != _states.end();
    for (engine::SceneObject* screen : object().children()) screen->SetActive(isShown);
}

}  // namespace game
