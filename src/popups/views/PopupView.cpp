/*
 * Turns a popup's request into the state of its view. Updated notes the layer first and then calls
 * PopupUpdated, which derived views extend. Blocking the buttons spans two calls, with
 * _buttonInputState holding what each button was in between.
 */
#include "popups/views/PopupView.h"

#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "ui/input/ButtonInput.h"

namespace game {

const engine::ComponentClass PopupView::type =
    engine::Describe<PopupView>("PopupView", {}, {{"End", &PopupView::End}}, &ReactiveViewBase::type);

void PopupView::Updated(const PopupRequestComponent& request, PopupEntity& popup) {
    _popupLayer = GetOverridedPopupOrderInfo(popup).PopupLayer;
    PopupUpdated(request, popup);
}

void PopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity&) {
    engine::Animator* animator = object().GetComponent<engine::Animator>();
    // With an animator, a request to hide leaves the object active, so that the hiding animation
    // can still play. Without one the object is simply switched both ways.
    if (request.Show || !animator) object().SetActive(request.Show);
    if (animator) animator->SetBool("Show", request.Show);
}

void PopupView::End() { ClosePopup(C().popup(), GetPopupAlias(), *this); }

void PopupView::SetInteractAvailability(bool canInteract) {
    // Recorded only while the list is empty: a second block in a row would otherwise take the
    // blocked state for the original one.
    if (!canInteract && _buttonInputState.empty())
        for (ButtonInput* button : object().GetComponentsInChildren<ButtonInput>(true))
            _buttonInputState.emplace_back(
                button, button->TempInteractableValueForBlockEverythingFeature.value_or(button->Interactable));
    for (const auto& [button, wasInteractable] : _buttonInputState) {
        if (!button) continue;
        // The view may have switched it on meanwhile.
        button->SetInteractable(canInteract && (wasInteractable || button->Interactable));
        button->TempInteractableValueForBlockEverythingFeature.reset();
    }
    if (canInteract) _buttonInputState.clear();
}

}  // namespace game
