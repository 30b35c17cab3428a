#pragma once

#include <optional>
#include <string>

#include "popups/Caller.h"
#include "popups/PopupLayer.h"

/// What any part of the game may have to tell the player.
namespace game {

class PopupContext;
class PopupEntity;

void ShowWaiting(PopupContext& popups, bool show, const Caller& caller = {}, const std::string& text = "",
                 std::optional<PopupLayer> overridePopupLayer = {});
void ShowReconnectionPopup(PopupContext& popups, bool showPopup, const Caller& caller = {});
/// What the game needs for its start didn't come; the player may start it anew.
void ShowNoInternetPopup(PopupContext& popups, const Caller& caller = {});
void HideNoInternetPopup(PopupContext& popups);
void HideConnectionLostPopup(PopupContext& popups);
/// Each message gets a popup of its own.
PopupEntity& ShowInfoModalPopup(PopupContext& popups, const std::string& message, const std::string& title,
                                const std::string& buttonText);

}  // namespace game
