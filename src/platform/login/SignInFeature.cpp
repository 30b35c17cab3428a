#include "platform/login/SignInFeature.h"

#include "app/BuildSettings.h"
#include "app/ViewsLookup.h"
#include "app/start/BootstrapService.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "platform/login/LoginService.h"
#include "platform/plugins/GdprService.h"
#include "platform/plugins/IdentityServices.h"
#include "popups/PopupRequests.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {
namespace {

class SignInSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit SignInSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::GameState()}), _contexts(contexts) {}

private:
    bool Filter(GameFlowEntity&) override {
        return IsIn(_contexts.gameFlow(), GameState::SignIn) && !_contexts.gameFlow().isShowSignIn();
    }

    void Execute(const Entities&) override {
        ReplacePreloadedPercent(_contexts.gameFlow(), Graduate::SignIn);
        const bool isSilent = _contexts.plugins().bootstrapService()->SilentLoginEnabled;
        if (_contexts.plugins().gdprService()->isAccepted())
            SignIn(isSilent);
        else if (isSilent)
            OpenConsentPopup(_contexts);
        else
            LetThePlayerChoose();
    }

    void SignIn(bool isSilent) {
        static const Logger logger(typeid(SignInSystem));
        LoginService& logins = *_contexts.plugins().loginService();
        const std::optional<LoginType> preferred = logins.preferredLoginType();
        const std::vector<LoginType> active = logins.activeProfiles();
        logger.Warning("GET PreferredLoginType: {0}, ActiveProfiles: {1}", preferred ? ToText(*preferred) : "",
                       ToText(active));

        if (preferred == LoginType::Guest) return logins.InitiateLogin({LoginType::Guest});
        if (std::ranges::any_of(active, [](LoginType type) { return type != LoginType::Guest; }))
            return logins.InitiateLogin(active);
        if (preferred == LoginType::Facebook) {
            std::vector<LoginType> types{LoginType::Facebook, LoginType::Guest};
            if (BuildSettings::CurrentPlatform() == BuildPlatform::Android)
                types.push_back(LoginType::GoogleGameServices);
            logins.InitiateLogin(types);
            return logins.preferredLoginType({});
        }
        if (!isSilent) return LetThePlayerChoose();
        std::vector<LoginType> types{LoginType::Guest};
        if (_contexts.plugins().googleGameService()->isAllowedToAutoLogin())
            types.push_back(LoginType::GoogleGameServices);
        logins.InitiateLogin(types);
    }

    void LetThePlayerChoose() { _contexts.gameFlow().isShowSignIn(true); }

    Contexts& _contexts;
};

/// The decision waited for the player's consent.
class AcceptGdprInSilentLoginSystem final : public ecs::ReactiveSystem<PluginsEntity> {
public:
    explicit AcceptGdprInSilentLoginSystem(Contexts& contexts)
        : ReactiveSystem(contexts.plugins(), {PluginsMatcher::GdprAccepted()}), _contexts(contexts) {}

private:
    bool Filter(PluginsEntity& entity) override {
        return entity.isGdprAccepted() && IsIn(_contexts.gameFlow(), GameState::SignIn) &&
               _contexts.plugins().bootstrapService()->SilentLoginEnabled;
    }

    void Execute(const Entities&) override { _contexts.gameFlow().ReplaceGameState(GameState::SignIn); }

    Contexts& _contexts;
};

bool IsSignInClick(const InputEntity& entity) {
    return entity.hasInputEvent() && entity.inputEvent().ViewAlias == ViewsLookup::SignInViewName &&
           entity.inputEvent().EventType == InputEventType::PointerClick;
}

/// A choice that needs the player's consent first isn't forgotten.
class HoldPlayerChoiceSignInScreenSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit HoldPlayerChoiceSignInScreenSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::InputEvent()}), _contexts(contexts) {}

private:
    bool Filter(InputEntity& entity) override {
        return IsSignInClick(entity) && !_contexts.plugins().gdprService()->isAccepted();
    }

    void Execute(const Entities& entities) override {
        if (!IsLoginUnderWay(_contexts)) entities[0].isDontDestroy(true);
    }

    Contexts& _contexts;
};

/// Lets the held choice happen once more. Without consent the player comes back to it.
class HandleAcceptOfTermsPopupSystem final : public ecs::ReactiveSystem<PopupEntity> {
public:
    explicit HandleAcceptOfTermsPopupSystem(Contexts& contexts)
        : ReactiveSystem(contexts.popup(), {PopupMatcher::PopupRequest()}), _contexts(contexts) {}

private:
    bool Filter(PopupEntity& popup) override {
        if (!popup.hasPopupRequest() || popup.popupRequest().Show) return false;
        const PopupAlias alias = popup.popupRequest().Alias;
        return alias == PopupAlias::ConsentPopup || alias == PopupAlias::TermsAndServicePopup;
    }

    void Execute(const Entities&) override {
        const bool isAccepted = _contexts.plugins().gdprService()->isAccepted();
        if (!isAccepted && IsIn(_contexts.gameFlow(), GameState::SignIn)) _contexts.gameFlow().isShowSignIn(true);
        for (InputEntity& entity : _contexts.input().GetGroup(InputMatcher::InputEvent()).entities()) {
            if (!IsSignInClick(entity)) continue;
            const auto [viewAlias, viewId, elementAlias, eventType, data] = entity.inputEvent();
            if (isAccepted) entity.ReplaceInputEvent(viewAlias, viewId, elementAlias, eventType, data);
            return entity.isDontDestroy(false);
        }
    }

    Contexts& _contexts;
};

}  // namespace

SignInFeature::SignInFeature(Contexts& contexts) {
    Add<SignInSystem>(contexts);
    Add<AcceptGdprInSilentLoginSystem>(contexts);
    Add<HoldPlayerChoiceSignInScreenSystem>(contexts);
    Add<HandleAcceptOfTermsPopupSystem>(contexts);
}

bool IsLoginUnderWay(Contexts& contexts) {
    return contexts.plugins().GetGroup(PluginsMatcher::RequestProfileLogin()).count() > 0 ||
           contexts.gameFlow().isAlreadyInteractWithSignInScreen();
}

void OpenConsentPopup(Contexts& contexts) {
    const bool isTermsOnly =
        contexts.plugins().gdprService()->GetFbPermissionsPopupType() == FbPermissionsPopupType::ToS;
    OpenPopup(contexts.popup(), isTermsOnly ? PopupAlias::TermsAndServicePopup : PopupAlias::ConsentPopup);
}

}  // namespace game
