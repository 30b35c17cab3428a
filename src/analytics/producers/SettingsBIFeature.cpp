/*
 * Reports the settings popup: its opening, each tap in it and its closing. Small readers fetch one
 * setting or login state each, and they serve twice: Describe gathers most of them into a
 * snapshot, and each toggle row sends the one that belongs to it. The toggle rows are built by a
 * local helper, so that they differ just in element, name, key and reader.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "platform/account/Account.h"
#include "platform/login/LoginService.h"
#include "popups/PlatformPopup.h"
#include "views/SettingsPopupView.h"

namespace game {

/// Whether the player is signed in with it, if it can be had at all.
static BIAttributes::Value Profile(Contexts& contexts, bool isReady, LoginType type) {
    // Readiness comes first, so the login service is asked only about a login that has been
    // initialised. The attribute is therefore either this text or the answer of the service.
    if (!isReady) return "notinited";
    return contexts.plugins().loginService()->HasProfile(type);
}

static BIAttributes::Value Facebook(Contexts& contexts) {
    return Profile(contexts, contexts.plugins().isFacebookInitialized(), LoginType::Facebook);
}

static BIAttributes::Value GoogleGameServices(Contexts& contexts) {
    return Profile(contexts, contexts.plugins().isGoogleGameServicesInitialized(), LoginType::GoogleGameServices);
}

// Used by the toggle row alone; the snapshot has no key for this login.
static BIAttributes::Value Apple(Contexts& contexts) {
    return Profile(contexts, contexts.plugins().isAppleInitialized(), LoginType::AppleSignIn);
}

static BIAttributes::Value Sound(Contexts& contexts) {
    return contexts.gameFlow().soundSettings().IsSoundEffectsEnabled;
}

static BIAttributes::Value Music(Contexts& contexts) { return contexts.gameFlow().soundSettings().IsMusicEnabled; }

// Goes with the opening and with a tap on the close button, so the two events can be compared to
// see what the player changed in between.
static BIAttributes Describe(Contexts& contexts) {
    return {{"state", contexts.gameFlow().gameState().State},
            {"sound_toggle_value", Sound(contexts)},
            {"music_toggle_value", Music(contexts)},
            {"facebook_connect_toggle_value", Facebook(contexts)},
            {"google_game_services_toggle_value", GoogleGameServices(contexts)},
            {"revoke_access_btn", CanRevokeAccess(contexts)},
            {"delete_account_btn", CanDeleteAccount(contexts)}};
}

/// The settings.
void SettingsBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    using namespace SettingsPopupView;
    // The reader is passed as a function and not as a value: the table is built once, but the
    // setting has to be read for each tap.
    const auto toggle = [](int element, const char* name, const char* key, BIAttributes::Value (*before)(Contexts&)) {
        // Captures by copy, because key and reader are parameters of the helper and are gone when
        // the row is used. The key says "before click", so the reader has to run before the tap
        // changes the setting.
        return EventRow{Clicked(SettingsPopupViewName, element), "click", name, [=](Contexts& contexts) {
                            return BIAttributes{{key, before(contexts)}};
                        }};
    };
    // The closing row carries no attributes; the snapshot at the end comes from the close button,
    // so a popup that closes in another way sends none.
    AddEvents(
        events, contexts, "settings",
        {
            {Opened(PlatformPopup::Settings), "show", "", Describe},
            toggle(MusicToggle, "music", "music_toggle_value_before_click", Music),
            toggle(SoundEffectsToggle, "sound", "sound_toggle_value_before_click", Sound),
            toggle(FbLogInToggle, "facebook_login", "facebook_connect_toggle_value_before_click", Facebook),
            toggle(GgsLogInToggle, "google_login", "google_play_login_toggle_value_before_click", GoogleGameServices),
            toggle(AppleSignInLogInToggle, "apple_login", "apple_sign_in_toggle_value_before_click", Apple),
            {Clicked(SettingsPopupViewName, RevokeButton), "click", "revoke_access"},
            {Clicked(SettingsPopupViewName, DeleteButton), "click", "delete_account"},
            {Pressed(SettingsPopupViewName, PrivacyPolicy), "click", "privacy_policy"},
            {Pressed(SettingsPopupViewName, ContactButton), "click", "contact_us"},
            {Clicked(SettingsPopupViewName, CloseButton), "click", "close", Describe},
            {Closed(PlatformPopup::Settings), "close"},
        });
}

}  // namespace game
