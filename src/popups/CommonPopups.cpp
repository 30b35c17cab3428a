#include "popups/CommonPopups.h"

#include "contexts/Popup.h"
#include "popups/PopupRequests.h"

namespace game {

void ShowWaiting(PopupContext& popups, bool show, const Caller& caller, const std::string& text,
                 std::optional<PopupLayer> overridePopupLayer) {
    if (!show) {
        ClosePopup(popups, PopupAlias::Waiting, caller);
        return;
    }
    PopupEntity* popup = OpenPopup(popups, PopupAlias::Waiting, caller, overridePopupLayer);
    if (!popup || text.empty()) return;
    popup->AddInfoMessage(text);
    popup->isPopupUpdated(true);
}

void ShowReconnectionPopup(PopupContext& popups, bool showPopup, const Caller& caller) {
    if (showPopup)
        OpenPopup(popups, PopupAlias::Reconnection, caller);
    else
        ClosePopup(popups, PopupAlias::Reconnection, caller);
}

void ShowNoInternetPopup(PopupContext& popups, const Caller& caller) {
    PopupEntity* popup = OpenPopup(popups, PopupAlias::ConnectionLost, caller);
    if (!popup) return;
    popup->AddTextsInPopup("TRY AGAIN",
                           "We couldn't find an internet connection, \n please check your connection and try again",
                           "NO INTERNET CONNECTION");
}

PopupEntity& ShowInfoModalPopup(PopupContext& popups, const std::string& message, const std::string& title,
                                const std::string& buttonText) {
    PopupEntity& popup = popups.CreateEntity();
    popup.AddPopupRequest(PopupAlias::InfoModalPopup, true);
    popup.AddTextsInPopup(buttonText, message, title);
    return popup;
}

}  // namespace game
