/*
 * Turns a wish to sign in into request entities for the providers, and keeps in the player
 * preferences what later starts need: the preferred login, the active profiles and the chosen
 * account. SetAllowedLoginTypes has to run before InitiateLogin, because the list of allowed types
 * starts out empty and would filter out every request. ChooseAccount narrows the logins to those
 * of one account through KeepProfiles, which in turn calls LogOut for the rest.
 */
#include "platform/login/LoginService.h"

#include "app/EngineServices.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Plugins.h"
#include "gameflow/GameStates.h"
#include "gameinfo/PlayerInfos.h"
#include "platform/plugins/IdentityServices.h"
#include "util/Collections.h"
#include "util/Enum.h"
#include "util/Logger.h"
#include "util/PlayerPrefsEnum.h"

namespace game {

static const Logger logger("LoginService");

static constexpr char PreferredLoginTypeKey[] = "PreferredLoginType";

template <class TWrite>
static std::string Join(const std::vector<LoginType>& types, TWrite write) {
    std::string text;
    for (LoginType type : types) text += (text.empty() ? "" : ",") + write(type);
    return text;
}

std::string ToText(const std::vector<LoginType>& types) {
    return Join(types, [](LoginType type) { return ToText(type); });
}

/// The others have nobody who would answer.
static bool HasProvider(LoginType type) {
    // A request for one of these would stay in the context, and IsLoginUnderWay would go on
    // counting it.
    return type != LoginType::AppleGameCenter && type != LoginType::FacebookLimited;
}

IPlayerPrefsService& LoginService::preferences() const { return *_contexts.dI().playerPrefs(); }

std::optional<LoginType> LoginService::preferredLoginType() const {
    // HasKey tells a missing preference from a stored number.
    if (!preferences().HasKey(PreferredLoginTypeKey)) return {};
    return static_cast<LoginType>(preferences().GetInt(PreferredLoginTypeKey));
}

void LoginService::preferredLoginType(std::optional<LoginType> type) {
    if (type)
        preferences().SetInt(PreferredLoginTypeKey, static_cast<int>(*type));
    else
        preferences().DeleteKey(PreferredLoginTypeKey);
}

std::vector<LoginType> LoginService::activeProfiles() const {
    std::vector<LoginType> profiles;
    // Reads one character at a time, so a type's number has to be a single digit. Characters that
    // parse to no type are skipped.
    for (char c : preferences().GetString(PlayerPrefsEnum::ActiveProfilesKey))
        if (const auto type = ParseEnum<LoginType>(std::string_view(&c, 1))) profiles.push_back(*type);
    return profiles;
}

void LoginService::activeProfiles(const std::vector<LoginType>& profiles) {
    preferences().SetString(PlayerPrefsEnum::ActiveProfilesKey,
                            Join(profiles, [](LoginType type) { return std::to_string(static_cast<int>(type)); }));
}

void LoginService::InitiateLogin(const std::vector<LoginType>& platforms, bool force) {
    // With Guest alone allowed, {Guest, Facebook, Guest} becomes {Guest, Facebook} and then
    // {Guest}. One call therefore makes at most one request per type.
    std::vector<LoginType> allowed = DistinctBy(platforms, std::identity());
    std::erase_if(allowed,
                  [&](LoginType type) { return !HasProvider(type) || !std::ranges::count(_allowedLoginTypes, type); });
    logger.Warning("InitiateLogin invoked. Platforms: {0}, AllowedPlatforms: {1}", ToText(platforms), ToText(allowed));
    for (LoginType type : allowed) _contexts.plugins().CreateEntity().AddRequestProfileLogin(type, force);

    if (!allowed.empty() || !IsIn(_contexts.gameFlow(), GameState::SignIn)) return;
    // Nobody will answer: the player may choose again.
    _contexts.gameFlow().isShowSignIn(false);
    _contexts.plugins().ReplaceAuthResponse(nullptr, false, "none of these logins is allowed");
}

void LoginService::LogOut(LoginType profile, bool triggerRestart) {
    PluginsContext& plugins = _contexts.plugins();
    if (profile == LoginType::Facebook) plugins.facebookService()->LogOut();
    if (profile == LoginType::AppleSignIn) plugins.appleService()->SignOut();
    if (profile == LoginType::GoogleGameServices) plugins.googleGameService()->LogOut();

    // The list is read anew and saved before a restart, so the next sign-in no longer finds this
    // profile in it.
    std::vector<LoginType> remaining = activeProfiles();
    logger.Debug("LogOut() Profile: {0}, ActiveProfiles: {1}", profile, ToText(remaining));
    std::erase(remaining, profile);
    activeProfiles(remaining);
    if (!triggerRestart) return;
    // This also holds for an empty list. From {Guest, Facebook}, logging out of Facebook leaves
    // {Guest}, so the next SignIn goes straight to the guest login.
    if (std::ranges::all_of(remaining, [](LoginType type) { return type == LoginType::Guest; }))
        preferredLoginType(LoginType::Guest);
    _contexts.gameFlow().ReplaceGameState(GameState::ExitGame);
}

void LoginService::KeepProfiles(const std::vector<LoginType>& profiles) {
    // Goes through all types, not just the active ones, so a service is signed out even if the
    // stored list doesn't name it.
    for (LoginType type : ValuesOf<LoginType>())
        if (!std::ranges::count(profiles, type)) LogOut(type, false);
}

void LoginService::ChooseAccount(const std::string& userId) {
    logger.Warning("Store ChosenAccount: {0}", userId);
    preferences().SetString(PlayerPrefsEnum::ChosenAccount, userId);

    PluginsContext& plugins = _contexts.plugins();
    const auto accounts = plugins.GetGroup(PluginsMatcher::Profile()).entities();
    for (PluginsEntity& account : accounts) {
        if (account.profile().Id != userId) continue;
        std::vector<LoginType> types = account.profile().Types;
        // Offered accounts name their own types; without this the guest login would be dropped
        // from the active profiles.
        types.push_back(LoginType::Guest);
        KeepProfiles(types);
    }
    // Choosing the account that is already being played needs no selection, so an earlier one is
    // removed instead.
    const GameInfoEntity* player = PlayerEntity(_contexts.gameInfo());
    if (!player || std::to_string(player->playerInfo().Id) != userId)
        plugins.ReplaceSelectedProfile(userId);
    else if (plugins.hasSelectedProfile())
        plugins.RemoveSelectedProfile();
    // Comes last, because the loop above still reads the profiles of these entities.
    for (PluginsEntity& account : accounts) account.Destroy();
}

bool LoginService::HasProfile(LoginType type) const {
    PluginsContext& plugins = _contexts.plugins();
    return plugins.hasCurrentProfiles() && std::ranges::count(plugins.currentProfiles().Profiles, type);
}

}  // namespace game
