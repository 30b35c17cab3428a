#include <algorithm>
#include <list>
#include <map>

#include "app/Features.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Ftue.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/scene/Stage.h"
#include "ftue/FtueItems.h"
#include "ftue/Hints.h"
#include "gameflow/OnGameState.h"
#include "gameflow/featured/FeaturedQueue.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/input/InputBase.h"
#include "views/FtueShowAgainstTheClockPopupView.h"
#include "views/FtueShowXpPopupView.h"

namespace game {

static constexpr int LeftArrow = ViewsLookup::FtueShowAgainstTheClockPopupView::LeftArrow;
/// What there may be on the hint itself.
static constexpr int ownElements[] = {ViewsLookup::FtueShowXpPopupView::CloseButton,
                                      ViewsLookup::FtueShowXpPopupView::PopupButton, LeftArrow,
                                      ViewsLookup::FtueShowAgainstTheClockPopupView::RightArrow};

static const Hint* FindHint(FtueActionType type) {
    const auto hint = std::ranges::find(Hints(), type, &Hint::Type);
    return hint == Hints().end() ? nullptr : &*hint;
}

static const Hint* ShownHint(PopupContext& popups) {
    for (const Hint& hint : Hints())
        if (IsShowingNow(popups, hint.Popup)) return &hint;
    return nullptr;
}

static bool Has(const std::vector<Hint::Control>& things, int view, int element) {
    return std::ranges::any_of(
        things, [&](const Hint::Control& thing) { return thing.View == view && thing.Element == element; });
}

static bool IsAnyOnScreen(const std::vector<Hint::Control>& things) {
    return std::ranges::any_of(engine::Stage::current().FindAll<InputBase>(), [&](InputBase* element) {
        return Has(things, element->ViewAlias(), ViewsLookup::GetIdByElement(element->ElementAlias));
    });
}

/// Nothing else is on the screen or wants to be there, but for a moment of waiting.
static bool IsUndisturbed(Contexts& contexts, PopupAlias hint) {
    const auto isOther = [&](PopupAlias alias) { return alias != hint && alias != GamePopup::Waiting; };
    return std::ranges::none_of(contexts.popup().GetGroup(PopupMatcher::PopupRequest()).entities(),
                                [&](const PopupEntity& popup) {
                                    return popup.popupRequest().Show && isOther(popup.popupRequest().Alias);
                                }) &&
           std::ranges::none_of(
               contexts.input().GetGroup(InputMatcher::UiPopupPlayAnimation()).entities(),
               [&](const InputEntity& notice) { return isOther(notice.uiPopupPlayAnimation().Alias); });
}

static bool IsShownByLobby(Contexts& contexts, PopupAlias popup) {
    const FeaturedStep* step = FeaturedStep::Find(GetCurrentStepAlias(contexts.featured()));
    return popup == LobbyPopup::LevelUnlocked ||
           (step && (std::ranges::count(step->description.EndsWhenAskedToClose, popup) ||
                     std::ranges::count(step->description.EndsWhenGone, popup)));
}

/// Before their first match is over, players have enough to learn, and later one thing at a time.
static bool IsReadyToLearn(Contexts& contexts, const FtueItemComponent& item) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    return player && !player->playerInfo().IsNew &&
           !(item.Type == FtueItemType::Lobby && contexts.ftue().isInterruptedByPlayer());
}

static void Learn(Contexts& contexts, const Hint& hint) {
    const FtueEntity* item = FindFtueItem(contexts.ftue(), hint.Type);
    if (item && item->ftueItem().Type == FtueItemType::Lobby) contexts.ftue().isInterruptedByPlayer(true);
    MarkFtueItemAsShown(contexts, hint.Type);
}

struct Waiting {
    /// Seconds since the hint's time has come.
    float Time = 0;
    int TimesLeft = 0;
};

/// Opens and closes the hint as its time comes and goes.
static void Follow(Contexts& contexts, const FtueItemComponent& item, const Hint& hint, Waiting& waiting) {
    // One that couldn't be loaded isn't tried again at once.
    constexpr float recovery = 30;
    constexpr int enough = 3;
    float& waited = waiting.Time;
    PopupContext& popups = contexts.popup();
    const bool isItsTime =
        item.NeedToShow && hint.IsItsTime(contexts) && (hint.IsOnPopup || IsUndisturbed(contexts, hint.Popup));
    if (IsShowingNowOrPending(popups, hint.Popup)) {
        if (isItsTime) return;
        waited = 0;
        // In the lobby it comes again, unless the player keeps leaving it there; the moments of a match have passed.
        const bool isOver = IsShowingNow(popups, hint.Popup) &&
                            (item.Type == FtueItemType::Gameplay || (!hint.IsLesson && ++waiting.TimesLeft == enough));
        ClosePopup(popups, hint.Popup);
        if (isOver) Learn(contexts, hint);
        return;
    }
    waited = isItsTime && IsReadyToLearn(contexts, item) ? waited + engine::Stage::current().clock().deltaTime() : 0;
    if (waited < hint.Patience) return;
    waited = 0;
    if (!hint.Things.empty() && !IsAnyOnScreen(hint.Things)) return;
    contexts.ftue().ReplaceFtuePage(0);
    if (OpenPopup(popups, hint.Popup)) waited = -recovery;
}

/// All controls but the boards, those of the hint, and what it points at, sleep. When it has gone all are awake, also
/// those that somebody else has put to sleep.
static void Block(InputContext& input, const Hint* lesson, int page) {
    if (!lesson) return input.CreateEntity().isRemoveAllBlocks(true);
    for (InputEntity& block : input.GetGroup(InputMatcher::BlockEverythingBut()).entities()) block.Destroy();
    std::vector<Hint::Control> usable;
    if (page == lesson->Pages - 1) usable = lesson->Things;
    for (const int element : ownElements) usable.push_back({lesson->View, element});
    for (const auto& [view, element] : usable) {
        InputEntity& block = input.CreateEntity();
        block.isDontDestroy(true);
        block.AddBlockEverythingBut(view, element);
    }
}

static void TurnPage(Contexts& contexts, const Hint& hint, bool isBack) {
    const int page = contexts.ftue().ftuePage().Number, next = page + (isBack && page > 0 ? -1 : 1);
    if (next < hint.Pages)
        contexts.ftue().ReplaceFtuePage(next);
    else
        Learn(contexts, hint);
}

/// Pages hear of every tap anyway.
static void CloseWithTap(Contexts& contexts, HandleViewInputSystem& on) {
    const Hint& hint = *std::ranges::find(Hints(), on.view(), &Hint::View);
    for (const int element : ownElements)
        on.OnClick(element, [&, element] {
            if (hint.Pages == 1 || element == ViewsLookup::FtueShowXpPopupView::CloseButton) Learn(contexts, hint);
        });
}

static const std::list<ViewInput> inputs = [] {
    std::list<ViewInput> inputs;
    for (const Hint& hint : Hints()) inputs.emplace_back(hint.View, CloseWithTap);
    return inputs;
}();

/// In each frame every hint is asked anew whether its time has come: nothing that happens can lead it astray.
void HintsFeature(ecs::Feature& feature, Contexts& contexts) {
    FtueContext& ftue = contexts.ftue();
    PopupContext& popups = contexts.popup();

    OnGameState(feature, "FtueResetInterruptedByEnteringGameplaySystem", contexts, GameState::Gameplay,
                [&] { ftue.isInterruptedByPlayer(false); });
    // Who has just closed that wants to play.
    feature.On("FtueWaitAfterOtherNewsSystem", contexts.input(), {InputMatcher::UiPopupPlayAnimation()},
               [&](const InputEntity& opened) {
                   if (IsShownByLobby(contexts, opened.uiPopupPlayAnimation().Alias)) ftue.isInterruptedByPlayer(true);
               });
    feature.On("FtueCloseWhenThingIsUsedSystem", contexts.input(), {InputMatcher::InputEvent()},
               [&](const InputEntity& entity) {
                   const InputEventComponent& event = entity.inputEvent();
                   const Hint* hint = ShownHint(popups);
                   if (hint && event.EventType == InputEventType::PointerClick &&
                       Has(hint->Things, event.ViewAlias, event.ElementAlias))
                       Learn(contexts, *hint);
               });
    // A finger may have been on the way already when the lesson came.
    constexpr float glance = .3f;
    auto& seen = feature.Keep<float>();
    feature.EachFrame("CountSecondsOfHintSystem",
                      [&] { seen = ShownHint(popups) ? seen + engine::Stage::current().clock().deltaTime() : 0; });
    // Wherever it was lifted.
    feature.On("FtueAgainstTheClockIncrementStepSystem", contexts.input(), {InputMatcher::MouseUp()},
               [&](const InputEntity& release) {
                   const Hint* hint = ShownHint(popups);
                   if (hint && hint->IsLesson && (seen > glance || hint->Pages > 1))
                       TurnPage(contexts, *hint, release.mouseUp().TouchedInput == LeftArrow);
               });
    // The way to the next match is never blocked.
    feature.On("FtueCloseWhenBoardIsChosenSystem", contexts.gameFlow(), {GameFlowMatcher::StartLevel()}, [&] {
        if (const Hint* hint = ShownHint(popups); hint && hint->IsLesson && seen > glance) Learn(contexts, *hint);
    });
    auto& waited = feature.Keep<std::map<FtueActionType, Waiting>>();
    feature.EachFrame("FtueActionHandleSystem", [&] {
        for (const FtueEntity& entity : ftue.GetGroup(FtueMatcher::FtueItem()).entities()) {
            const FtueItemComponent& item = entity.ftueItem();
            if (const Hint* hint = FindHint(item.ActionType)) Follow(contexts, item, *hint, waited[hint->Type]);
        }
    });
    auto& blocking = feature.Keep<std::pair<const Hint*, int>>();
    feature.EachFrame("BlockInputOnShowFtueSystem", [&] {
        const Hint* hint = ShownHint(popups);
        const auto [lesson, page] =
            hint && hint->IsLesson ? std::pair(hint, ftue.ftuePage().Number) : std::pair(nullptr, 0);
        if (std::exchange(blocking, {lesson, page}) != std::pair(lesson, page)) Block(contexts.input(), lesson, page);
    });
}

}  // namespace game
