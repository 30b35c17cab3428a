#pragma once

#include "app/DataGroup.h"
#include "contexts/Gameplay.h"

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
    void Update();

    engine::Ref<engine::SceneObject> _rollButton;
};

/// There while the player has moved something in this turn.
class UndoButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameplayEntity, PassComponent> Passes{*this, &UndoButtonView::Update, ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, TurnCompleteComponent> TurnComplete{*this, &UndoButtonView::Update,
                                                                  ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, MoveOrderComponent> MoveOrder{*this, &UndoButtonView::Update};
    DataGroup<GameplayEntity, AutoPlayingComponent> AutoPlaying{*this, &UndoButtonView::Update,
                                                                ecs::GroupEvent::AddedOrRemoved};

private:
    void Update();

    engine::Ref<engine::SceneObject> _undoButton;
};

/// Ends the turn at once; its bar says how long the turn still waits.
class DoneButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    void Complete();

    DataGroup<GameplayEntity, WaitForStepAccepted> Waiting{*this, &DoneButtonView::Update,
                                                           ecs::GroupEvent::AddedOrRemoved};

private:
    void Update();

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
    void Update();

    engine::Ref<engine::SceneObject> _badge;
    engine::Ref<engine::Text> _rollsCountLabel;
};

}  // namespace game
