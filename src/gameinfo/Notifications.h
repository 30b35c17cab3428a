#pragma once

#include "backend/NotificationType.h"

/// The bubbles that say there is something new, one of each type at most.
namespace game {

class GameInfoContext;

void AddNotificationEntity(GameInfoContext& gameInfo, NotificationType type);
void RemoveNotificationEntity(GameInfoContext& gameInfo, NotificationType type);
bool IsNotificationAlreadyExist(GameInfoContext& gameInfo, NotificationType type);

}  // namespace game
