/*
 * Reports what players do with the popups about revoking access and deleting an account. Several
 * questions share one popup, and so do one-button messages, so each row carries a condition that
 * looks at the popup's content. The conditions find the popup through FindPopup, whether the
 * moment brings it along or not.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Popup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "views/OneButtonPopupView.h"
#include "views/TwoButtonsPopupView.h"

namespace game {

/// The popup that a moment is about, or that has been touched.
static const PopupEntity* FindPopup(const Moment& moment, PopupAlias alias) {
    // May still be null when no such popup is found, so callers check before they read it.
    return moment.popup ? moment.popup : GetPopupEntity(moment.contexts.popup(), alias);
}

/// Questions all come in the same popup.
static void AddQuestion(ecs::Feature& events, Contexts& contexts, const std::string& name, TwoButtonsPopupType question,
                        const char* yes) {
    using namespace ViewsLookup;
    // The question is captured by value because the rows are used after AddQuestion has returned.
    // When the second revoke question opens, the rows of all four questions are asked, and only
    // those made with SecondRevokeConfirmation agree.
    const auto isIt = [question](const Moment& moment) {
        const PopupEntity* popup = FindPopup(moment, GamePopup::TwoButtonsPopup);
        return popup && popup->hasTwoButtonsPopup() && popup->twoButtonsPopup().PopupType == question;
    };
    AddEvents(events, contexts, name,
              {
                  {Opened(GamePopup::TwoButtonsPopup, isIt), "show"},
                  {Clicked(TwoButtonsPopupViewName, TwoButtonsPopupView::LeftButton, isIt), "click", yes},
                  {Clicked(TwoButtonsPopupViewName, TwoButtonsPopupView::RightButton, isIt), "click", "cancel"},
                  {Clicked(TwoButtonsPopupViewName, TwoButtonsPopupView::CloseButton, isIt), "click", "close"},
                  {Closed(GamePopup::TwoButtonsPopup, isIt), "close"},
              });
}

// This popup has no type to compare, so the title decides. The match is exact: if the text that is
// put into the popup changes, this must change with it.
static bool IsAccessRevoked(const Moment& moment) {
    const PopupEntity* popup = FindPopup(moment, GamePopup::OneButtonPopup);
    return popup && popup->hasTextsInPopup() && popup->textsInPopup().TitleText == "ACCESS REVOKED";
}

/// Questions before an account is deleted or cut off from another service.
void AccountBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    using enum TwoButtonsPopupType;
    AddQuestion(events, contexts, "revoke_access_1st_confirmation", FirstRevokeConfirmation, "revoke");
    AddQuestion(events, contexts, "revoke_access_2nd_confirmation", SecondRevokeConfirmation, "revoke");
    AddQuestion(events, contexts, "delete_account_1st_confirmation", FirstDeleteAccountConfirmation, "delete");
    AddQuestion(events, contexts, "delete_account_2nd_confirmation", SecondDeleteAccountConfirmation, "delete");
    AddEvents(events, contexts, "access_revoked",
              {
                  {Opened(GamePopup::OneButtonPopup, IsAccessRevoked), "show"},
                  {Clicked(OneButtonPopupViewName, OneButtonPopupView::CloseButton, IsAccessRevoked), "click", "close"},
                  {Closed(GamePopup::OneButtonPopup, IsAccessRevoked), "close"},
              });
}

}  // namespace game
