/*
 * Opens, closes and looks up popups by means of entities that carry a PopupRequest with an alias
 * and a Show flag. Opening creates such an entity, and closing sets Show to false and leaves the
 * entity in place. A separate PopupShowing mark tells what is on the screen, so a popup that waits
 * has Show without the mark, and one that is going has the mark without Show. The lookups by alias
 * go through one ranking that settles which entity counts when several match. The last functions
 * attach handlers to the notices of opening and closing.
 */
#include "popups/PopupRequests.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "popups/GamePopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupTable.h"
#include "util/Logger.h"

namespace game {

static ecs::GroupOf<PopupEntity> AllRequests(PopupContext& popups) {
    return popups.GetGroup(PopupMatcher::PopupRequest());
}

PopupEntity* OpenPopup(PopupContext& popups, PopupAlias alias, const Caller& caller,
                       std::optional<PopupLayer> overridePopupLayer) {
    // A popup that is on its way out doesn't stand in the way. A second entity with the same alias
    // is then created beside it, which is why the lookups have to rank.
    if (IsShowingNowOrPending(popups, alias)) return nullptr;
    PopupEntity& popup = popups.CreateEntity();
    ReplacePopupRequest(popup, alias, true, caller);
    if (overridePopupLayer) popup.AddPopupOverrideLayer(*overridePopupLayer);
    return &popup;
}

bool ClosePopup(PopupContext& popups, PopupAlias alias, const Caller& caller, bool isClosedByCloseButtonClick) {
    if (!IsShowingNowOrPending(popups, alias)) return false;
    // The check above uses the same lookup, so there is an entity here and it has Show set.
    PopupEntity& popup = *GetPopupEntity(popups, alias);
    popup.isPopupClosedByCloseButtonClick(isClosedByCloseButtonClick);
    // The alias is taken from the entity since the argument may be Any, which must not end up in
    // the request.
    ReplacePopupRequest(popup, popup.popupRequest().Alias, false, caller);
    return true;
}

void KillAllPopups(PopupContext& popups) {
    for (PopupEntity& popup : AllRequests(popups).entities()) {
        const PopupAlias alias = popup.popupRequest().Alias;
        if (IsFtue(alias)) continue;
        // A popup on the screen is asked to go, so that it can close in the usual way. One that
        // isn't there has nothing to close, and its entity is destroyed at once.
        if (popup.isPopupShowing())
            ReplacePopupRequest(popup, alias, false, Caller(popups, "KillAllPopups"));
        else
            popup.Destroy();
    }
}

// Writes the whole request anew, so pass the popup's own alias when only Show is to change.
// Opening and closing both come through here, which leaves a log line with the caller for each
// change.
void ReplacePopupRequest(PopupEntity& popup, PopupAlias alias, bool show, const Caller& caller) {
    static const Logger logger(typeid(PopupEntity));
    logger.Debug("ReplacePopupRequest: {0}; Alias: '{1}', Show: {2}", caller.toString(), alias, show);
    popup.ReplacePopupRequest(alias, show);
}

static PopupEntity* FindBest(const ecs::GroupOf<PopupEntity>& requests, PopupAlias alias) {
    // The rank is 0 for a popup that is going, 1 for one that waits and 2 for one that shows and
    // is to stay. A popup still on the screen with Show false gets 0 * (1 + 1) = 0, so a new
    // request for the same alias goes before it.
    const auto rank = [](const PopupEntity& popup) { return popup.popupRequest().Show * (1 + popup.isPopupShowing()); };
    PopupEntity* best = nullptr;
    // A later entity wins only with a higher rank, so the first one is kept on a tie: of the ranks
    // 0, 1, 2, 2 the third entity is returned. The result is null if nothing matches.
    for (PopupEntity& popup : requests.entities())
        if ((alias == GamePopup::Any || popup.popupRequest().Alias == alias) && (!best || rank(popup) > rank(*best)))
            best = &popup;
    return best;
}

PopupEntity* GetPopupEntity(PopupContext& popups, PopupAlias alias) { return FindBest(AllRequests(popups), alias); }

// The popup returned may already be closing, as the group asks for a request but not for Show.
// Callers that need one that stays must look at Show too.
PopupEntity* GetPopupShowingEntity(PopupContext& popups, PopupAlias alias) {
    static const auto isShowing = PopupMatcher::AllOf({PopupMatcher::PopupRequest(), PopupMatcher::PopupShowing()});
    return FindBest(popups.GetGroup(isShowing), alias);
}

bool IsShowingNow(PopupContext& popups, PopupAlias alias) {
    const PopupEntity* popup = GetPopupShowingEntity(popups, alias);
    // If the best one has Show false, so have all other matches on the screen, and one look is
    // enough.
    return popup && popup->popupRequest().Show;
}

bool IsShowingNow(PopupContext& popups, std::initializer_list<PopupAlias> aliases) {
    return std::ranges::any_of(aliases, [&](PopupAlias alias) { return IsShowingNow(popups, alias); });
}

// A popup that shows outranks one that waits, so with Any this is true only when something waits
// and nothing that is to stay is on the screen.
bool IsPending(PopupContext& popups, PopupAlias alias) {
    const PopupEntity* popup = GetPopupEntity(popups, alias);
    return popup && popup->popupRequest().Show && !popup->isPopupShowing();
}

bool IsShowingNowOrPending(PopupContext& popups, PopupAlias alias) {
    const PopupEntity* popup = GetPopupEntity(popups, alias);
    return popup && popup->popupRequest().Show;
}

bool IsPlayerAsked(PopupContext& popups) {
    return std::ranges::any_of(AllRequests(popups).entities(), [](const PopupEntity& popup) {
        return popup.popupRequest().Show && !IsNews(popup.popupRequest().Alias);
    });
}

// False when the popup has no entity. The popup itself needn't be on the screen; one that waits is
// judged by the layer it would take.
bool IsTopLayerPopup(PopupContext& popups, PopupAlias popupAlias) {
    const auto layerOf = [](const PopupEntity& popup) { return GetOverridedPopupOrderInfo(popup).PopupLayer; };
    const PopupEntity* popup = GetPopupEntity(popups, popupAlias);
    return popup && std::ranges::none_of(AllRequests(popups).entities(), [&](const PopupEntity& other) {
               // Only a strictly greater layer counts as above, so popups on the same layer don't
               // cover each other here. With Store on Top, a showing Reconnection on Higher makes
               // this false, while QuestProgress on Higher is news and changes nothing.
               return other.isPopupShowing() && other.popupRequest().Show && layerOf(other) > layerOf(*popup) &&
                      !IsNews(other.popupRequest().Alias);
           });
}

// Show isn't looked at, so a card that is already closing still counts until its request is gone.
bool IsBoardChosen(PopupContext& popups) {
    return std::ranges::any_of(AllRequests(popups).entities(), [](const PopupEntity& popup) {
        const PopupAlias alias = popup.popupRequest().Alias;
        return IsBoardCard(alias) || alias == MultiplayerPopup::Matching;
    });
}

// Compares exactly: Any is no wildcard here, unlike in the lookups. An empty list gives false.
bool AreEquals(PopupAlias alias, std::initializer_list<PopupAlias> aliases) {
    return std::ranges::find(aliases, alias) != aliases.end();
}

/// Notices of opening lie in the Input context, those of closing in Cleanup.
template <class TEntity>
static void OnNotice(ecs::Feature& feature, std::string name, ecs::ContextOf<TEntity>& context,
                     const ecs::MatcherOf<TEntity>& notice, std::vector<PopupAlias> aliases,
                     std::function<void()> handler) {
    // The rule owns the list and the handler, since both are moved into it and it outlives this
    // call.
    feature.On(std::move(name), context, {notice},
               [aliases = std::move(aliases), handler = std::move(handler)](const TEntity& entity) {
                   // The count serves as a yes or no, so an alias listed twice still runs the
                   // handler once for a notice.
                   if (std::ranges::count(aliases, entity.uiPopupPlayAnimation().Alias)) handler();
               });
}

void OnPopupOpened(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<PopupAlias> aliases,
                   std::function<void()> handler) {
    OnNotice(feature, std::move(name), contexts.input(), InputMatcher::UiPopupPlayAnimation(), std::move(aliases),
             std::move(handler));
}

void OnPopupClosed(ecs::Feature& feature, std::string name, Contexts& contexts, std::vector<PopupAlias> aliases,
                   std::function<void()> handler) {
    OnNotice(feature, std::move(name), contexts.cleanup(), CleanupMatcher::UiPopupPlayAnimation(), std::move(aliases),
             std::move(handler));
}

}  // namespace game
