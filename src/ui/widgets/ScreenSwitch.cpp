#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"

namespace game {
namespace {

/// Shows the screen below it in some states of the game only:
///
///     <Object><ScreenSwitch states="Gameplay"/><Use widget="screens/gameplay"/></Object>
class ScreenSwitch final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> Current{*this, &ScreenSwitch::Update};

private:
    void Update() {
        const bool isShown = std::ranges::find(_states, Current->State) != _states.end();
        for (engine::SceneObject* screen : object().children()) screen->SetActive(isShown);
    }

    std::vector<GameState> _states;
};

const engine::ComponentClass ScreenSwitch::type =
    engine::Describe<ScreenSwitch>("ScreenSwitch", {{"states", &ScreenSwitch::_states}}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
