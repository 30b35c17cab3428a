#pragma once

#include "backend/Priority.h"
#include "popups/PopupLayer.h"
#include "util/WideEnums.h"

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

/// Whether it tells for a moment what has been gained, and covers nothing (assets/views/widgets/notice.xml).
bool IsNews(PopupAlias alias);
/// Whether the player must answer it in time. What lies in its place makes way.
bool IsUrgent(PopupAlias alias);
/// The hints of the first match.
bool IsFtue(PopupAlias alias);
/// The hints that come later.
bool IsTutorial(PopupAlias alias);
bool IsSpecialSale(PopupAlias alias);
bool IsPregamePopup(PopupAlias alias);
/// The card of one of the lobby's boards: every pregame popup but the friends' table.
bool IsBoardCard(PopupAlias alias);
bool IsBackBlured(PopupAlias alias);
bool IsUnloadedWhenClosed(PopupAlias alias);

}  // namespace game
