/*
 * Fills one row of the account choice and passes the player's click on. Show stores the account's
 * id as the ViewId, the click event brings it back, and the handler gives it to
 * LoginService::ChooseAccount before it closes the popup. A row has to be filled by Show before
 * its button can stand for an account.
 */
#include "platform/login/ProfileView.h"

#include "contexts/Contexts.h"
#include "contexts/Plugins.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "platform/login/LoginService.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/ProfileView.h"

namespace game {

// Ties the names used in the scene to the fields; a renamed key has to be changed in the scene as
// well.
const engine::ComponentClass ProfileView::type = engine::Describe<ProfileView>("ProfileView",
                                                                               {{"title", &ProfileView::_title},
                                                                                {"nickname", &ProfileView::_name},
                                                                                {"level", &ProfileView::_level},
                                                                                {"coins", &ProfileView::_coins},
                                                                                {"button", &ProfileView::_buttonText},
                                                                                {"avatar", &ProfileView::_avatar}},
                                                                               {}, &ViewBase::type);

// Without a default case, compilers can warn when a new type is missing here. Until it is added,
// it reads as GUEST.
static std::string ProviderName(LoginType type) {
    switch (type) {
        case LoginType::AppleSignIn: return "APPLE";
        case LoginType::AppleGameCenter: return "GAMECENTER";
        case LoginType::GoogleGameServices: return "GOOGLE";
        case LoginType::Facebook: return "FACEBOOK";
        case LoginType::FacebookLimited: return "FACEBOOKLIMITED";
        case LoginType::Guest: break;
    }
    return "GUEST";
}

void ProfileView::Show(const ProfileComponent& profile, bool isCurrent) {
    ViewId = profile.Id;
    // The first type gives the title, whatever others follow: {Facebook, Guest} on the current
    // account reads KEEP FACEBOOK. An account without types counts as a guest's.
    const LoginType provider = profile.Types.empty() ? LoginType::Guest : profile.Types[0];
    _title->text(Format("{0} {1}\n PROGRESS", isCurrent ? "KEEP" : "USE", ProviderName(provider)));
    _name->text(profile.Nickname);
    _level->text(std::to_string(profile.Level));
    _coins->text(ToBalanceFormat(profile.Balance));
    _buttonText->text(isCurrent ? "continue" : "play");
    _avatar->Show(profile.Avatar, "Can't load profile's avatar by url: {0}");
}

static const ViewInput input(ViewsLookup::ProfileViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    // ViewId is the profile id that Show has stored, so the handler needn't know which row was
    // clicked.
    on.OnClick(ViewsLookup::ProfileView::PlayCurrent, [&](const InputEventComponent& event) {
        contexts.plugins().loginService()->ChooseAccount(event.ViewId);
        ClosePopup(contexts.popup(), PlatformPopup::SelectAccountPopup);
    });
});

}  // namespace game
