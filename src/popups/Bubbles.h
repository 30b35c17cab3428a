#pragma once

#include <string>

#include "backend/NotificationType.h"
#include "ui/BubbleAlias.h"

namespace game {

class PopupContext;
class PopupEntity;

/// A short message.
void ShowInfoBubble(PopupContext& popups, const std::string& message);
/// What the player has asked for hasn't been done.
void ShowFailureBubble(PopupContext& popups);
PopupEntity& ShowBubble(PopupContext& popups, BubbleAlias alias);
void CloseBubble(PopupContext& popups, BubbleAlias alias);

/// The bubble that tells of it in the lobby.
BubbleAlias GetBubbleAlias(NotificationType notification);

}  // namespace game
