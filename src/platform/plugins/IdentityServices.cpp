/*
 * Signs players in and out of Facebook, Google and Apple through identity providers and reports
 * the outcome as flags in the Plugins context. The logins that may ask the player share SignIn,
 * which recalls a known identity or opens the provider's page and then hands on a token; an empty
 * token means failure. Facebook's token is also stored in the contexts, while Google's and Apple's
 * are read from the provider when wanted. Callbacks keep references to the contexts, the provider
 * or the service, which must outlive a pending answer.
 */
#include "platform/plugins/IdentityServices.h"

#include "app/EngineServices.h"
#include "backend/records/Json.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "contexts/Social.h"
#include "platform/identity/FriendInvitation.h"
#include "platform/identity/IIdentityProvider.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("game::IdentityServices");

static std::string TokenOf(const std::optional<Identity>& identity) { return identity ? identity->Token : ""; }

/// Asks the player only if the provider doesn't know them. Its page may cover the game for a while. Who may no longer
/// sign in isn't asked at once, so that the game begins without them.
static void SignIn(Contexts& contexts, IIdentityProvider& provider, std::function<void(const std::string& token)> use) {
    // Read before Recall, since the answer may come later, when Current could differ. A player who
    // was known but is no longer recalled gets an empty token here, so the login fails without
    // opening a page.
    const bool wasKnown = provider.Current().has_value();
    provider.Recall([=, &contexts, &provider, use = std::move(use)](const std::optional<Identity>& known) {
        if (wasKnown) return use(TokenOf(known));
        // Raised before the page opens and lowered first thing in the answer, also when the player
        // cancels, or the game would go on being taken for covered.
        contexts.gameFlow().isApplicationHovered(true);
        provider.SignIn([&contexts, use](const std::optional<Identity>& identity) {
            contexts.gameFlow().isApplicationHovered(false);
            if (!identity) logger.Warning("User canceled login process");
            use(TokenOf(identity));
        });
    });
}

void FacebookService::Initialize() { _contexts.plugins().isFacebookInitialized(_provider.isAvailable()); }

void FacebookService::LogIn() {
    SignIn(_contexts, _provider, [&contexts = _contexts](const std::string& token) {
        PluginsContext& plugins = contexts.plugins();
        plugins.isFacebookLoggedIn(false);
        plugins.isFacebookFailedToLogIn(false);
        // The old token goes before the new one is judged, so a failed login leaves none behind.
        if (plugins.hasFacebookToken()) plugins.RemoveFacebookToken();
        if (token.empty()) return plugins.isFacebookFailedToLogIn(true);
        // Both contexts hold the token before the flag goes up, so whoever reacts to the flag
        // finds it there.
        plugins.ReplaceFacebookToken(token);
        contexts.social().ReplaceAccessToken(token);
        plugins.isFacebookLoggedIn(true);
    });
}

void FacebookService::LogOut() {
    _provider.SignOut();
    if (_contexts.plugins().hasFacebookToken()) _contexts.plugins().RemoveFacebookToken();
    _contexts.plugins().isFacebookLoggedIn(false);
}

// Reads the token from the context, so it is the one of the last answered login, not what the
// provider holds now.
std::string FacebookService::GetToken() const {
    return _contexts.plugins().hasFacebookToken() ? _contexts.plugins().facebookToken().Value : "";
}

void FacebookService::ShowFriendsInviteDialog(const std::string& socialId, int channel) {
    const Invitation invitation{
        .Message = "Come play with me at Pipvale! There's a FREE bonus waiting for you!",
        .Title = "Get a FREE bonus for each friend that joins!",
        .Filter = "app_non_users",
        .Data = WriteRequestBody(FriendInvitation{.ChannelId = channel, .Sender = socialId}),
    };
    _contexts.gameFlow().isApplicationHovered(true);
    _provider.Invite(invitation, [&contexts = _contexts](const std::string& friends) {
        contexts.gameFlow().isApplicationHovered(false);
        // An empty answer leaves an earlier list of friends untouched.
        if (!friends.empty()) contexts.social().ReplaceInvitedFriendsToSend(friends);
    });
}

void FacebookService::Post(const Share& share) {
    if (_contexts.plugins().isFacebookLoggedIn()) _provider.Post(share);
}

/// There as soon as one attempt was answered: nobody is asked again unless they wish.
static constexpr char VisitedKey[] = "GoogleGameServicesLoginStatus";

void GoogleGameService::Initialize() { _contexts.plugins().isGoogleGameServicesInitialized(_provider.isAvailable()); }

bool GoogleGameService::isAllowedToAutoLogin() const {
    // The key's presence counts, not its value. LogOut leaves it in place, so signing out doesn't
    // bring the automatic login back.
    return _provider.isAvailable() && !_contexts.dI().playerPrefs()->HasKey(VisitedKey);
}

void GoogleGameService::LogIn() {
    SignIn(_contexts, _provider, [&contexts = _contexts](const std::string& token) {
        PluginsContext& plugins = contexts.plugins();
        contexts.dI().playerPrefs()->SetString(VisitedKey, "Visited");
        plugins.isGoogleGameServicesLoggedIn(false);
        plugins.isGoogleGameServicesFailedToLogIn(false);
        (token.empty() ? plugins.isGoogleGameServicesFailedToLogIn(true) : plugins.isGoogleGameServicesLoggedIn(true));
    });
}

void GoogleGameService::LogOut() {
    _provider.SignOut();
    _contexts.plugins().isGoogleGameServicesLoggedIn(false);
}

void GoogleGameService::GetToken(std::function<void(const std::string&)> callback) {
    callback(TokenOf(_provider.Current()));
}

void AppleService::Initialize() { _contexts.plugins().isAppleInitialized(_provider.isAvailable()); }

// Both flags go down before one goes up, so that a second failure in a row is a change again.
void AppleService::Answer(bool isSignedIn) {
    PluginsContext& plugins = _contexts.plugins();
    plugins.isAppleLoggedIn(false);
    plugins.isAppleFailedToLogIn(false);
    (isSignedIn ? plugins.isAppleLoggedIn(true) : plugins.isAppleFailedToLogIn(true));
}

void AppleService::SignInWithApple() {
    SignIn(_contexts, _provider, [this](const std::string& token) { Answer(!token.empty()); });
}

// Goes past SignIn, so no page opens: an identity that can't be recalled is answered with
// FailedToLogIn.
void AppleService::AttemptQuickLogin() {
    _provider.Recall([this](const std::optional<Identity>& identity) { Answer(identity.has_value()); });
}

void AppleService::SignOut() {
    _provider.SignOut();
    _contexts.plugins().isAppleLoggedIn(false);
    _contexts.plugins().isAppleFailedToLogIn(false);
}

std::string AppleService::GetToken() const { return TokenOf(_provider.Current()); }

std::string AppleService::GetUserNickname() const {
    const std::optional<Identity> identity = _provider.Current();
    return identity ? identity->Name : "";
}

}  // namespace game
