#include <set>

#include "app/EntityExtentions.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "economy/store/OpenCoinsStore.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "match/MatchLevel.h"
#include "popups/BriefPopups.h"
#include "popups/EconomyPopup.h"
#include "popups/GamePopup.h"
#include "popups/LoadedPopups.h"
#include "popups/MatchPopup.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "popups/ProgressionPopup.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "util/Logger.h"

namespace game {

template <class TCondition>
static bool IsAnyMoving(Contexts& contexts, TCondition condition) {
    return std::ranges::any_of(contexts.input().GetGroup(InputMatcher::UiPopupPlayAnimation()).entities(),
                               [&](const InputEntity& notice) { return condition(notice.uiPopupPlayAnimation()); });
}

template <class TCondition>
static bool IsAnyShowing(Contexts& contexts, TCondition condition) {
    return std::ranges::any_of(contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities(),
                               [&](const PopupEntity& popup) { return popup.isPopupShowing() && condition(popup); });
}

static bool IsLoaded(Contexts& contexts, const PopupEntity& popup) {
    return IsPopupLoaded(contexts, popup.popupRequest().Alias);
}

/// The result of a match and the games chest do. Everything else has the player to itself.
static bool LeavesRoomForNews(PopupAlias alias) {
    return IsNews(alias) || AreEquals(alias, {MatchPopup::EndGameYouWon, MatchPopup::YouLost, MinigamesPopup::MiniGames,
                                              GamePopup::Waiting});
}

/// At the table only beside the result. That waits for a prize, which is told beside the board.
static bool MustWaitForResult(Contexts& contexts, PopupAlias news) {
    return IsIn(contexts.gameFlow(), GameState::Gameplay) &&
           !IsShowingNow(contexts.popup(), {MatchPopup::EndGameYouWon, MatchPopup::YouLost}) &&
           !(news == ProgressionPopup::AchievementProgress &&
             IsIn(contexts.gameplay(), EndMatchState::ShowAchievedItem));
}

/// Not while a popup or a bubble in the same place tells something else.
static bool HasTimeFor(Contexts& contexts, PopupAlias news) {
    if (MustWaitForResult(contexts, news)) return false;
    const auto isInTheWay = [](const PopupEntity& popup) {
        return popup.popupRequest().Show && !LeavesRoomForNews(popup.popupRequest().Alias);
    };
    const auto isInTheirPlace = [](const BubbleViewBase* bubble) {
        return bubble->Alias() == BubbleAlias::InfoMessage || bubble->Alias() == BubbleAlias::XpBar;
    };
    return std::ranges::none_of(contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities(), isInTheWay) &&
           std::ranges::none_of(engine::Stage::current().FindAll<BubbleViewBase>(), isInTheirPlace);
}

/// What the lobby has to show by itself comes before news, and so does the next match.
static bool CanTell(Contexts& contexts, PopupAlias news) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    return HasTimeFor(contexts, news) && !gameFlow.hasRestartMatching() &&
           (!IsIn(gameFlow, GameState::Lobby) || IsLobbyQuiet(gameFlow));
}

static bool IsReady(Contexts& contexts, const PopupEntity& popup) {
    const PopupAlias alias = popup.popupRequest().Alias;
    return IsLoaded(contexts, popup) && (!IsNews(alias) || CanTell(contexts, alias));
}

static bool IsTaken(Contexts& contexts, PopupLayer layer) {
    return IsAnyMoving(contexts, [&](const auto& animation) { return animation.Layer == layer; }) ||
           IsAnyShowing(contexts, [&](const PopupEntity& popup) {
               return GetOverridedPopupOrderInfo(popup).PopupLayer == layer && IsLoaded(contexts, popup);
           });
}

/// On any layer.
static bool IsOnScreen(Contexts& contexts, PopupAlias alias) {
    return IsAnyMoving(contexts, [&](const auto& animation) { return animation.Alias == alias; }) ||
           IsAnyShowing(contexts, [&](const PopupEntity& popup) { return popup.popupRequest().Alias == alias; });
}

/// There is one.
static PopupEntity& NextOf(Contexts& contexts, PopupLayer layer) {
    const auto rank = [](const PopupEntity& popup) {
        return std::pair(IsUrgent(popup.popupRequest().Alias), GetOverridedPopupOrderInfo(popup).Priority);
    };
    PopupEntity* next = nullptr;
    for (PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (GetOverridedPopupOrderInfo(popup).PopupLayer == layer && IsReady(contexts, popup) &&
            (!next || rank(popup) > rank(*next)))
            next = &popup;
    return *next;
}

/// As if the player had closed what shows there.
static void MakeWay(Contexts& contexts, const PopupEntity& urgent) {
    const PopupLayer layer = GetOverridedPopupOrderInfo(urgent).PopupLayer;
    for (const PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (&popup != &urgent && popup.isPopupShowing() && popup.popupRequest().Show &&
            GetOverridedPopupOrderInfo(popup).PopupLayer == layer)
            CloseByButton(contexts.popup(), popup.popupRequest().Alias);
}

/// Chooses what shows next wherever a layer is free.
static void ShowNext(Contexts& contexts) {
    std::set<PopupLayer> layers;
    for (const PopupEntity& request : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities()) {
        const PopupLayer layer = GetOverridedPopupOrderInfo(request).PopupLayer;
        if (!IsReady(contexts, request) || !layers.insert(layer).second) continue;
        PopupEntity& next = NextOf(contexts, layer);
        if (next.popupRequest().Show && IsUrgent(next.popupRequest().Alias)) MakeWay(contexts, next);
        if (IsTaken(contexts, layer)) continue;
        // Closed before its turn came: its end starts the next pass.
        if (!next.popupRequest().Show) return;
        const PopupAlias alias = next.popupRequest().Alias;
        if (IsOnScreen(contexts, alias)) continue;
        next.isPopupShowing(true);
        Log().Debug("Popup '{0}' shows on layer {1}", alias, layer);
    }
}

/// Popups that aren't on the screen are closed at once; the others when their animation ends.
static void TellClosed(Contexts& contexts, const PopupEntity& popup) {
    const PopupOrderInfo order = GetOverridedPopupOrderInfo(popup);
    if (IsAnyMoving(contexts, [&](const auto& animation) {
            return animation.Alias == order.PopupAlias && animation.Layer == order.PopupLayer;
        }))
        return;
    CleanupEntity& notice = contexts.cleanup().CreateEntity();
    notice.isCleanupMarker(true);
    notice.AddUiPopupPlayAnimation(order.PopupAlias, order.PopupLayer);
}

/// Brings back what a purchase has interrupted.
static void Reopen(Contexts& contexts, PopupAlias alias) {
    Log().Debug("ReopenPopupSystem.Execute: {0}", alias);
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (alias == EconomyPopup::Store && !IsShowingNowOrPending(contexts.popup(), MinigamesPopup::MinigamesUnlock) &&
        !IsShowingNowOrPending(contexts.popup(), ProgressionPopup::QuestsPopup))
        OpenCoinsStore(contexts, gameInfo.coinsStoreSource().Source);
}

/// As if the player had closed it at once; one that was to be loaded early is as good as loaded. Nobody waits in vain.
static void GiveUp(PopupEntity& popup, PopupAlias alias) {
    if (!popup.hasPopupRequest()) return popup.isReadyToDestroy(true);
    popup.RemoveLoadPopupRequest();
    popup.isPopupClosedByCloseButtonClick(true);
    ReplacePopupRequest(popup, alias, false);
}

static void Remove(Contexts& contexts, PopupEntity& popup) {
    const PopupAlias alias = popup.popupRequest().Alias;
    UpdatePopupView(contexts, popup);
    if (popup.hasLoadPopupRequest()) popup.RemoveLoadPopupRequest();
    if (alias != GamePopup::Waiting) contexts.popup().ReplacePrevPopup(alias);
    Log().Debug("PopupRemoveSystem.Execute: Popup {0} removed!", alias);
    popup.isReadyToDestroy(true);
}

/// News wait until the player has time for them, and end with it.
static void TellNews(Contexts& contexts) {
    for (const PopupEntity& popup : contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities()) {
        const auto [alias, show] = popup.popupRequest();
        if (!show || !IsNews(alias)) continue;
        if (!popup.isPopupShowing())
            ShowNext(contexts);
        else if (!HasTimeFor(contexts, alias))
            ClosePopup(contexts.popup(), alias);
    }
}

/// The queue. Each layer shows one popup at a time, of those that wait the one of the highest priority. A popup is
/// chosen in one frame and its view hears of it in the next. A closed one is destroyed by the second clean-up after its
/// close; then, and when its view has gone from the screen, its layer takes the next.
void PopupFlowFeature(ecs::Feature& flow, Contexts& contexts) {
    PopupContext& popups = contexts.popup();

    flow.On("PopupEventSystem", popups, {PopupMatcher::PopupShowing()}, [&](PopupEntity& popup) {
        if (popup.hasPopupRequest()) UpdatePopupView(contexts, popup);
    });
    flow.On("PopupNotifyUiPlayAnimationSystem", popups, {PopupMatcher::PopupRequest()}, [&](PopupEntity& popup) {
        if (!popup.popupRequest().Show) TellClosed(contexts, popup);
    });
    flow.On("PopupAddWhenAnimEndsSystem", contexts.input(), {ecs::Removed(InputMatcher::UiPopupPlayAnimation())},
            [&] { ShowNext(contexts); });
    flow.On("PopupAddAtPopupRequestSystem", popups,
            {ecs::AddedOrRemoved(PopupMatcher::PopupRequest()), ecs::Removed(PopupMatcher::LoadPopupRequest())},
            [&] { ShowNext(contexts); });
    flow.EachFrame("TellNewsSystem", [&] { TellNews(contexts); });
    flow.On("ReopenPopupSystem", popups, {PopupMatcher::ReopenPopup()}, [&](PopupEntity& entity) {
        Reopen(contexts, entity.reopenPopup().PopupAlias);
        entity.isReadyToDestroy(true);
    });
    ClosePopupAfter(flow, "GenericPopupTimerCompletedSystem", contexts, GamePopup::Generic, 1);
    flow.On("ProcessPopupUpdatingSystem", popups, {PopupMatcher::PopupUpdated()}, [&](PopupEntity& popup) {
        // The view of one that waits hears everything when it shows.
        if (popup.isPopupShowing() && popup.hasPopupRequest()) UpdatePopupView(contexts, popup);
        popup.isPopupUpdated(false);
    });
    flow.On("PopupLoadingAssetError", contexts.gameResources(), {GameResourcesMatcher::LoadAssetError()},
            [&](GameResourcesEntity& error) {
                if (error.loadAssetError().AssetType != LoadableAssetType::AssetBundle) return;
                const PopupAlias alias = ToEnum(error.loadAssetError().Name, GamePopup::Any);
                for (PopupEntity& popup : popups.GetGroup(PopupMatcher::LoadPopupRequest()).entities())
                    if (popup.loadPopupRequest().TargetPopup == alias) GiveUp(popup, alias);
            });
    // A store that the player has closed doesn't come back after a purchase.
    flow.On("RemovePrevPopupWhenStoreCloseSystem", popups, {PopupMatcher::ReadyToDestroy()}, [&](PopupEntity& popup) {
        if (popup.hasPopupRequest() && popup.popupRequest().Alias == EconomyPopup::Store &&
            popup.isPopupClosedByCloseButtonClick() && popups.hasPrevPopup())
            popups.ReplacePrevPopup(GamePopup::Any);
    });
    flow.On("PopupRemoveSystem", popups, {PopupMatcher::PopupRequest()}, [&](PopupEntity& popup) {
        if (!popup.popupRequest().Show) Remove(contexts, popup);
    });
    auto& removed = flow.Keep<std::vector<ecs::WeakEntity>>();
    flow.AtFrameEnd("CleanupRemovedPopupsSystem", [&] {
        for (const ecs::WeakEntity& popup : std::exchange(removed, {}))
            if (popup.get()) DestroyAndNotifyCleanup(static_cast<PopupEntity&>(*popup.get()));
        for (PopupEntity& popup : popups.GetGroup(PopupMatcher::ReadyToDestroy()).entities())
            removed.emplace_back(popup);
    });
}

}  // namespace game
