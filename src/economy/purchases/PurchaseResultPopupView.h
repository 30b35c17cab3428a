#pragma once

#include "popups/views/PopupView.h"

namespace engine {
class Text;
}

namespace game {

class ParticlesSpawner;

/// Coins on the counter, or a till that stays shut.
class PurchaseResultPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::PurchaseResult; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    // Called by its animation.
    void SpawnCoins();
    void PlayCelebrationSound();

    engine::Ref<engine::Text> _title, _description, _buttonText;
    engine::Ref<engine::SceneObject> _contactUs;
    engine::Ref<ParticlesSpawner> _coins;
};

}  // namespace game
