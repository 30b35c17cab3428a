#pragma once

#include "backend/Priority.h"
#include "popups/PopupAlias.h"
#include "popups/PopupLayer.h"

namespace game {

class PopupEntity;

/// Where a popup is drawn, and its rank among those that wait for the same layer.
struct PopupOrderInfo {
    game::PopupAlias PopupAlias;
    game::PopupLayer PopupLayer;
    game::Priority Priority;
};

PopupOrderInfo GetDefaultPopupOrderInfo(PopupAlias alias);
/// With the layer that the popup was requested on.
PopupOrderInfo GetOverridedPopupOrderInfo(const PopupEntity& popup);

}  // namespace game
