#include "analytics/ads/PracticeVideoView.h"
#include "app/BuildSettings.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "match/Turns.h"
#include "platform/identity/PracticePeopleView.h"
#include "platform/store/PracticePurchaseView.h"
#include "popups/ChallengePopup.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "popups/views/PopupView.h"
#include "ui/input/BackKey.h"
#include "views/BlackJackScreenView.h"
#include "views/ChallengeView.h"
#include "views/InGameMenuView.h"
#include "views/TimedQuestsScreenView.h"

namespace game {

/// What comes from shops and the like stands above the whole game.
template <class TSheet>
static bool CloseSheet() {
    const auto sheets = engine::Stage::current().FindAll<TSheet>();
    for (const TSheet* sheet : sheets) sheet->object().template GetComponentInChildren<BackKey>()->Press();
    return !sheets.empty();
}

static bool CloseSheets() {
    return CloseSheet<PracticePurchaseView>() || CloseSheet<PracticeVideoView>() || CloseSheet<PracticePeopleView>();
}

/// Nothing moves behind a message that must be answered first, nor while the player waits for the server.
static void ClosePopupInFront(PopupContext& popups) {
    for (const PopupLayer layer :
         {PopupLayer::Generic, PopupLayer::Higher, PopupLayer::Top, PopupLayer::DefaultPopup, PopupLayer::Back})
        for (const PopupView* popup : engine::Stage::current().FindAll<PopupView>()) {
            const PopupAlias alias = popup->GetPopupAlias();
            if (popup->GetPopupLayer() != layer || !IsShowingNow(popups, alias) || IsNews(alias)) continue;
            if (layer == PopupLayer::Higher || alias == GamePopup::Waiting) return;
            if (auto* key = popup->object().GetComponentInChildren<BackKey>()) return key->Press();
        }
}

/// The last one is in front: that of an explanation or a prize, or else the way out.
static void PressBackKeyIn(const char* scene) {
    const engine::SceneObject* found = engine::Stage::current().Find(scene);
    if (!found) return;
    const auto keys = found->GetComponentsInChildren<BackKey>();
    if (!keys.empty()) keys.back()->Press();
}

/// Labels beside a portrait or a gift have no button of their own.
static bool CloseLabel(PopupContext& popups) {
    return ClosePopup(popups, MatchPopup::PlayerStatsWidget) || ClosePopup(popups, MatchPopup::OpponentStatsWidget) ||
           ClosePopup(popups, ChallengePopup::ChallengeTooltip);
}

static void Leave(Contexts& contexts) {
    const auto click = [&](int view, int element) {
        contexts.input().CreateEntity().AddInputEvent(view, "", element, InputEventType::PointerClick, nullptr);
    };
    if (!contexts.gameFlow().hasGameState()) return;
    switch (contexts.gameFlow().gameState().State) {
        case GameState::Lobby:  // unless a board is just opening; a page is left with the browser
            if (!contexts.gameFlow().hasStartLevel() && BuildSettings::IsMobilePlatform())
                OpenPopup(contexts.popup(), LobbyPopup::Exit);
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
        case GameState::LuckyHeist: PressBackKeyIn("LuckyHeist"); break;
        case GameState::TreasurePortal: PressBackKeyIn("TreasurePortal"); break;
        default: break;
    }
}

/// The back key closes the popup in front. Without one it leads out of where the player is.
void BackButtonFeature(ecs::Feature& back, Contexts& contexts) {
    back.On("BackButtonSystem", contexts.input(), {InputMatcher::BackButton()}, [&] {
        if (CloseSheets() || CloseLabel(contexts.popup())) return;
        if (IsPlayerAsked(contexts.popup()))
            ClosePopupInFront(contexts.popup());
        else
            Leave(contexts);
    });
    // A sheet would hide a question that has to be answered in time.
    back.On("CloseSheetsBeforeUrgentPopupSystem", contexts.popup(), {PopupMatcher::PopupShowing()},
            [](const PopupEntity& popup) {
                if (popup.hasPopupRequest() && IsUrgent(popup.popupRequest().Alias)) CloseSheets();
            });
}

}  // namespace game
