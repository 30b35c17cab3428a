/*
 * Opens and closes the popups that many parts of the game share. Most calls go through OpenPopup
 * and ClosePopup, with the caller handed on. Two different messages use the ConnectionLost popup,
 * and whether it has texts of its own tells them apart when one is to be hidden.
 */
#include "popups/CommonPopups.h"

#include "contexts/Popup.h"
#include "popups/GamePopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"

namespace game {

void ShowWaiting(PopupContext& popups, bool show, const Caller& caller, const std::string& text,
                 std::optional<PopupLayer> overridePopupLayer) {
    if (!show) {
        ClosePopup(popups, GamePopup::Waiting, caller);
        return;
    }
    PopupEntity* popup = OpenPopup(popups, GamePopup::Waiting, caller, overridePopupLayer);
    // OpenPopup may give no entity, and then there is nothing to put the text on.
    if (!popup || text.empty()) return;
    popup->AddInfoMessage(text);
    popup->isPopupUpdated(true);
}

void ShowReconnectionPopup(PopupContext& popups, bool showPopup, const Caller& caller) {
    if (showPopup)
        OpenPopup(popups, PlatformPopup::Reconnection, caller);
    else
        ClosePopup(popups, PlatformPopup::Reconnection, caller);
}

void ShowNoInternetPopup(PopupContext& popups, const Caller& caller) {
    PopupEntity* popup = OpenPopup(popups, PlatformPopup::ConnectionLost, caller);
    if (!popup) return;
    popup->AddTextsInPopup("TRY AGAIN",
                           "We couldn't find an internet connection, \n please check your connection and try again",
                           "NO INTERNET CONNECTION");
}

/// Without these texts the popup says that the connection to the server was lost.
static void HideConnectionLost(PopupContext& popups, bool hasTexts) {
    const PopupEntity* popup = GetPopupEntity(popups, PlatformPopup::ConnectionLost);
    // ShowNoInternetPopup adds texts, so HideNoInternetPopup, which passes true, closes its popup,
    // while HideConnectionLostPopup, which passes false, leaves it open.
    if (popup && popup->hasTextsInPopup() == hasTexts) ClosePopup(popups, PlatformPopup::ConnectionLost);
}

void HideNoInternetPopup(PopupContext& popups) { HideConnectionLost(popups, true); }

void HideConnectionLostPopup(PopupContext& popups) { HideConnectionLost(popups, false); }

PopupEntity& ShowInfoModalPopup(PopupContext& popups, const std::string& message, const std::string& title,
                                const std::string& buttonText) {
    // Makes the request itself instead of calling OpenPopup, so there is an entity to return in
    // any case, and the caller may add to it.
    PopupEntity& popup = popups.CreateEntity();
    popup.AddPopupRequest(GamePopup::InfoModalPopup, true);
    popup.AddTextsInPopup(buttonText, message, title);
    return popup;
}

}  // namespace game
