#include "platform/login/ProfileView.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Plugins.h"
#include "engine/rx/Observable.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "resources/IResourceLoader.h"
#include "util/Enum.h"
#include "util/Logger.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass ProfileView::type =
    engine::Describe<ProfileView>("ProfileView",
                                  {{"title", &ProfileView::_title},
                                   {"nickname", &ProfileView::_name},
                                   {"level", &ProfileView::_level},
                                   {"coins", &ProfileView::_coins},
                                   {"button", &ProfileView::_buttonText},
                                   {"avatar", &ProfileView::_avatar},
                                   {"default-avatar", &ProfileView::_defaultAvatar}},
                                  {}, &ViewBase::type);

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
    const LoginType provider = profile.Types.empty() ? LoginType::Guest : profile.Types[0];
    _title->text(Format("{0} {1}\n PROGRESS", isCurrent ? "KEEP" : "USE", ProviderName(provider)));
    _name->text(profile.Nickname);
    _level->text(std::to_string(profile.Level));
    _coins->text(ToBalanceFormat(profile.Balance));
    _buttonText->text(isCurrent ? "continue" : "play");
    ShowAvatar(profile.Avatar);
}

void ProfileView::ShowAvatar(const std::string& url) {
    static const Logger logger(typeid(ProfileView));
    static constexpr int Retries = 3;
    if (url.empty()) return _avatar->sprite(_defaultAvatar);
    const auto onRetry = [url](std::exception_ptr) { logger.Warning("Retry load texture at url: {0}", url); };
    const auto onFailure = [url](std::exception_ptr) { logger.Error("Can't load profile's avatar by url: {0}", url); };
    _loading = C().dI().spriteLoaderDirectLinks()->LoadFromUrl(url, onRetry, Retries, TimeSpan::FromSeconds(1), {})(
        [this](const engine::SpritePtr& avatar) { _avatar->sprite(avatar); }, onFailure);
}

}  // namespace game
