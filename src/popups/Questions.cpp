/*
 * Puts up popups with one or two buttons and runs the asker's action when a button is tapped. The
 * texts and the actions travel on the popup entity, and the click rules at the end find that
 * entity again by its alias. An answer closes the popup first and then runs the action.
 */
#include "popups/Questions.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/OneButtonPopupView.h"
#include "views/TwoButtonsPopupView.h"

namespace game {

// Creates the entity directly and not through OpenPopup, which refuses a second one with the same
// alias. Several messages can therefore wait together.
PopupEntity& TellPlayer(PopupContext& popups, const TextsInPopupComponent& texts, std::function<void()> onButton) {
    PopupEntity& popup = popups.CreateEntity();
    popup.Put(texts);
    popup.AddButtonActions(std::move(onButton), nullptr);
    // The request comes last, so that whoever reacts to it finds the texts and actions in place.
    ReplacePopupRequest(popup, GamePopup::OneButtonPopup, true);
    return popup;
}

PopupEntity& AskPlayer(PopupContext& popups, const TwoButtonsPopupComponent& question, std::function<void()> onLeft,
                       std::function<void()> onRight) {
    PopupEntity& popup = popups.CreateEntity();
    popup.Put(question);
    popup.AddButtonActions(std::move(onLeft), std::move(onRight));
    ReplacePopupRequest(popup, GamePopup::TwoButtonsPopup, true);
    return popup;
}

/// Only the first tap counts. The popup is on its way out before the next one is asked for.
static void Answer(PopupContext& popups, PopupAlias alias, std::function<void()> ButtonActionsComponent::*button) {
    PopupEntity* popup = GetPopupShowingEntity(popups, alias);
    // After the first tap Show is false, so another tap on the same popup ends here.
    if (!popup || !popup->popupRequest().Show || !popup->hasButtonActions()) return;
    // A copy, since it must outlast any change to the entity that closing brings.
    const std::function<void()> act = popup->buttonActions().*button;
    ReplacePopupRequest(*popup, alias, false);
    // An asker may leave an action out; the button then just closes the popup.
    if (act) act();
}

static const ViewInput oneButton(ViewsLookup::OneButtonPopupViewName, [](Contexts& contexts,
                                                                         HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::OneButtonPopupView::CloseButton,
               [&] { Answer(contexts.popup(), GamePopup::OneButtonPopup, &ButtonActionsComponent::Left); });
});

static const ViewInput twoButtons(ViewsLookup::TwoButtonsPopupViewName, [](Contexts& contexts,
                                                                           HandleViewInputSystem& on) {
    using namespace ViewsLookup::TwoButtonsPopupView;
    on.OnClick(LeftButton,
               [&] { Answer(contexts.popup(), GamePopup::TwoButtonsPopup, &ButtonActionsComponent::Left); });
    // Closing without a choice runs the right action, so a step that can't be undone belongs on
    // the left.
    for (const int element : {RightButton, CloseButton})
        on.OnClick(element,
                   [&] { Answer(contexts.popup(), GamePopup::TwoButtonsPopup, &ButtonActionsComponent::Right); });
});

}  // namespace game
