/*
 * Shows the settings and carries out what the player taps there. Handlers change the sound
 * settings, the accounts or the input context, and the view follows through its data groups, so
 * the toggles show the stored state and not the tap. Opening the popup refreshes everything: which
 * rows are there, the toggles and the player's number. While it is open, a change in sounds or
 * profiles refreshes the toggles alone.
 */
#include "app/BuildSettings.h"
#include "app/DataGroup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Settings.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameflow/SoundSettings.h"
#include "gameinfo/PlayerInfos.h"
#include "platform/ContactUs.h"
#include "platform/account/Account.h"
#include "platform/login/LoginService.h"
#include "platform/notifications/INotificationService.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/animators/ToggleTrigger.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/ShowRow.h"
#include "util/Format.h"
#include "views/SettingsPopupView.h"

namespace game {
namespace {

/// Signing out starts the game anew.
void SwitchAccount(Contexts& contexts, LoginType type) {
    // A login in progress blocks a second one, whichever account it is for; so does a settings
    // popup that isn't showing.
    const bool isUnderWay = contexts.plugins().GetGroup(PluginsMatcher::RequestProfileLogin()).count() > 0;
    if (isUnderWay || !IsShowingNow(contexts.popup(), PlatformPopup::Settings)) return;
    // Comes before the branch below, so the notification service is logged out on signing in as
    // well as on signing out. The service may be absent.
    if (INotificationService* messages = contexts.plugins().notificationService()) messages->Logout();
    LoginService& logins = *contexts.plugins().loginService();
    // Without a profile of this type the tap means signing in, and the popup stays open; with one
    // it means signing out, and the popup closes.
    if (!logins.HasProfile(type)) return logins.InitiateLogin({type}, true);
    logins.LogOut(type, true);
    ClosePopup(contexts.popup(), PlatformPopup::Settings);
}

// Draws from two sources, the sound settings and the signed-in profiles, and either of them can
// change while the popup is open.
class SettingsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, SoundSettingsComponent> SoundSettings{*this, &SettingsPopupView::UpdatedSettings};
    DataGroup<PluginsEntity, CurrentProfilesComponent> Profiles{*this, &SettingsPopupView::UpdatedSettings};

    PopupAlias GetPopupAlias() const override { return PlatformPopup::Settings; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // The base class goes first, for closing requests too; what follows is needed just when
        // the popup is shown.
        PopupView::PopupUpdated(request, popup);
        if (!request.Show) return;
        ShowAccounts();
        // Forced at opening, when the toggles may still show an old state; UpdatedSettings passes
        // false for changes that come later.
        ShowToggles(true);
        // Without a player entity the text keeps what it had. For the number 42 it reads "Player
        // 42".
        if (const GameInfoEntity* player = PlayerEntity(C().gameInfo()))
            _userId->text(Format("Player {0}", player->playerInfo().Id));
    }

    void UpdatedSettings() { ShowToggles(false); }

    // Sets all five toggles each time, whichever source changed, so neither callback has to know
    // what is new.
    void ShowToggles(bool isForced) {
        const auto show = [isForced](engine::Animator& toggle, bool isOn) {
            toggle.SetTrigger(ToggleTrigger(isOn, isForced));
        };
        const auto isSignedIn = [this](LoginType type) {
            // The group may be empty before profiles are known; then each account counts as signed
            // out. The sound toggles below treat missing settings as off in the same way.
            return Profiles && std::ranges::find(Profiles->Profiles, type) != Profiles->Profiles.end();
        };
        show(*_musicToggle, SoundSettings && SoundSettings->IsMusicEnabled);
        show(*_soundEffectsToggle, SoundSettings && SoundSettings->IsSoundEffectsEnabled);
        show(*_facebookToggle, isSignedIn(LoginType::Facebook));
        show(*_googleToggle, isSignedIn(LoginType::GoogleGameServices));
        show(*_appleToggle, isSignedIn(LoginType::AppleSignIn));
    }

    /// Accounts that can't be reached on this device have no row.
    void ShowAccounts() {
        PluginsContext& plugins = C().plugins();
        const BuildPlatform platform = BuildSettings::CurrentPlatform();
        // These two buttons must be set before the table below, as the account row reads their
        // activeSelf.
        _revokeButton->SetActive(CanRevokeAccess(C()));
        _deleteButton->SetActive(CanDeleteAccount(C()));
        // Pairs each row with whether it belongs here. For the three logins the row is the parent
        // of the toggle, so its label goes with it. On Android with Google ready, the Google row
        // is there and the Apple row is not, whatever Apple's flag says.
        const std::pair<engine::SceneObject*, bool> rows[] = {
            {_facebookToggle->object().parent(), BuildSettings::IsMobilePlatform() && plugins.isFacebookInitialized()},
            {_googleToggle->object().parent(),
             platform == BuildPlatform::Android && plugins.isGoogleGameServicesInitialized()},
            {_appleToggle->object().parent(), platform == BuildPlatform::iOS && plugins.isAppleInitialized()},
            {_brag.get(), plugins.isFacebookLoggedIn()},
            {_account.get(), _revokeButton->activeSelf() || _deleteButton->activeSelf()},
        };
        // Goes over all the rows, also those that stay hidden, so a row from an earlier opening
        // disappears once its condition no longer holds.
        for (const auto& [row, isThere] : rows) ShowRow(*_sheet, *row, isThere);
    }

    engine::Ref<engine::Transform> _sheet;
    engine::Ref<engine::Animator> _musicToggle, _soundEffectsToggle, _facebookToggle, _googleToggle, _appleToggle;
    engine::Ref<engine::Text> _userId;
    engine::Ref<engine::SceneObject> _brag, _account, _revokeButton, _deleteButton;
};

// Each field is found in the scene by the name in quotes. ShowAccounts and ShowToggles use them
// without checks, so all of them have to be set there.
const engine::ComponentClass SettingsPopupView::type =
    engine::Describe<SettingsPopupView>("SettingsPopupView",
                                        {{"sheet", &SettingsPopupView::_sheet},
                                         {"music", &SettingsPopupView::_musicToggle},
                                         {"sounds", &SettingsPopupView::_soundEffectsToggle},
                                         {"facebook", &SettingsPopupView::_facebookToggle},
                                         {"google", &SettingsPopupView::_googleToggle},
                                         {"apple", &SettingsPopupView::_appleToggle},
                                         {"brag", &SettingsPopupView::_brag},
                                         {"user-id", &SettingsPopupView::_userId},
                                         {"account", &SettingsPopupView::_account},
                                         {"revoke", &SettingsPopupView::_revokeButton},
                                         {"delete", &SettingsPopupView::_deleteButton}},
                                        {}, &PopupView::type);

// Ties the taps to the contexts; none of these handlers touches the view itself.
const ViewInput input(ViewsLookup::SettingsPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::SettingsPopupView;
    on.OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), PlatformPopup::Settings); });
    on.OnClick(MusicToggle, [&] { SwitchMusic(contexts.gameFlow()); });
    on.OnClick(SoundEffectsToggle, [&] { SwitchSoundEffects(contexts.gameFlow()); });
    // The three account toggles share one function, which decides between signing in and out by
    // the stored profile, not by how the toggle looks.
    on.OnClick(FbLogInToggle, [&] { SwitchAccount(contexts, LoginType::Facebook); });
    on.OnClick(GgsLogInToggle, [&] { SwitchAccount(contexts, LoginType::GoogleGameServices); });
    on.OnClick(AppleSignInLogInToggle, [&] { SwitchAccount(contexts, LoginType::AppleSignIn); });
    on.OnClick(RevokeButton, [&] { RevokeAccess(contexts); });
    on.OnClick(DeleteButton, [&] { DeleteAccount(contexts); });
    on.OnClick(ViewsLookup::SettingsPopupView::Log,
               [&] { contexts.input().CreateEntity().isSettingsUserIDClicked(true); });
    on.On(InputEventType::PointerDown, PrivacyPolicy, [&] {
        // Needs the configuration to have arrived. Its settings may still be missing, and then the
        // tap opens nothing.
        const auto& settings = contexts.gameInfo().config().Config->Settings;
        if (settings) contexts.input().CreateEntity().AddApplicationOpenUrl(settings->PrivacyPolicy);
    });
    on.On(InputEventType::PointerDown, ContactButton, [&] { ContactUs(contexts); });
});

}  // namespace
}  // namespace game
