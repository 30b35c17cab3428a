/*
 * Reports success at once through flags in the plugins context, then asks the practice server for
 * a notice at registration and again at each return to the game. Attributes only go to the debug
 * log.
 */
#include "platform/notifications/PracticeNotifications.h"

#include "backend/Ask.h"
#include "contexts/Plugins.h"
#include "platform/notifications/PracticeNoticeRequest.h"
#include "util/Logger.h"

namespace game {

static const Logger logger(typeid(PracticeNotifications));

void PracticeNotifications::Initialize() { _contexts.plugins().isNotificationServiceInitialized(true); }

void PracticeNotifications::RegisterForPushNotifications() {
    _contexts.plugins().isPushNotificationsRegistered(true);
    ReceiveNotice();
}

void PracticeNotifications::OnResumed() {
    // Until the player is registered, a return asks for nothing.
    if (_contexts.plugins().isPushNotificationsRegistered()) ReceiveNotice();
}

void PracticeNotifications::ReceiveNotice() {
    Ask(_contexts, PracticeNoticeRequest(), [&](const PracticeNotice& notice) {
        // An empty payload means that there is no notice. Each other one gets an entity of its
        // own.
        if (!notice.Payload.empty()) _contexts.plugins().CreateEntity().AddPushNotificationReceived(notice.Payload);
    });
}

void PracticeNotifications::SetNumericAttribute(const std::string& key, double value) {
    logger.Debug("{0}: {1}", key, value);
}

void PracticeNotifications::SetStringAttribute(const std::string& key, const std::string& value) {
    logger.Debug("{0}: {1}", key, value);
}

}  // namespace game
