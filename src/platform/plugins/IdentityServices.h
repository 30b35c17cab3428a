#pragma once

#include <functional>
#include <string>

/// Accounts of other services that a player can sign in with. A service answers by its flags in the Plugins context, in
/// a later frame if it likes: Initialized shows its buttons; each login ends with LoggedIn or FailedToLogIn, which are
/// cleared before, so that every answer is news.
namespace game {

class Contexts;
class IIdentityProvider;
struct Share;

class IFacebookService {
public:
    virtual ~IFacebookService() = default;
    virtual void Initialize() = 0;
    virtual void LogIn() = 0;
    virtual void LogOut() = 0;
    /// Empty when nobody has signed in.
    virtual std::string GetToken() const = 0;
    /// Whom the player has invited goes into the Social context: InvitedFriendsToSend.
    virtual void ShowFriendsInviteDialog(const std::string& socialId, int channel) = 0;
    virtual void Post(const Share& share) = 0;
};

class IGoogleGameService {
public:
    virtual ~IGoogleGameService() = default;
    virtual void Initialize() = 0;
    /// Until the first login was answered, whatever the answer.
    virtual bool isAllowedToAutoLogin() const = 0;
    virtual void LogIn() = 0;
    virtual void LogOut() = 0;
    /// Each token serves for one login at the server.
    virtual void GetToken(std::function<void(const std::string&)> callback) = 0;
};

class IAppleService {
public:
    virtual ~IAppleService() = default;
    virtual void Initialize() = 0;
    virtual void SignInWithApple() = 0;
    /// Without asking the player.
    virtual void AttemptQuickLogin() = 0;
    virtual void SignOut() = 0;
    virtual std::string GetToken() const = 0;
    virtual std::string GetUserNickname() const = 0;
};

/// What each asks of its provider, and what it tells the game of the answers.
class FacebookService final : public IFacebookService {
public:
    FacebookService(Contexts& contexts, IIdentityProvider& provider) : _contexts(contexts), _provider(provider) {}

    void Initialize() override;
    void LogIn() override;
    void LogOut() override;
    std::string GetToken() const override;
    void ShowFriendsInviteDialog(const std::string& socialId, int channel) override;
    void Post(const Share& share) override;

private:
    Contexts& _contexts;
    IIdentityProvider& _provider;
};

class GoogleGameService final : public IGoogleGameService {
public:
    GoogleGameService(Contexts& contexts, IIdentityProvider& provider) : _contexts(contexts), _provider(provider) {}

    void Initialize() override;
    bool isAllowedToAutoLogin() const override;
    void LogIn() override;
    void LogOut() override;
    void GetToken(std::function<void(const std::string&)> callback) override;

private:
    Contexts& _contexts;
    IIdentityProvider& _provider;
};

class AppleService final : public IAppleService {
public:
    AppleService(Contexts& contexts, IIdentityProvider& provider) : _contexts(contexts), _provider(provider) {}

    void Initialize() override;
    void SignInWithApple() override;
    void AttemptQuickLogin() override;
    void SignOut() override;
    std::string GetToken() const override;
    std::string GetUserNickname() const override;

private:
    void Answer(bool isSignedIn);

    Contexts& _contexts;
    IIdentityProvider& _provider;
};

}  // namespace game
