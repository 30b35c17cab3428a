#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"

namespace engine {
class Text;
}

namespace game {

/// The button that offers to double while the dice wait to be rolled, and a hint when that is wise.
class GameplayScreenForegroundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    void CloseDoublePrompt();

    DataGroup<GameplayEntity, CanDoubleComponent> CanDouble{*this, &GameplayScreenForegroundView::Update,
                                                            ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, DiceDropComponent> DiceDrop{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, AutoRollSettingsComponent> AutoRollSettings{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, MatchComponent> MatchData{*this, &GameplayScreenForegroundView::Update};

private:
    void Update();

    engine::Ref<engine::SceneObject> _doubleButton, _doublePrompt;
    engine::Ref<engine::Text> _multiplier;
};

}  // namespace game
