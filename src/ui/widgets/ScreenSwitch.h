#pragma once

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"

namespace game {

/// Shows the screen below it in some states of the game only:
///
///     <Object><ScreenSwitch states="Gameplay"/><Use widget="screens/gameplay"/></Object>
class ScreenSwitch final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> Current{*this, &ScreenSwitch::Update};

private:
    void Update();

    std::vector<GameState> _states;
};

}  // namespace game
