/*
 * Fills and times the popup for a new level. The view writes level and bonus when its popup entity
 * is updated and turns its lights on each frame. The feature at the end watches for the popup to
 * show, then sets two timers: one marks the popup as updated, the other asks for it to be hidden.
 * The timers are kept in one shared set of subscriptions, so a new showing replaces those of the
 * last one.
 */
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Component.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Text.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// Celebrates a new level and its bonus.
class LevelUpPopup final : public PopupView, public engine::FrameHook {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::LevelUp; }

    // The step is scaled by the frame time, so the speed doesn't depend on the frame rate. At 30
    // degrees per second, a frame of 0.02 s adds 0.6 degrees. With the default speed of 0 the
    // lights stand still.
    void OnFrame() override {
        engine::Vector3 angles = _lights->transform().localAngles();
        angles.z += _degreesPerSecond * engine::Stage::current().clock().deltaTime();
        _lights->transform().localAngles(angles);
    }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // A popup entity may come without the level data; the labels then keep their texts and
        // only the base class handles the update.
        if (popup.hasLevelUpPopup()) {
            const LevelUpPopupComponent& reached = popup.levelUpPopup();
            _level->text(std::to_string(reached.Level));
            _bonus->text("+" + ToBalanceFormat(reached.BonusAmount));
            // A bonus of 0 still writes its label, but the plate is hidden.
            _bonusPlate->SetActive(reached.BonusAmount > 0);
        }
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Text> _level, _bonus;
    engine::Ref<engine::SceneObject> _bonusPlate, _lights;
    float _degreesPerSecond = 0;
};

const engine::ComponentClass LevelUpPopup::type =
    engine::Describe<LevelUpPopup>("LevelUpPopup",
                                   {{"level", &LevelUpPopup::_level},
                                    {"bonus", &LevelUpPopup::_bonus},
                                    {"bonus-plate", &LevelUpPopup::_bonusPlate},
                                    {"lights", &LevelUpPopup::_lights},
                                    {"lights-speed", &LevelUpPopup::_degreesPerSecond}},
                                   {}, &PopupView::type);

}  // namespace

/// Shows what the level brings, then goes by itself.
void LevelUpPopupFeature(ecs::Feature& popups, Contexts& contexts) {
    constexpr double updateDelay = 2, closeDelay = .8;
    auto& steps = popups.Keep<engine::Subscriptions>();
    popups.On("LevelUpPopupSystem", contexts.popup(), {PopupMatcher::PopupShowing()}, [&steps](PopupEntity& shown) {
        // A request to hide, such as the one the second timer makes, must not start the timers
        // again.
        if (!shown.hasPopupRequest() || shown.popupRequest().Alias != MatchPopup::LevelUp || !shown.popupRequest().Show)
            return;
        // The timer holds the popup weakly and looks it up when it fires, so an entity that has
        // gone by then is skipped. The cast back is valid because the weak reference was made from
        // a PopupEntity.
        const auto after = [&, popup = ecs::WeakEntity(shown)](double seconds, void (*change)(PopupEntity & popup)) {
            steps += engine::Stage::current().After(seconds, [popup, change] {
                if (popup.get()) change(static_cast<PopupEntity&>(*popup.get()));
            });
        };
        // Ending the earlier timers first keeps an old one from closing a popup that has been
        // shown again in the meantime.
        steps.End();
        after(updateDelay, [](PopupEntity& popup) { popup.isPopupUpdated(true); });
        // Both delays count from the showing, hence the sum: the update comes after 2 s and the
        // request to hide after 2.8 s.
        after(updateDelay + closeDelay,
              [](PopupEntity& popup) { ReplacePopupRequest(popup, MatchPopup::LevelUp, false); });
    });
}

}  // namespace game
