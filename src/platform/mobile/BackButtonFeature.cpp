#include "analytics/ads/PracticeVideoView.h"
#include "app/BuildSettings.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/ExtraModules.h"
#include "match/Turns.h"
#include "platform/store/PracticePurchaseView.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/ButtonInput.h"

namespace game {

static bool PressCloseButton(const PopupView& popup) {
    for (ButtonInput* button : popup.object().GetComponentsInChildren<ButtonInput>()) {
        if (!button->IsCloseBehaviour) continue;
        button->OnEvent(engine::EventKind::PointerClick, {});
        return true;
    }
    return false;
}

/// What the game itself puts before everything else stays.
static void ClosePopupInFront(PopupContext& popups) {
    for (const PopupLayer layer : {PopupLayer::Generic, PopupLayer::Top, PopupLayer::DefaultPopup, PopupLayer::Back})
        for (const PopupView* popup : engine::Stage::current().FindAll<PopupView>())
            if (popup->GetPopupLayer() == layer && IsShowingNow(popups, popup->GetPopupAlias()) &&
                PressCloseButton(*popup))
                return;
}

static void Leave(Contexts& contexts) {
    const auto click = [&](int view, int element) {
        contexts.input().CreateEntity().AddInputEvent(view, "", element, InputEventType::PointerClick, nullptr);
    };
    if (!contexts.gameFlow().hasGameState()) return;
    switch (contexts.gameFlow().gameState().State) {
        case GameState::Lobby:  // unless a board is just opening; a page is left with the browser
            if (!contexts.gameFlow().hasStartLevel() && BuildSettings::IsMobilePlatform())
                OpenPopup(contexts.popup(), PopupAlias::Exit);
            break;
        case GameState::Gameplay:
            if (MatchIs(contexts.gameplay(), MatchStatus::Started))
                click(ViewsLookup::InGameMenuViewName, ViewsLookup::InGameMenuView::Resign);
            break;
        case GameState::BlackJack:
            click(ViewsLookup::BlackJackScreenViewName, ViewsLookup::BlackJackScreenView::BackButton);
            break;
        case GameState::Challenge:
            click(ViewsLookup::ChallengeViewName, ViewsLookup::ChallengeView::BackToLobby);
            break;
        case GameState::TimedQuests:
            click(ViewsLookup::TimedQuestsScreenViewName, ViewsLookup::TimedQuestsScreenView::Close);
            break;
        case GameState::LuckyHeist: LeaveModule(contexts.gameFlow(), ExtraModule::LuckyHeist); break;
        case GameState::TreasurePortal: LeaveModule(contexts.gameFlow(), ExtraModule::TreasurePortal); break;
        default: break;
    }
}

/// The back key closes the popup in front. Without one it leads out of where the player is.
void BackButtonFeature(ecs::Feature& back, Contexts& contexts) {
    back.On("BackButtonSystem", contexts.input(), {InputMatcher::BackButton()}, [&] {
        if (PracticePurchaseView::AnswerOpen(false) || PracticeVideoView::LeaveOpen()) return;
        if (IsPlayerAsked(contexts.popup()))
            ClosePopupInFront(contexts.popup());
        else
            Leave(contexts);
    });
}

}  // namespace game
