#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Animator;
class Button;
class Image;
class Text;
}  // namespace engine

/// What the player presses in a turn: roll, take back, done.
namespace game {

class RollButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, ShowRollButtonComponent> ShowRollButtonData{*this, &RollButtonView::Update,
                                                                          ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewEnable() override { Update(); }
    void Update();

    engine::Ref<engine::SceneObject> _rollButton;
};

class HandleRollButtonViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleRollButtonViewInputSystem(Contexts& contexts);
};

/// There while the player has moved something in this turn.
class UndoButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;
    void Update();

    engine::Ref<engine::SceneObject> _undoButton;
};

class HandleUndoButtonViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleUndoButtonViewInputSystem(Contexts& contexts);
};

/// Ends the turn at once; its bar says how long the turn still waits.
class DoneButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    void Complete();

private:
    void ViewEnable() override;
    void Show(bool isShown);

    engine::Ref<engine::SceneObject> _doneButton;
    engine::Ref<engine::Image> _outline;
    int _tween = 0;
};

/// Rolls by itself for the next ten turns.
class AutoRollToggleView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, AutoRollSettingsComponent> AutoRollSettings{*this, &AutoRollToggleView::Update,
                                                                          ecs::GroupEvent::AddedOrRemoved};

private:
    void ViewEnable() override { Update(); }
    void Update();

    engine::Ref<engine::SceneObject> _badge;
    engine::Ref<engine::Text> _rollsCountLabel;
};

class HandleAutoRollToggleViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleAutoRollToggleViewInputSystem(Contexts& contexts);
};

}  // namespace game
