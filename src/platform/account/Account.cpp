/*
 * Lets the player withdraw the game's access to Facebook or ask for the account to be deleted,
 * each behind two questions. Revoking goes over the network: a waiting sign covers the request,
 * and the logout from Facebook is tied to the message of success. Deleting sends no request from
 * here; it queues the opening of a page whose address comes from the config. The two Can functions
 * tell callers whether either offer makes sense, and the actions don't check that themselves.
 */
#include "platform/account/Account.h"

#include "backend/http/IRequestManager.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/Settings.h"
#include "backend/requests/RevokePermissionsRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Popup.h"
#include "gameinfo/FeatureSwitches.h"
#include "platform/login/LoginService.h"
#include "popups/Bubbles.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "popups/Questions.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

// While a popup with two buttons is showing or pending, the call does nothing and act is dropped,
// so a double tap can't stack a second chain of questions.
static void AskTwice(PopupContext& popups, const TwoButtonsPopupComponent& first,
                     const TwoButtonsPopupComponent& second, std::function<void()> act) {
    if (!IsShowingNowOrPending(popups, GamePopup::TwoButtonsPopup))
        AskPlayer(popups, first, [&popups, second, act = std::move(act)] { AskPlayer(popups, second, act); });
}

// The callbacks run after this function has returned, so fail, a local, is copied into both of
// them. What they hold by reference belongs to contexts, which must outlive the request.
static void SendRevocation(Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    const auto fail = [&popups](const std::string& message) {
        Log().Error("Revoke request error: {0}", message);
        ShowWaiting(popups, false);
        ShowInfoBubble(popups, "Revoke request error! \n Please try again later.");
    };
    const auto onAnswer = [&, fail](const Request<RevokePermissionsRequest>& answered) {
        // A refusal is an answer too: it arrives here and not in the exception handler, so it has
        // to be passed to fail by hand.
        if (answered.isRefused())
            return fail(Format("Status: {0}, Code: {1}", answered.Status.Status, answered.Status.Code));
        ShowWaiting(popups, false);
        // LogOut is handed over together with the message of success, so a refused or missing
        // answer leaves the Facebook login as it was.
        TellPlayer(popups,
                   {.ButtonText = "CLOSE",
                    .BodyText = "As requested, we have revoked access from your Facebook account. \nYour progress has "
                                "been saved.",
                    .TitleText = "ACCESS REVOKED"},
                   [&] { contexts.plugins().loginService()->LogOut(LoginType::Facebook, true); });
    };
    // Goes up before the request is sent, because either callback takes it down again.
    ShowWaiting(popups, true, {}, "Your request is in progress!");
    contexts.dI()
        .requestManager()
        ->Send(RevokePermissionsRequest())
        .Timeout(SecondsToWait)(onAnswer, [fail](std::exception_ptr failure) { fail(engine::WhatOf(failure)); })
        .Forget();
}

void RevokeAccess(Contexts& contexts) {
    AskTwice(contexts.popup(),
             {.PopupType = TwoButtonsPopupType::FirstRevokeConfirmation,
              .HeaderText = "REVOKE ACCESS",
              .ContentText = "Do you want to revoke access from your facebook account?",
              .LeftButtonText = "REVOKE",
              .RightButtonText = "CANCEL"},
             {.PopupType = TwoButtonsPopupType::SecondRevokeConfirmation,
              .HeaderText = "REVOKE ACCESS",
              .ContentText = "Are you sure you want to revoke access from Facebook?",
              .LeftButtonText = "REVOKE",
              .RightButtonText = "CANCEL"},
             [&] { SendRevocation(contexts); });
}

// Both the config and its Settings may be null, so each is checked before the address is read.
static std::string PageForDeleting(GameInfoContext& gameInfo) {
    const ConfigSignature* config = FindConfig(gameInfo);
    return config && config->Settings ? config->Settings->DeleteAccountUrl : "";
}

// The address is looked up when the page is about to open, not when the first question is put, so
// a config that has changed in between counts.
void DeleteAccount(Contexts& contexts) {
    AskTwice(contexts.popup(),
             {.PopupType = TwoButtonsPopupType::FirstDeleteAccountConfirmation,
              .HeaderText = "DELETE ACCOUNT",
              .ContentText = "Are you sure you would like to delete your account? \n Doing so will delete your "
                             "progress. \n (The full deletion process may take up to 30 days)",
              .LeftButtonText = "DELETE",
              .RightButtonText = "CANCEL"},
             {.PopupType = TwoButtonsPopupType::SecondDeleteAccountConfirmation,
              .HeaderText = "ARE YOU POSITIVE?",
              .ContentText = "All your game progression and coin balance will be lost! \n This action cannot be "
                             "undone. \n (The full deletion process may take up to 30 days)",
              .LeftButtonText = "DELETE",
              .RightButtonText = "CANCEL"},
             [&] { contexts.input().CreateEntity().AddApplicationOpenUrl(PageForDeleting(contexts.gameInfo())); });
}

// With the feature switched off the login service isn't even consulted.
bool CanRevokeAccess(Contexts& contexts) {
    return IsRevokeAccessFeatureOn(contexts.gameInfo()) &&
           contexts.plugins().loginService()->HasProfile(LoginType::Facebook);
}

bool CanDeleteAccount(Contexts& contexts) {
    return IsDeleteAccountFeatureOn(contexts.gameInfo()) && !PageForDeleting(contexts.gameInfo()).empty();
}

}  // namespace game
