/*
 * Shows the settings popup and answers its taps. Each request to show fits the sheet to the
 * accounts this device offers and sets all the toggles; later changes of the sound settings or
 * profiles set the toggles again through UpdatedSettings. The input system doesn't touch the
 * toggles itself: it changes the settings or the login, and the view draws what the data then
 * says. Links are opened by creating input entities.
 */
#include "popups/views/SettingsPopupView.h"

#include "app/BuildSettings.h"
#include "app/ViewsLookup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Settings.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/SoundSettings.h"
#include "gameinfo/PlayerInfos.h"
#include "platform/login/LoginService.h"
#include "popups/Consts.h"
#include "popups/PopupRequests.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass SettingsPopupView::type =
    engine::Describe<SettingsPopupView>("SettingsPopupView",
                                        {{"sheet", &SettingsPopupView::_sheet},
                                         {"music", &SettingsPopupView::_musicToggle},
                                         {"sounds", &SettingsPopupView::_soundEffectsToggle},
                                         {"facebook", &SettingsPopupView::_facebookToggle},
                                         {"google", &SettingsPopupView::_googleToggle},
                                         {"apple", &SettingsPopupView::_appleToggle},
                                         {"user-id", &SettingsPopupView::_userId}},
                                        {}, &PopupView::type);

void SettingsPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    // The base comes first because it switches the object on, so that the triggers set below reach
    // toggles in an active view.
    PopupView::PopupUpdated(request, popup);
    // When the popup hides, rows and toggles stay as they are, so nothing changes in sight while
    // it leaves.
    if (!request.Show) return;
    ShowAccounts();
    ShowToggles(true);
    // Without a player entity the text keeps what it said before.
    if (const GameInfoEntity* player = PlayerEntity(C().gameInfo()))
        _userId->text(Format("Player {0}", player->playerInfo().Id));
}

void SettingsPopupView::ShowAccounts() {
    PluginsContext& plugins = C().plugins();
    const BuildPlatform platform = BuildSettings::CurrentPlatform();
    // A row needs both the right platform and a plugin that has finished its initialization, so
    // the same device may show more rows at a later opening.
    const std::pair<engine::Animator&, bool> accounts[] = {
        {*_facebookToggle, BuildSettings::IsMobilePlatform() && plugins.isFacebookInitialized()},
        {*_googleToggle, platform == BuildPlatform::Android && plugins.isGoogleGameServicesInitialized()},
        {*_appleToggle, platform == BuildPlatform::iOS && plugins.isAppleInitialized()},
    };
    // Measured only once, because the height set below already includes the rows. With 300 for the
    // empty sheet and two rows of 40 it becomes 380; measured again, the next opening would start
    // from 380 and give 460.
    if (!_emptyHeight) _emptyHeight = _sheet->size().y;
    float height = *_emptyHeight;
    for (const auto& [toggle, isThere] : accounts) {
        // The animator sits on a child of the row, so it is the parent that is hidden and
        // measured.
        engine::SceneObject& row = *toggle.object().parent();
        row.SetActive(isThere);
        if (isThere) height += row.transform().size().y;
    }
    _sheet->height(height);
}

// Sets a trigger on every toggle, whichever value has changed. isForced only takes part in
// choosing the trigger's name: true when the popup opens, false when data change.
void SettingsPopupView::ShowToggles(bool isForced) {
    const auto show = [isForced](engine::Animator& toggle, bool isOn) {
        toggle.SetTrigger(Consts::Gameplay::Menu::GetToggleAnimatorTriggerName(isOn, isForced));
    };
    // As long as there are no profiles, each account counts as signed out; the sound toggles below
    // likewise show off without sound settings.
    const auto isSignedIn = [this](LoginType type) {
        return Profiles && std::ranges::find(Profiles->Profiles, type) != Profiles->Profiles.end();
    };
    show(*_musicToggle, SoundSettings && SoundSettings->IsMusicEnabled);
    show(*_soundEffectsToggle, SoundSettings && SoundSettings->IsSoundEffectsEnabled);
    show(*_facebookToggle, isSignedIn(LoginType::Facebook));
    show(*_googleToggle, isSignedIn(LoginType::GoogleGameServices));
    show(*_appleToggle, isSignedIn(LoginType::AppleSignIn));
}

HandleSettingsPopupViewInputSystem::HandleSettingsPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::SettingsPopupViewName), _contexts(contexts) {
    using namespace ViewsLookup::SettingsPopupView;
    OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), PopupAlias::Settings, *this); });
    OnClick(MusicToggle, [&] { SwitchMusic(contexts.gameFlow()); });
    OnClick(SoundEffectsToggle, [&] { SwitchSoundEffects(contexts.gameFlow()); });
    OnClick(FbLogInToggle, [this] { SwitchAccount(LoginType::Facebook); });
    OnClick(GgsLogInToggle, [this] { SwitchAccount(LoginType::GoogleGameServices); });
    OnClick(AppleSignInLogInToggle, [this] { SwitchAccount(LoginType::AppleSignIn); });
    OnClick(Log, [&] { contexts.input().CreateEntity().isSettingsUserIDClicked(true); });
    On(InputEventType::PointerDown, PrivacyPolicy, [&] {
        const auto& settings = contexts.gameInfo().config().Config->Settings;
        // The config may come without settings, and then the tap does nothing.
        if (settings) contexts.input().CreateEntity().AddApplicationOpenUrl(settings->PrivacyPolicy);
    });
    On(InputEventType::PointerDown, ContactButton, [&] {
        // Without a contact address the tap has no effect.
        if (contexts.gameFlow().hasSettingsContactUs())
            contexts.input().CreateEntity().AddApplicationOpenUrl(contexts.gameFlow().settingsContactUs().URL);
    });
}

/// Signing out starts the game anew.
void HandleSettingsPopupViewInputSystem::SwitchAccount(LoginType type) {
    const bool isUnderWay = _contexts.plugins().GetGroup(PluginsMatcher::RequestProfileLogin()).count() > 0;
    // Drops a tap while a login request is still pending, so two logins can't overlap, and one
    // that arrives when the popup is no longer showing.
    if (isUnderWay || !IsShowingNow(_contexts.popup(), PopupAlias::Settings)) return;
    LoginService& logins = *_contexts.plugins().loginService();
    // With no profile of this type the tap begins a login and the popup stays open; with one, the
    // player is logged out and the popup closes.
    if (!logins.HasProfile(type)) return logins.InitiateLogin({type}, true);
    logins.LogOut(type, true);
    ClosePopup(_contexts.popup(), PopupAlias::Settings, *this);
}

}  // namespace game
