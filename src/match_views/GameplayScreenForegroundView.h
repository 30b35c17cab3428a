#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Text;
}

namespace game {

/// The button that offers to double while the dice wait to be rolled, and a hint when that is wise.
class GameplayScreenForegroundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    void CloseDoublePrompt();

    DataGroup<GameplayEntity, CanDoubleComponent> CanDouble{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, DiceDropComponent> DiceDrop{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, AutoRollSettingsComponent> AutoRollSettings{*this, &GameplayScreenForegroundView::Update};
    DataGroup<GameplayEntity, MatchComponent> MatchData{*this, &GameplayScreenForegroundView::Update};

private:
    void ViewEnable() override { Update(); }
    void Update();

    engine::Ref<engine::SceneObject> _doubleButton, _doublePrompt;
    engine::Ref<engine::Text> _multiplier;
};

class HandleGameplayScreenForegroundViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleGameplayScreenForegroundViewInputSystem(Contexts& contexts);
};

}  // namespace game
