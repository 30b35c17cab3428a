/*
 * Leads from the question whether messages are welcome to the use of what they bring. A step of
 * the featured queue opens the consent popup, and Answer saves the choice in the player
 * preferences, where later checks find it. With consent saved, the arrival of the config
 * initializes the service, whose flag in the plugins context then triggers the registration.
 * Payloads come back as entities in the same context, and Read turns them into a marketing source,
 * an opened link or both.
 */
#include <boost/json.hpp>

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/NotificationConsent.h"
#include "backend/records/Popups.h"
#include "contexts/DI.h"
#include "contexts/Mobile.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/platform/Codecs.h"
#include "engine/scene/Fields.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/OnConfig.h"
#include "platform/notifications/INotificationService.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"
#include "views/NotificationConsentPopupView.h"

namespace game {
namespace {

/// Asks before the device does, and says what the messages would be about.
class NotificationConsentPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PlatformPopup::NotificationConsent; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        const ConfigSignature* config = FindConfig(C().gameInfo());
        // Any of the three may be missing. Then the topics keep the state they already have, and
        // the popup is still updated below.
        if (config && config->Popups && config->Popups->NotificationConsent) {
            const NotificationConsent& topics = *config->Popups->NotificationConsent;
            _dailyBonus->SetActive(topics.IsDailyBonusEnabled);
            _pushCoins->SetActive(topics.IsPushCoinsEnabled);
            _freeCoins->SetActive(topics.IsFreeCoinsEnabled);
            _newBoards->SetActive(topics.IsNewBoardsEnabled);
            _greatDeals->SetActive(topics.IsGreatDealsEnabled);
            _sideRibbon->SetActive(topics.IsRibbonEnabled);
        }
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::SceneObject> _dailyBonus, _pushCoins, _freeCoins, _newBoards, _greatDeals, _sideRibbon;
};

}  // namespace

const engine::ComponentClass NotificationConsentPopupView::type =
    engine::Describe<NotificationConsentPopupView>("NotificationConsentPopupView",
                                                   {{"daily-bonus", &NotificationConsentPopupView::_dailyBonus},
                                                    {"push-coins", &NotificationConsentPopupView::_pushCoins},
                                                    {"free-coins", &NotificationConsentPopupView::_freeCoins},
                                                    {"new-boards", &NotificationConsentPopupView::_newBoards},
                                                    {"great-deals", &NotificationConsentPopupView::_greatDeals},
                                                    {"ribbon", &NotificationConsentPopupView::_sideRibbon}},
                                                   {}, &PopupView::type);

// Tells whether an answer was given, not which one; HasAgreed holds that. Any value but 0 counts
// as yes.
static bool WasAsked(Contexts& contexts) {
    return contexts.dI().playerPrefs()->GetInt(PlayerPrefsEnum::NotifConsentWasShown) != 0;
}

static bool HasAgreed(Contexts& contexts) {
    return contexts.dI().playerPrefs()->GetInt(PlayerPrefsEnum::NotificationsEnabled) != 0;
}

// A refusal is saved as well, so WasAsked becomes true either way and AskForConsent won't open the
// popup again. The service is used without a check because AskForConsent opens the popup only when
// there is one.
static void Answer(Contexts& contexts, bool hasAgreed) {
    contexts.dI().playerPrefs()->SetInt(PlayerPrefsEnum::NotifConsentWasShown, 1);
    contexts.dI().playerPrefs()->SetInt(PlayerPrefsEnum::NotificationsEnabled, hasAgreed);
    if (hasAgreed) contexts.plugins().notificationService()->RegisterForPushNotifications();
    ClosePopup(contexts.popup(), PlatformPopup::NotificationConsent);
}

static const ViewInput input(ViewsLookup::NotificationConsentPopupViewName,
                             [](Contexts& contexts, HandleViewInputSystem& on) {
                                 using namespace ViewsLookup::NotificationConsentPopupView;
                                 on.OnClick(AllowButton, [&] { Answer(contexts, true); });
                                 // Closing the popup without a choice counts as a refusal.
                                 for (const int button : {CloseButton, RefuseButton})
                                     on.OnClick(button, [&] { Answer(contexts, false); });
                             });

static FeaturedStepStart AskForConsent(Contexts& contexts) {
    // The step is skipped without a service to register with, after an earlier answer, or off
    // mobile platforms. Nothing is saved here, so a popup that was opened but not answered can be
    // offered again.
    if (!contexts.plugins().notificationService() || WasAsked(contexts) || !BuildSettings::IsMobilePlatform())
        return FeaturedStepStart::NothingToShow;
    OpenPopup(contexts.popup(), PlatformPopup::NotificationConsent);
    return FeaturedStepStart::Shown;
}

// Once shown, the step lasts until the popup is gone, which Answer brings about for all three
// buttons.
static const FeaturedStep consent({.Alias = FeaturedQueueStepAlias::ConsentPopup,
                                   .Show = AskForConsent,
                                   .EndsWhenGone = {PlatformPopup::NotificationConsent}});

// A missing key and a value of another type both give an empty string, so callers need to check
// for that alone.
static std::string TextIn(const boost::json::object& object, const char* key) {
    const boost::json::value* value = object.if_contains(key);
    return value && value->is_string() ? std::string(value->as_string()) : "";
}

// With an error code the parser reports bad text instead of throwing. Broken text, empty text and
// valid JSON that isn't an object, such as "[1]", all become an empty object.
static boost::json::object ReadObject(const std::string& text) {
    boost::system::error_code error;
    const boost::json::value value = boost::json::parse(text, error);
    return !error && value.is_object() ? value.as_object() : boost::json::object();
}

/// A message may say who has sent the player here ("u"), and bring a coupon, by a link ("l").
static void Read(Contexts& contexts, const std::string& payload) {
    // The sender is JSON written inside a string, so it is parsed a second time, after the message
    // itself. If "u" holds {"source":"a","affId":"7"}, the source becomes "a" and the affId "7".
    // Without "u" the empty text leads to an empty sender, and no source is added.
    const boost::json::object message = ReadObject(payload), sender = ReadObject(TextIn(message, "u"));
    const boost::json::value* isFirst = message.if_contains("onStart");
    // Only a real true will do for "onStart"; 1 or "true" in quotes is ignored. A sender that
    // lacks one of its two keys still counts, with an empty string in that place.
    if (!sender.empty() && isFirst && isFirst->is_bool() && isFirst->as_bool())
        contexts.plugins().CreateEntity().AddMarketingSource(MarketingSourcePriorityEnum::PushNotification,
                                                             TextIn(sender, "source"), TextIn(sender, "affId"));
    // The link is looked at whether or not there was a sender.
    const std::string link = TextIn(message, "l");
    if (link.empty()) return;
    // A link with "?coupon=abc" goes on to be opened, while one with only "?page=2" ends here with
    // a warning.
    if (!engine::QueryValue(link, "coupon")) return Log().Warning("ProcessCoupon: No coupon");
    contexts.mobile().CreateEntity().AddAppOpenAttribute(link);
}

/// The player is asked once whether the game may send messages; what a message has brought is used when it opens the
/// game.
void PushNotificationsFeature(ecs::Feature& messages, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    OnConfig(messages, "InitNotificationServiceOnConfigReceivedSystem", contexts, [&](const ConfigSignature&) {
        // Consent is checked first, so the service isn't initialized for a player who hasn't
        // agreed. One who agrees later is registered directly by Answer.
        if (plugins.notificationService() && plugins.isAppCloudMessagingInited() && HasAgreed(contexts))
            plugins.notificationService()->Initialize();
    });
    messages.On("RegisterForPushNotificationSystem", plugins, {PluginsMatcher::NotificationServiceInitialized()},
                [&] { plugins.notificationService()->RegisterForPushNotifications(); });
    messages.On("ReceivePushNotificationOnResumeSystem", contexts.input(), {InputMatcher::ApplicationPause()},
                [&](const InputEntity& pause) {
                    // The same component reports leaving and returning; false means that the
                    // player is back.
                    if (!pause.applicationPause().Value && plugins.notificationService())
                        plugins.notificationService()->OnResumed();
                });
    messages.On("ProcessPushNotificationPayloadSystem", plugins, {PluginsMatcher::PushNotificationReceived()},
                [&](const PluginsEntity& message) { Read(contexts, message.pushNotificationReceived().Payload); });
}

}  // namespace game
