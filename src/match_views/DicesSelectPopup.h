#pragma once

#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"

namespace engine {
class Image;
}

namespace game {

/// Both dice beside a stack that the player holds: which of them is to move the checker?
class DicesSelectPopup final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::DiceSelect; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    engine::Ref<engine::Image> _firstDice, _secondDice;
    engine::Ref<ButtonInput> _firstButton, _secondButton;
    engine::Ref<engine::Transform> _panel;
};

/// A tap beside the dice closes them; the one that ends the opening press doesn't count.
class CloseDiceSelectIfMissClickSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit CloseDiceSelectIfMissClickSystem(Contexts& contexts);

private:
    bool Filter(InputEntity& entity) override { return entity.hasMouseUp(); }
    void Execute(const Entities& entities) override;

    PopupContext& _popups;
};

}  // namespace game
