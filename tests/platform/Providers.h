/*
 * Stands in for the Facebook, Google and Apple services in tests. The constructor puts all three
 * into the plugins context, and from then on the game's calls end here: each login or logout sets
 * flags in that context, and the tokens are fixed texts. Tests steer the outcome through the
 * public fields, such as isOpen and isSlow.
 */
#pragma once

#include "contexts/Plugins.h"
#include "multiplayer/social/Share.h"
#include "platform/plugins/IdentityServices.h"

namespace game {

/// Services of others that let everybody in, unless told otherwise.
struct Providers {
    // The context keeps the addresses of these members, so a Providers must stay where it is for
    // as long as the game may use the services.
    explicit Providers(PluginsContext& plugins) : facebook(plugins), google(plugins), apple(plugins) {
        plugins.ReplaceFacebookServiceHolder(&facebook);
        plugins.ReplaceGoogleGameServiceHolder(&google);
        plugins.ReplaceAppleServiceHolder(&apple);
    }

    class Facebook : public IFacebookService {
    public:
        explicit Facebook(PluginsContext& plugins) : _plugins(plugins) {}
        void Initialize() override { _plugins.isFacebookInitialized(true); }
        void LogIn() override {
            // Both flags are lowered first, so that a login that ends like the one before is still
            // seen as a change.
            _plugins.isFacebookLoggedIn(false);
            _plugins.isFacebookFailedToLogIn(false);
            (isOpen ? _plugins.isFacebookLoggedIn(true) : _plugins.isFacebookFailedToLogIn(true));
        }
        void LogOut() override { _plugins.isFacebookLoggedIn(false); }
        std::string GetToken() const override { return "f-token"; }
        void ShowFriendsInviteDialog(const std::string&, int) override {}
        void Post(const Share& share) override { posts.push_back(share); }

        // When false, LogIn() ends with the failed flag instead of the logged-in one.
        bool isOpen = true;
        std::vector<Share> posts;

    private:
        PluginsContext& _plugins;
    };

    class Google : public IGoogleGameService {
    public:
        explicit Google(PluginsContext& plugins) : _plugins(plugins) {}
        void Initialize() override { _plugins.isGoogleGameServicesInitialized(true); }
        // True until the first LogIn(). Tests set isFirstLogin to false to keep Google from
        // joining in by itself.
        bool isAllowedToAutoLogin() const override { return isFirstLogin; }
        void LogIn() override {
            isFirstLogin = false;
            // Down and up again, so that a repeated login is noticed too.
            _plugins.isGoogleGameServicesLoggedIn(false);
            _plugins.isGoogleGameServicesLoggedIn(true);
        }
        void LogOut() override { _plugins.isGoogleGameServicesLoggedIn(false); }
        void GetToken(std::function<void(const std::string&)> callback) override {
            if (!isSlow) return callback("g-token");
            // Only the latest callback is kept. The token arrives when a test calls waiting, and
            // never if it doesn't.
            waiting = std::move(callback);
        }

        bool isFirstLogin = true, isSlow = false;
        std::function<void(const std::string&)> waiting;

    private:
        PluginsContext& _plugins;
    };

    class Apple : public IAppleService {
    public:
        explicit Apple(PluginsContext& plugins) : _plugins(plugins) {}
        void Initialize() override { _plugins.isAppleInitialized(true); }
        void SignInWithApple() override {
            _plugins.isAppleLoggedIn(false);
            _plugins.isAppleLoggedIn(true);
        }
        // The quick way always succeeds here, exactly like the full sign-in.
        void AttemptQuickLogin() override { SignInWithApple(); }
        void SignOut() override { _plugins.isAppleLoggedIn(false); }
        std::string GetToken() const override { return "a-token"; }
        std::string GetUserNickname() const override { return "Ann"; }

    private:
        PluginsContext& _plugins;
    };

    Facebook facebook;
    Google google;
    Apple apple;
};

}  // namespace game
