#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/private/DiceSelectPopup.h"
#include "match/GameplayUtils.h"
#include "match/MatchTimes.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"
#include "views/DicesSelectPopupView.h"

namespace game {

static void Wait(Contexts& contexts, int point) {
    ClosePopup(contexts.popup(), MatchPopup::DiceSelect);
    contexts.gameplay().ReplaceAttemptToShowPopupDiceSelect(false, point);
    StartTimer(contexts.timers(), TimerName::ShowDiceSelectPopup, MatchTimes::ShowDiceSelectDelay);
}

/// The player has taken hold of a stack, or let it go.
static void HandleHold(Contexts& contexts) {
    static constexpr int NoPoint = -1;
    GameplayContext& gameplay = contexts.gameplay();
    const auto held = gameplay.GetGroup(GameplayMatcher::PointPotentialDrag()).entities();
    const bool isWaiting = IsTimerRunning(contexts.timers(), TimerName::ShowDiceSelectPopup);
    const bool isIdle = !gameplay.hasAttemptToShowPopupDiceSelect() || gameplay.attemptToShowPopupDiceSelect().IsFirst;
    if (isWaiting) CancelTimer(contexts.timers(), TimerName::ShowDiceSelectPopup);
    if (held.size() == 0)
        gameplay.ReplaceAttemptToShowPopupDiceSelect(true, NoPoint);
    else if (!isWaiting && isIdle && held[0].point().ChipsCount > 0)
        Wait(contexts, held[0].index().Value);
}

static void Show(Contexts& contexts, int index) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameplayEntity* point = FindPoint(gameplay, index);
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    if (!point || !dice) return Log().Error("Can't take Point or Dice in Action entity");
    if (!point->hasPointRect()) return;
    PopupEntity& popup = contexts.popup().CreateEntity();
    popup.Put(DiceSelectPopupComponent{index});
    popup.Put(GetLastActionEntity(gameplay)->action());
    popup.Put(dice->diceDrop());
    popup.Put(point->pointRect());
    ReplacePopupRequest(popup, MatchPopup::DiceSelect, true);
}

/// A tap beside the dice closes them; the one that ends the opening press doesn't count.
static void CloseIfMissed(Contexts& contexts) {
    PopupEntity* popup = GetPopupEntity(contexts.popup(), MatchPopup::DiceSelect);
    if (!popup) return;
    for (const InputEntity& up : contexts.input().GetGroup(InputMatcher::MouseUp()).entities())
        if (up.mouseUp().TouchedView == ViewsLookup::DicesSelectPopupViewName) return;
    if (popup->isReadyToMissClick())
        ClosePopup(contexts.popup(), MatchPopup::DiceSelect);
    else
        popup->isReadyToMissClick(true);
}

/// Lets the player choose the die for a checker that is held for a moment.
void DiceSelectPopupFeature(ecs::Feature& diceSelect, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    diceSelect.On("StartTimerToShowDiceSelectPopupSystem", gameplay,
                  {AddedOrRemoved(GameplayMatcher::PointPotentialDrag())}, [&] {
                      if (IsMoveBy(gameplay, GameplayPlayerType::Player)) HandleHold(contexts);
                  });
    OnTimer(diceSelect, "ShowDiceSelectPopupSystem", contexts, TimerName::ShowDiceSelectPopup, [&] {
        if (gameplay.hasAttemptToShowPopupDiceSelect() && IsMoveBy(gameplay, GameplayPlayerType::Player))
            Show(contexts, gameplay.attemptToShowPopupDiceSelect().PointId);
    });
    diceSelect.On("HideDiceSelectPopupSystem", gameplay, {GameplayMatcher::Action()}, [&] {
        if (IsMoveBy(gameplay, GameplayPlayerType::Player)) ClosePopup(contexts.popup(), MatchPopup::DiceSelect);
    });
    diceSelect.On("CloseDiceSelectIfMissClickSystem", contexts.input(), {InputMatcher::MouseUp()},
                  [&] { CloseIfMissed(contexts); });
}

}  // namespace game
