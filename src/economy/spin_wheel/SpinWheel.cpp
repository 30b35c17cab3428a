/*
 * Opens the popup of the wheel and keeps on its entity all that the view needs: the config, which
 * of its two prize lists counts, and the next event.
 */
#include "economy/spin_wheel/SpinWheel.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"

namespace game {

PopupEntity* OpenSpinWheel(Contexts& contexts, const SpinWheelConfig& wheel, bool isExtra) {
    PopupEntity* popup = OpenPopup(contexts.popup(), EconomyPopup::SpinWheel);
    if (!popup) return nullptr;
    popup->isUseExtraSpinWheel(isExtra);
    popup->Put(wheel);
    return popup;
}

void PassSpinWheelEvent(PopupEntity& popup, const std::string& event) {
    // An event not yet taken is overwritten, so only the last one reaches the view.
    popup.ReplacePassEvent(event);
    popup.isPopupUpdated(true);
}

const std::vector<SpinWheelPrize>& ShownPrizes(const PopupEntity& popup) {
    const SpinWheelConfig& wheel = popup.spinWheelConfig();
    return popup.isUseExtraSpinWheel() ? wheel.ExtraPrizes : wheel.Prizes;
}

const SpinWheelPrize* FindShownPrize(const PopupEntity& popup, int id) {
    const std::vector<SpinWheelPrize>& prizes = ShownPrizes(popup);
    const auto found = std::ranges::find(prizes, id, &SpinWheelPrize::Id);
    // Points into the popup's own list, so it holds only until the config is replaced.
    return found == prizes.end() ? nullptr : &*found;
}

}  // namespace game
