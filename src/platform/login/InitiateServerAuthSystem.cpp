/*
 * Gathers what the providers have answered into one login at the server and puts the outcome into
 * AuthResponse through Succeed or Fail. Execute waits until no RequestProfileLogin is left, then
 * asks for a guest login or for one with the providers' profiles, unless a login kept over a
 * restart will do. If the server offers several accounts, a popup opens instead, and the player's
 * choice, set as SelectedProfile, runs Execute again. _patience covers the wait for the profiles'
 * data, _answer the wait for the server.
 */
#include "platform/login/InitiateServerAuthSystem.h"

#include "app/BuildSettings.h"
#include "app/EngineServices.h"
#include "backend/Ask.h"
#include "backend/http/WebRequestCore.h"
#include "backend/records/MtcInfo.h"
#include "backend/requests/GuestLoginRequest.h"
#include "backend/requests/MobileLoginApiRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/DeviceInfo.h"
#include "contexts/Matching.h"
#include "contexts/Mobile.h"
#include "contexts/Plugins.h"
#include "engine/platform/Codecs.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/DeviceInfoFeature.h"
#include "platform/login/DeviceAssistant.h"
#include "platform/login/LoginService.h"
#include "platform/plugins/IdentityServices.h"
#include "platform/plugins/PlayerOrigins.h"
#include "popups/Bubbles.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "util/LogUtils.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

static const Logger logger("InitiateServerAuthSystem");

static constexpr double SecondsForToken = 15;

/// What every login tells of the device.
template <class TRequest>
static TRequest MakeLoginRequest(Contexts& contexts) {
    // Each TRequest needs fields with these names; what only one kind of login sends is added by
    // the caller.
    TRequest request;
    request.Platform = BuildSettings::CurrentPlatform();
    request.Device = BuildSettings::GetUserDevice();
    request.DeviceId = request.VendorId = DeviceAssistant::DeviceId(contexts.dI().application()->dataPath());
    request.Version = LogUtils::ApplicationVersion();
    request.OsVersion = contexts.deviceInfo().operatingSystem().Value;
    request.DeviceName = contexts.deviceInfo().deviceModel().Value;
    request.Density = BuildSettings::GetDeviceDensity();
    request.DeviceInfo = GetDeviceInfoData(contexts.deviceInfo());
    return request;
}

/// The link that opened the game, as one value of a query; between these if there is one.
static std::string DeepLink(MobileContext& mobile, const char* before, const char* after) {
    // For the link "a=b" the guest login gets "?a%3Db" and the login with profiles "a%3Db&".
    // Without a link both get an empty text, with no stray separator.
    if (!mobile.hasDeepLinkAttribution()) return "";
    return before + engine::UrlEncode(mobile.deepLinkAttribution().Value) + after;
}

// The removal of a request counts as well as a new profile, so that a provider which gave no
// profile doesn't hold up the others for ever.
InitiateServerAuthSystem::InitiateServerAuthSystem(Contexts& contexts)
    : ReactiveSystem(contexts.plugins(), {Removed(PluginsMatcher::RequestProfileLogin()),
                                          PluginsMatcher::LoggedInSocialProfile(), PluginsMatcher::SelectedProfile()}),
      _contexts(contexts) {}

void InitiateServerAuthSystem::Execute(const Entities&) {
    PluginsContext& plugins = _contexts.plugins();
    // One provider that is still asked holds back the whole login; the removal of its request
    // brings control back here.
    if (plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).count() > 0) return;
    // Whoever looks long for a password is in the lobby meanwhile, but isn't taken from a match or the way there.
    const bool isFree = IsInLobbyExtended(_contexts.gameFlow()) && !_contexts.matching().hasMatchingFlow();
    if (!IsIn(_contexts.gameFlow(), GameState::SignIn) && !isFree) return;

    std::vector<LoginType> types;
    // Each type is taken once, because IsSignedInWith compares counts too: {Guest, Guest} would
    // not match {Guest}.
    for (const PluginsEntity& login : plugins.GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
        if (const LoginType type = login.loggedInSocialProfile().Type; !std::ranges::count(types, type))
            types.push_back(type);
    if (IsSignedInWith(types)) return;
    // A page where players sign in answers with their session.
    if (_contexts.dI().application()->ExternalCall("page.backgammon.sendSessionId")) return;

    // Nobody sits down meanwhile: with the answer the game starts over.
    if (IsInLobbyExtended(_contexts.gameFlow())) ShowWaiting(_contexts.popup(), true, *this);
    // This also holds for an empty list, so a player whom no provider has signed in becomes a
    // guest.
    if (std::ranges::all_of(types, [](LoginType type) { return type == LoginType::Guest; }))
        LogInAsGuest();
    else
        LogInWithProfiles(types);
}

bool InitiateServerAuthSystem::IsSignedInWith(const std::vector<LoginType>& types) const {
    PluginsContext& plugins = _contexts.plugins();
    const bool hasCurrent = plugins.hasCurrentProfiles();
    const std::vector<LoginType> current = hasCurrent ? plugins.currentProfiles().Profiles : std::vector<LoginType>();
    // The order doesn't matter: {Guest, Facebook} equals {Facebook, Guest}. Without
    // CurrentProfiles nothing counts as the same, not even an empty list, so the first login
    // always goes on.
    const bool areTheSame = hasCurrent && std::ranges::is_permutation(current, types);
    logger.Debug("LoggedInProfiles: {0}, CurrentProfiles: {1}, AreProfilesTheSame: {2}", ToText(types),
                 hasCurrent ? ToText(current) : "Empty", areTheSame);
    return areTheSame;
}

void InitiateServerAuthSystem::LogInAsGuest() {
    const auto onAnswer = [this](const Request<GuestLoginRequest>& request) {
        HideNoInternetPopup(_contexts.popup());
        // An answer without a Guid is no session, even if the server didn't refuse, and counts as
        // a failure.
        if (request.isRefused() || request.Response.Guid.empty()) return Fail(request.Status.Message);
        Succeed(std::make_shared<Login>(request.Response));
    };
    const auto onFailure = [this](std::exception_ptr failure) { OnNoAnswer(failure); };
    // The handle is kept so that OnNoAnswer can end the asking.
    _answer = SendPatiently(_contexts, MakeLoginRequest<GuestLoginRequest>(_contexts), onFailure,
                            DeepLink(_contexts.mobile(), "?", ""))(onAnswer);
}

void InitiateServerAuthSystem::LogInWithProfiles(const std::vector<LoginType>& types) {
    // A stored login that fits needs neither the providers' data nor the server.
    if (std::shared_ptr<Login> stored = StoredLogin(types)) {
        logger.Info("The login from before the restart goes on");
        return Succeed(std::move(stored));
    }
    // The timer has to run before GetProfilesData is called: SendProfiles takes an empty _patience
    // as too late, so profiles that came at once would be dropped.
    _patience = engine::Stage::current().After(SecondsForToken, [this] {
        // Forgotten first, so that profiles which arrive after the failure find _patience empty
        // and send nothing.
        _patience.Forget();
        _contexts.plugins().googleGameService()->LogOut();
        Fail("Google doesn't give its token.");
    });
    GetProfilesData(_contexts.plugins(), [this](std::vector<Profile> profiles) { SendProfiles(std::move(profiles)); });
}

std::shared_ptr<Login> InitiateServerAuthSystem::StoredLogin(const std::vector<LoginType>& types) const try {
    const IPlayerPrefsService& preferences = *_contexts.dI().playerPrefs();
    if (!preferences.HasKey(PlayerPrefsEnum::AuthResponse)) return nullptr;
    auto login = std::make_shared<Login>(ReadJson<Login>(preferences.GetString(PlayerPrefsEnum::AuthResponse)));
    // The stored login may know more types than are wanted, but not fewer: {Guest, Facebook}
    // serves {Facebook}, but not {Facebook, AppleSignIn}.
    const bool coversAll =
        std::ranges::all_of(types, [&](LoginType type) { return std::ranges::count(login->ActiveProfiles, type) > 0; });
    return coversAll ? login : nullptr;
} catch (const std::exception& failure) {
    // An unreadable record counts as none, and the login takes the usual way through the
    // providers.
    logger.Warning("The login from before the restart can't be read: {0}", failure.what());
    return nullptr;
}

void InitiateServerAuthSystem::SendProfiles(std::vector<Profile> profiles) {
    if (!_patience) return;
    _patience.End();
    logger.Debug("PerformGeneralLoginRequest");
    auto data = MakeLoginRequest<MobileLoginApiRequest>(_contexts);
    data.Profiles = std::move(profiles);
    // Set when the player has picked an account. The id must be a decimal number for stoll, as
    // OfferAccounts writes it with to_string.
    if (_contexts.plugins().hasSelectedProfile())
        data.SelectedProfile = std::stoll(_contexts.plugins().selectedProfile().Id);
    const auto onAnswer = [this](const Request<MobileLoginApiRequest>& request) {
        HideNoInternetPopup(_contexts.popup());
        if (request.isRefused()) return OnProfilesRefused(request.Status.Message);
        // A list of accounts means that the server wants a choice first, so the answer isn't taken
        // as a session.
        if (!request.Response.Profiles.empty()) return OfferAccounts(request.Response.Profiles);
        Succeed(std::make_shared<Login>(request.Response));
    };
    const auto onFailure = [this](std::exception_ptr failure) {
        // This must come before the check of _answer, since OnNoAnswer ends it when the asking is
        // over. If it is still there, the request goes on and Facebook stays logged in.
        OnNoAnswer(failure);
        // Who was only cut off at the start is still the same: asked again, they might end up with a guest's purse.
        if (!_answer) _contexts.plugins().facebookService()->LogOut();
    };
    _answer = SendPatiently(_contexts, std::move(data), onFailure, DeepLink(_contexts.mobile(), "", "&"))(onAnswer);
}

void InitiateServerAuthSystem::OfferAccounts(const std::vector<ProfileData>& accounts) {
    ShowWaiting(_contexts.popup(), false, *this);
    // One entity for each account. AuthResponse isn't set on this path; it has to wait for the
    // login that follows the choice.
    for (const ProfileData& account : accounts)
        _contexts.plugins().CreateEntity().AddProfile(std::to_string(account.UserId), account.Avatar, account.Level,
                                                      account.Nickname, account.Balance, account.Types);
    OpenPopup(_contexts.popup(), PlatformPopup::SelectAccountPopup, *this);
}

void InitiateServerAuthSystem::OnProfilesRefused(const std::string& message) {
    _contexts.plugins().facebookService()->LogOut();
    Fail(message);
}

/// Who is cut off while the game starts gets in when the line is back.
void InitiateServerAuthSystem::OnNoAnswer(std::exception_ptr failure) {
    if (!IsInLobbyExtended(_contexts.gameFlow())) ShowNoInternetPopup(_contexts.popup(), *this);
    // The asking goes on only if the server was never reached and the game is at SignIn. A failure
    // in the lobby, or one that came as an answer, ends it.
    if (!IsUnanswered(failure) || IsNotIn(_contexts.gameFlow(), GameState::SignIn)) _answer.End();
    // The failure is told even while the asking goes on, so a success may still follow it.
    Fail(engine::WhatOf(failure));
}

void InitiateServerAuthSystem::Succeed(std::shared_ptr<Login> login) {
    _contexts.plugins().ReplaceAuthResponse(std::move(login), true, "");
}

void InitiateServerAuthSystem::Fail(const std::string& message) {
    // A failed choice is dropped, so that the next attempt isn't bound to that account.
    if (_contexts.plugins().hasSelectedProfile()) _contexts.plugins().RemoveSelectedProfile();
    if (IsInLobbyExtended(_contexts.gameFlow())) {
        ShowWaiting(_contexts.popup(), false, *this);
        ShowFailureBubble(_contexts.popup());
    }
    _contexts.plugins().ReplaceAuthResponse(nullptr, false, message);
}

}  // namespace game
