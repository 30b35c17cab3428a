#include "platform/notifications/PracticeNotifications.h"

#include "app/EngineServices.h"
#include "contexts/Plugins.h"
#include "gameinfo/Ask.h"
#include "platform/notifications/PracticeNoticeRequest.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

static const Logger logger(typeid(PracticeNotifications));

void PracticeNotifications::Initialize() { _contexts.plugins().isNotificationServiceInitialized(true); }

void PracticeNotifications::RegisterForPushNotifications() {
    _contexts.dI().playerPrefs()->SetInt(PlayerPrefsEnum::NotifConsentWasShown, 1);
    _contexts.plugins().isPushNotificationsRegistered(true);
}

void PracticeNotifications::IdentifyUser() {
    Ask(_contexts, PracticeNoticeRequest(), [&](const PracticeNotice& notice) {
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
