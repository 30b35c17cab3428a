#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"

namespace engine {
class Text;
}

namespace game {

/// What the winner gets, and what each side has put in.
class BetScorePanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, DoubleInfoComponent> DoubleInfo{*this, &BetScorePanelView::Update};
    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &BetScorePanelView::Update};

private:
    void Update();

    engine::Ref<engine::Text> _prize, _bet;
};

}  // namespace game
