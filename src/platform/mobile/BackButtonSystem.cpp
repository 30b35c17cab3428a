/*
 * Spends each press of the back key on one of two things: while any popup is showing, on the
 * popups, otherwise on the way out of the current game state. Popups are closed through their own
 * close button, and most states are left by a click event put into the input context, so both take
 * the same route as a player's finger. Only the lobby differs, as it opens a popup that asks
 * first.
 */
#include "platform/mobile/BackButtonSystem.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "match/Turns.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/ButtonInput.h"

namespace game {

BackButtonSystem::BackButtonSystem(Contexts& contexts)
    : ReactiveSystem(contexts.input(), {InputMatcher::BackButton()}), _contexts(contexts) {}

void BackButtonSystem::Execute(const Entities&) {
    if (IsShowingNow(_contexts.popup(), PopupAlias::Any))
        ClosePopupInFront();
    else
        Leave();
}

static bool PressCloseButton(const PopupView& popup) {
    // Only the first button marked as closing is clicked. The result tells the caller whether to
    // go on searching.
    for (ButtonInput* button : popup.object().GetComponentsInChildren<ButtonInput>()) {
        if (!button->IsCloseBehaviour) continue;
        button->OnEvent(engine::EventKind::PointerClick, {});
        return true;
    }
    return false;
}

/// What the game itself puts before everything else stays.
void BackButtonSystem::ClosePopupInFront() {
    // The order of this list decides who is in front, not the order in the scene. A popup without
    // a close button is passed over; if none has one, the press is lost, since Leave isn't tried.
    for (const PopupLayer layer : {PopupLayer::Generic, PopupLayer::Top, PopupLayer::DefaultPopup, PopupLayer::Back})
        for (const PopupView* popup : engine::Stage::current().FindAll<PopupView>())
            if (popup->GetPopupLayer() == layer && IsShowingNow(_contexts.popup(), popup->GetPopupAlias()) &&
                PressCloseButton(*popup))
                return;
}

void BackButtonSystem::Leave() {
    if (!_contexts.gameFlow().hasGameState()) return;
    switch (_contexts.gameFlow().gameState().State) {
        case GameState::Lobby:  // unless a board is just opening
            if (!_contexts.gameFlow().hasStartLevel()) OpenPopup(_contexts.popup(), PopupAlias::Exit, *this);
            break;
        case GameState::Gameplay:
            // Before the match has started and after it has ended, the key does nothing.
            if (MatchIs(_contexts.gameplay(), MatchStatus::Started))
                Click(ViewsLookup::InGameMenuViewName, ViewsLookup::InGameMenuView::Resign);
            break;
        case GameState::BlackJack:
            Click(ViewsLookup::BlackJackScreenViewName, ViewsLookup::BlackJackScreenView::BackButton);
            break;
        case GameState::Challenge:
            Click(ViewsLookup::ChallengeViewName, ViewsLookup::ChallengeView::BackToLobby);
            break;
        default: break;
    }
}

void BackButtonSystem::Click(int view, int element) {
    _contexts.input().CreateEntity().AddInputEvent(view, "", element, InputEventType::PointerClick, nullptr);
}

}  // namespace game
