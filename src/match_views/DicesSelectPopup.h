#pragma once

#include "popups/views/PopupView.h"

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

}  // namespace game
