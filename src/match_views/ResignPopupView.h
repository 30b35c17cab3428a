#pragma once

#include "popups/views/PopupView.h"

namespace engine {
class Text;
}

namespace game {

/// Asks whether the player really gives up, and says what that costs.
class ResignPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::Resign; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    engine::Ref<engine::Text> _loss;
};

}  // namespace game
