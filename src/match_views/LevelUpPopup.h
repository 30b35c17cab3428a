/*
 * Declares the popup for a new level: PopupUpdated writes the texts, and OnFrame turns the lights
 * through the frame hook.
 */
#pragma once

#include "engine/scene/Component.h"
#include "popups/views/PopupView.h"

namespace engine {
class Text;
class Transform;
}  // namespace engine

namespace game {

/// Celebrates a new level and its bonus.
class LevelUpPopup final : public PopupView, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::LevelUp; }
    void OnFrame() override;

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override;

    engine::Ref<engine::Text> _level, _bonus;
    engine::Ref<engine::SceneObject> _bonusPlate, _lights;
    // Added to the z angle of the lights in proportion to the frame time; 0 leaves them still.
    float _degreesPerSecond = 0;
};

}  // namespace game
