#pragma once

#include "platform/notifications/INotificationService.h"

namespace game {

class Contexts;

/// Stands for the service of a phone, which never forbids what the player has allowed. The practice server writes the
/// messages.
class PracticeNotifications final : public INotificationService {
public:
    explicit PracticeNotifications(Contexts& contexts) : _contexts(contexts) {}

    void Initialize() override;
    void RegisterForPushNotifications() override;
    void IdentifyUser() override {}
    void OnResumed() override;
    void SetNumericAttribute(const std::string& key, double value) override;
    void SetStringAttribute(const std::string& key, const std::string& value) override;
    void Logout() override {}

private:
    void ReceiveNotice();

    Contexts& _contexts;
};

}  // namespace game
