#pragma once

#include <string>

namespace game {

/// Messages that reach the player while the game is away. A service answers in the Plugins context: by
/// NotificationServiceInitialized when it can be used, by PushNotificationsRegistered when the player has said yes or
/// no to the device, and by an entity with PushNotificationReceived for each message that has opened the game.
class INotificationService {
public:
    virtual ~INotificationService() = default;
    virtual void Initialize() = 0;
    virtual void RegisterForPushNotifications() = 0;
    virtual void IdentifyUser() = 0;
    /// The player is back from elsewhere, perhaps by a message.
    virtual void OnResumed() = 0;
    /// What messages are chosen by.
    virtual void SetNumericAttribute(const std::string& key, double value) = 0;
    virtual void SetStringAttribute(const std::string& key, const std::string& value) = 0;
    virtual void Logout() = 0;
};

}  // namespace game
