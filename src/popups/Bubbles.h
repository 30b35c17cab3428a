#pragma once

#include <string>

#include "engine/Math.h"

namespace game {

class PopupContext;
class PopupEntity;

/// A short message. Without a position it appears at its usual place.
PopupEntity& ShowInfoBubble(PopupContext& popups, const std::string& message, engine::Vector2 contentPosition = {});

}  // namespace game
