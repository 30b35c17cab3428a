/*
 * Passes each RequestProfileLogin to the provider of its type and turns the flags that the
 * providers raise into entities which the server login can count. The two features meet only in
 * the plugins context: ProviderRequestsFeature starts a login and its timer,
 * ProviderAnswersFeature waits for the flags. An entity with LoggedInSocialProfile stands for a
 * success, one with LoggedInSocialProfileFailed for a failure or for a provider that kept silent
 * too long. When a service's flag goes for good, both kinds are removed for its type.
 */
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "ecs/Systems.h"
#include "engine/platform/Device.h"
#include "engine/scene/Stage.h"
#include "platform/plugins/IdentityServices.h"

/// What signs a player in: the device itself for guests, or a service where the player has an account.
namespace game {

static bool IsAsked(PluginsContext& plugins, LoginType type) {
    for (const PluginsEntity& request : plugins.GetGroup(PluginsMatcher::RequestProfileLogin()).entities())
        if (request.requestProfileLogin().Type == type) return true;
    return false;
}

static void OnRequest(ecs::Feature& requests, std::string name, PluginsContext& plugins, LoginType type,
                      std::function<void(bool force)> logIn) {
    // Enough for a player who looks for a password.
    static constexpr double SecondsToAnswer = 180;
    // Kept by the feature, one for each call of OnRequest, so a new request replaces the timer of
    // its own type and leaves the other providers' timers alone.
    auto& patience = requests.Keep<engine::Subscription>();

    requests.On(std::move(name), plugins, {PluginsMatcher::RequestProfileLogin()},
                [&plugins, &patience, type, logIn = std::move(logIn)](const PluginsEntity& request) {
                    if (request.requestProfileLogin().Type != type) return;
                    // An answer doesn't stop this timer. When it runs out it looks whether the
                    // request is still there, and reports a failure only then.
                    patience = engine::Stage::current().After(SecondsToAnswer, [&plugins, type] {
                        if (IsAsked(plugins, type)) plugins.CreateEntity().AddLoggedInSocialProfileFailed(type);
                    });
                    // Called after the timer is set, so that even a provider which never calls
                    // back is covered.
                    logIn(request.requestProfileLogin().Force);
                });
}

/// Asks the provider of each RequestProfileLogin.
void ProviderRequestsFeature(ecs::Feature& requests, Contexts& contexts) {
    PluginsContext& plugins = contexts.plugins();

    OnRequest(requests, "FacebookLoginSystem", plugins, LoginType::Facebook,
              [&](bool) { plugins.facebookService()->LogIn(); });
    OnRequest(requests, "MobileDeviceLoginSystem", plugins, LoginType::Guest, [&](bool) {
        // Cleared first, so that it is news again.
        plugins.isMobileDeviceLoggedIn(false);
        plugins.isMobileDeviceLoggedIn(true);
    });
    OnRequest(requests, "AppleLoginSystem", plugins, LoginType::AppleSignIn, [&](bool force) {
        if (force)
            plugins.appleService()->SignInWithApple();
        else
            plugins.appleService()->AttemptQuickLogin();
    });
    OnRequest(requests, "GoogleGameServicesLoginSystem", plugins, LoginType::GoogleGameServices,
              [&](bool) { plugins.googleGameService()->LogIn(); });
}

using Flag = ecs::MatcherOf<PluginsEntity>;

static void OnLoggedIn(ecs::Feature& answers, PluginsContext& plugins, LoginType type, const Flag& loggedIn) {
    answers.On("RegisterLoginSuccessSystem", plugins, {loggedIn},
               [&plugins, type] { plugins.CreateEntity().AddLoggedInSocialProfile(type); });
}

/// Forgets what the provider has answered.
static void Forget(PluginsContext& plugins, LoginType type) {
    for (PluginsEntity& entity : plugins.GetGroup(PluginsMatcher::LoggedInSocialProfile()).entities())
        if (entity.loggedInSocialProfile().Type == type) entity.Destroy();
    for (PluginsEntity& entity : plugins.GetGroup(PluginsMatcher::LoggedInSocialProfileFailed()).entities())
        if (entity.loggedInSocialProfileFailed().Type == type) entity.Destroy();
}

static void AddService(ecs::Feature& answers, PluginsContext& plugins, LoginType type, const Flag& loggedIn,
                       const Flag& failedToLogIn) {
    OnLoggedIn(answers, plugins, type, loggedIn);
    answers.On("RegisterLoginFailSystem", plugins, {failedToLogIn},
               [&plugins, type] { plugins.CreateEntity().AddLoggedInSocialProfileFailed(type); });
    // A flag that is back means a new login, not a logout.
    answers.On("RegisterLogoutSystem", plugins, {Removed(loggedIn)},
               [&plugins, type, loggedIns = plugins.GetGroup(loggedIn)] {
                   // If the flag was lowered and raised again before this rule runs, the group
                   // still has one member and the new login's entities stay. After a real logout
                   // it is empty.
                   if (loggedIns.count() == 0) Forget(plugins, type);
               });
}

#ifndef NDEBUG
/// Three quick taps on the user id in the settings, for whoever looks into a login that fails.
static void CopyTokenFeature(ecs::Feature& token, Contexts& contexts) {
    static constexpr int ClicksNeeded = 3;
    static constexpr double SecondsBetweenClicks = .5;
    auto& clicks = token.Keep<int>();
    auto& reset = token.Keep<engine::Subscription>();

    token.On("CopyTokenByMultipleClicksSystem", contexts.input(), {InputMatcher::SettingsUserIDClicked()},
             [&](const InputEntity&) {
                 // Each tap starts the half second anew, so taps at 0, 0.4 and 0.8 seconds count
                 // as three, while a pause of 0.6 seconds starts the count again.
                 reset = engine::Stage::current().After(SecondsBetweenClicks, [&] { clicks = 0; });
                 if (++clicks < ClicksNeeded) return;
                 // The count starts over after the third tap, so a fourth one doesn't copy again.
                 clicks = 0;
                 // There may be no Apple service; then the three taps do nothing.
                 if (const IAppleService* apple = contexts.plugins().appleService())
                     engine::ClipboardText(apple->GetToken());
             });
}
#endif

/// Turns the providers' flags into entities with LoggedInSocialProfile or LoggedInSocialProfileFailed.
void ProviderAnswersFeature(ecs::Feature& answers, Contexts& contexts) {
    using Is = PluginsMatcher;
    PluginsContext& plugins = contexts.plugins();

    // A guest has only the rule for success. Lowering the flag, as MobileDeviceLoginSystem does
    // before each login, therefore never forgets the guest.
    OnLoggedIn(answers, plugins, LoginType::Guest, Is::MobileDeviceLoggedIn());
    AddService(answers, plugins, LoginType::AppleSignIn, Is::AppleLoggedIn(), Is::AppleFailedToLogIn());
#ifndef NDEBUG
    answers.Add(CopyTokenFeature, contexts);
#endif
    // Each service passes its own pair of flags, and the type ties them to the entities, so one
    // provider's logout leaves the others' answers in place.
    AddService(answers, plugins, LoginType::Facebook, Is::FacebookLoggedIn(), Is::FacebookFailedToLogIn());
    AddService(answers, plugins, LoginType::GoogleGameServices, Is::GoogleGameServicesLoggedIn(),
               Is::GoogleGameServicesFailedToLogIn());
}

}  // namespace game
