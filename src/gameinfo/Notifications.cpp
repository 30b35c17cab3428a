/*
 * Keeps notifications as entities, one for each type as long as they are added through here. The
 * type alone identifies a notification, so adding, removing and asking all search by it.
 */
#include "gameinfo/Notifications.h"

#include "app/EntityExtentions.h"
#include "contexts/GameInfo.h"

namespace game {

static auto Notifications(GameInfoContext& gameInfo) {
    return gameInfo.GetGroup(GameInfoMatcher::Notifications()).entities();
}

void AddNotificationEntity(GameInfoContext& gameInfo, NotificationType type) {
    // Adding a type that is already there does nothing, so callers needn't ask first.
    if (!IsNotificationAlreadyExist(gameInfo, type)) gameInfo.CreateEntity().AddNotifications(type);
}

void RemoveNotificationEntity(GameInfoContext& gameInfo, NotificationType type) {
    // Goes on after a match, so no entity of this type is left; without a match nothing happens.
    for (GameInfoEntity& entity : Notifications(gameInfo))
        if (entity.notifications().Type == type) DestroyAndNotifyCleanup(entity);
}

bool IsNotificationAlreadyExist(GameInfoContext& gameInfo, NotificationType type) {
    for (const GameInfoEntity& entity : Notifications(gameInfo))
        if (entity.notifications().Type == type) return true;
    return false;
}

}  // namespace game
