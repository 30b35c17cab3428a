/*
 * Sees to it that popups get their views. A LoadPopupRequest marks a loading under way: a shown
 * popup without a view gets one on its entity, and it ends when a view with the same alias turns
 * up in the View context. Meanwhile the waiting popup is up, unless only hints or preloads are
 * loading. Some popups are also preloaded at the welcome and the first match, and closing one can
 * ask for views to be unloaded.
 */
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/View.h"
#include "ecs/Systems.h"
#include "gameflow/GameStates.h"
#include "popups/FtuePopup.h"
#include "popups/LoadedPopups.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/Logger.h"

namespace game {

/// What the games chest shows goes with it.
static constexpr PopupAlias popupsOfMiniGames[] = {MinigamesPopup::BigWin, MinigamesPopup::FreeSpins,
                                                   MinigamesPopup::ReuletteWinResult};

/// Hints load behind what they explain.
static bool IsWaitedFor(const PopupEntity& popup) {
    // An entity without a PopupRequest is a mere preload, so nobody is made to wait for it.
    return popup.hasPopupRequest() && !IsFtue(popup.popupRequest().Alias) && !IsTutorial(popup.popupRequest().Alias);
}

// A popup that was asked for stays and loses only its loading mark; that removal lets the waiting
// popup go and makes PopupFlowFeature look for what shows next. An entity that only preloaded has
// done its work and is destroyed.
static void EndLoading(PopupEntity& popup) {
    Log().Info("{0} has been loaded", popup.loadPopupRequest().TargetPopup);
    if (popup.hasPopupRequest())
        popup.RemoveLoadPopupRequest();
    else
        popup.isReadyToDestroy(true);
}

static void Preload(Contexts& contexts, std::initializer_list<PopupAlias> popups) {
    for (const PopupAlias alias : popups) PreloadPopup(contexts, alias);
}

/// Asks for the views of popups that are wanted, with the waiting popup meanwhile, and lets go of those that aren't.
void PopupLoadingFeature(ecs::Feature& loading, Contexts& contexts) {
    PopupContext& popups = contexts.popup();
    const auto requests = popups.GetGroup(PopupMatcher::LoadPopupRequest());

    loading.On("RemovePopupLoadingRequestSystem", contexts.view(), {ViewMatcher::LoadedPopup()},
               [=](const ViewEntity& loaded) {
                   const engine::Ref<PopupView> view = loaded.loadedPopup().View;
                   if (!view) return;
                   // Several entities can wait for the same alias, such as a preload and a
                   // request, so the search doesn't stop at the first.
                   for (PopupEntity& popup : requests.entities())
                       if (popup.loadPopupRequest().TargetPopup == view->GetPopupAlias()) EndLoading(popup);
               });
    // One that is closed needs no view: its loading may just have failed.
    loading.On("AddPopupLoadRequestSystem", popups, {PopupMatcher::PopupRequest()}, [&](PopupEntity& popup) {
        const PopupRequestComponent request = popup.popupRequest();
        if (request.Show && !popup.hasLoadPopupRequest() && !IsPopupLoaded(contexts, request.Alias))
            popup.AddLoadPopupRequest(request.Alias);
    });
    // Remembers that the waiting popup was put up here, so that the end of a silent preload
    // doesn't hide one that was shown for another reason.
    auto& isWaiting = loading.Keep<bool>();
    loading.On("ShowWaitingPopupAtPopupLoadingSystem", popups, {PopupMatcher::LoadPopupRequest()},
               [&](const PopupEntity& popup) {
                   if (!IsWaitedFor(popup)) return;
                   isWaiting = true;
                   ShowWaiting(popups, true);
               });
    // The group is captured by copy because it is a local of this function, while the handler runs
    // later.
    loading.On("HideWaitingPopupAtPopupLoadingSystem", popups, {ecs::Removed(PopupMatcher::LoadPopupRequest())},
               [&popups, &isWaiting, requests] {
                   // With two popups loading, the end of the first still finds the second in the
                   // group and changes nothing; the end of the second hides the waiting popup.
                   if (!isWaiting || std::ranges::any_of(requests.entities(), IsWaitedFor)) return;
                   isWaiting = false;
                   ShowWaiting(popups, false);
               });
    // New players need the hints soon after their welcome.
    loading.On("LoadWelcomePopupStartLoadFtueSystem", popups, {PopupMatcher::PopupRequest()}, [&](PopupEntity& popup) {
        if (popup.popupRequest().Show && popup.popupRequest().Alias == LobbyPopup::Welcome)
            Preload(contexts, {FtuePopup::FtueClickToRoll, FtuePopup::FtueSecondMove, FtuePopup::FtueOpponentsTurn,
                               FtuePopup::FtueFirstMove});
    });
    // Once, with the first match.
    auto& hasPlayed = loading.Keep<bool>();
    loading.On("LazyLoadGameplayPopups", contexts.gameFlow(), {GameFlowMatcher::GameState()}, [&] {
        if (hasPlayed || !IsIn(contexts.gameFlow(), GameState::Gameplay)) return;
        hasPlayed = true;
        Preload(contexts, {MatchPopup::LevelUp, MatchPopup::DiceSelect, MatchPopup::Resign, MatchPopup::EndGameYouWon,
                           MatchPopup::YouLost, MatchPopup::DoubleOrNothingDice});
    });
    // Runs for a closed request. The games chest releases its wins along with itself, whether or
    // not it is unloaded too.
    loading.On("UnloadUselessPopupsSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        const PopupRequestComponent& request = popup.popupRequest();
        if (request.Show) return;
        if (IsUnloadedWhenClosed(request.Alias)) popups.CreateEntity().AddUnloadPopupRequest(request.Alias);
        if (request.Alias == MinigamesPopup::MiniGames)
            for (const PopupAlias alias : popupsOfMiniGames) popups.CreateEntity().AddUnloadPopupRequest(alias);
    });
}

}  // namespace game
