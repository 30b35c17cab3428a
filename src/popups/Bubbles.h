#pragma once

#include <string>

#include "backend/NotificationType.h"
#include "engine/Math.h"
#include "ui/BubbleAlias.h"

namespace game {

class PopupContext;
class PopupEntity;

/// A short message. Without a position it appears at its usual place.
PopupEntity& ShowInfoBubble(PopupContext& popups, const std::string& message, engine::Vector2 contentPosition = {});
/// What the player has asked for hasn't been done.
void ShowFailureBubble(PopupContext& popups);
void ShowBubble(PopupContext& popups, BubbleAlias alias);
void CloseBubble(PopupContext& popups, BubbleAlias alias);

/// The bubble that tells of it in the lobby.
BubbleAlias GetBubbleAlias(NotificationType notification);

}  // namespace game
