#include "popups/PopupRequests.h"

#include "contexts/Popup.h"

namespace game {

PopupEntity* GetPopupEntity(PopupContext& popups, PopupAlias alias) {
    // The one on the screen comes first, then those that wait for their turn, then those that are going.
    const auto rank = [](const PopupEntity& popup) { return popup.popupRequest().Show * (1 + popup.isPopupShowing()); };
    PopupEntity* best = nullptr;
    for (PopupEntity& popup : popups.GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.popupRequest().Alias == alias && (!best || rank(popup) > rank(*best))) best = &popup;
    return best;
}

bool IsShowingNowOrPending(PopupContext& popups, PopupAlias alias) {
    const PopupEntity* popup = GetPopupEntity(popups, alias);
    return popup && popup->popupRequest().Show;
}

PopupEntity* OpenPopup(PopupContext& popups, PopupAlias alias) {
    if (IsShowingNowOrPending(popups, alias)) return nullptr;
    PopupEntity& popup = popups.CreateEntity();
    popup.AddPopupRequest(alias, true);
    return &popup;
}

void ClosePopup(PopupContext& popups, PopupAlias alias) {
    if (IsShowingNowOrPending(popups, alias)) GetPopupEntity(popups, alias)->ReplacePopupRequest(alias, false);
}

}  // namespace game
