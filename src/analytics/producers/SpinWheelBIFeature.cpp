/*
 * Reports the spin wheel popup and, in a table of its own, the button that leads to it. Rows of
 * the popup share one description, which reads the wheel's id and type from the popup entity,
 * whether the moment brings that entity along or it has to be looked up.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Popup.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "views/MegaBonusView.h"
#include "views/SpinWheelPopupView.h"

namespace game {

static BIAttributes Describe(const Moment& moment) {
    const PopupEntity* popup =
        moment.popup ? moment.popup : GetPopupEntity(moment.contexts.popup(), EconomyPopup::SpinWheel);
    // Without a popup or its config the event still goes out, but with no attributes.
    if (!popup || !popup->hasSpinWheelConfig()) return {};
    // The order matters when both flags are set: a wheel that is pending and extra is sent as
    // "pending". With neither flag it is "free".
    return {{"spin_wheel_id", popup->spinWheelConfig().Id},
            {"spin_wheel_type", popup->isPendingExtraSpinWheel() ? "pending"
                                : popup->isUseExtraSpinWheel()   ? "extra"
                                                                 : "free"}};
}

/// The spin wheel.
void SpinWheelBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    const auto touch = [](int button, const char* name) {
        return EventRow{Clicked(SpinWheelPopupViewName, button), "click", name, Describe};
    };
    AddEvents(events, contexts, "spin_wheel",
              {
                  {Opened(EconomyPopup::SpinWheel), "show", "", Describe},
                  touch(SpinWheelPopupView::SpinButton, "spin"),
                  touch(SpinWheelPopupView::CollectButton, "collect"),
                  touch(SpinWheelPopupView::SpinAgainButton, "buy"),
                  touch(SpinWheelPopupView::InviteButton, "invite"),
                  touch(SpinWheelPopupView::ConnectButton, "connect"),
                  touch(SpinWheelPopupView::CloseButton, "close"),
                  {Closed(EconomyPopup::SpinWheel), "close", "", Describe},
              });
    // No description here, since the wheel's popup need not exist when this button is tapped.
    AddEvents(events, contexts, "spin_wheel_widget",
              {{Clicked(MegaBonusViewName, MegaBonusView::SpinWheelButton), "click"}});
}

}  // namespace game
