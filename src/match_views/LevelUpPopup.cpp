#include "match_views/LevelUpPopup.h"

#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Text.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass LevelUpPopup::type =
    engine::Describe<LevelUpPopup>("LevelUpPopup",
                                   {{"level", &LevelUpPopup::_level},
                                    {"bonus", &LevelUpPopup::_bonus},
                                    {"bonus-plate", &LevelUpPopup::_bonusPlate},
                                    {"lights", &LevelUpPopup::_lights},
                                    {"lights-speed", &LevelUpPopup::_degreesPerSecond}},
                                   {}, &PopupView::type);

void LevelUpPopup::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    if (popup.hasLevelUpPopup()) {
        const LevelUpPopupComponent& reached = popup.levelUpPopup();
        _level->text(std::to_string(reached.Level));
        _bonus->text("+" + ToBalanceFormat(reached.BonusAmount));
        _bonusPlate->SetActive(reached.BonusAmount > 0);
    }
    PopupView::PopupUpdated(request, popup);
}

void LevelUpPopup::OnFrame() {
    engine::Vector3 angles = _lights->transform().localAngles();
    angles.z += _degreesPerSecond * engine::Stage::current().clock().deltaTime();
    _lights->transform().localAngles(angles);
}

}  // namespace game
