#include "app/Features.h"
#include "app/Timers.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ftue/FtueItems.h"
#include "match/MatchTimes.h"
#include "match/Turns.h"
#include "util/Logger.h"

namespace game {

/// Gives the player a moment to take a complete move back before the turn ends by itself.
void AutoCompleteFeature(ecs::Feature& completion, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    completion.On("AutoCompleteSystem", gameplay, {AddedOrRemoved(GameplayMatcher::Action())}, [&] {
        if (!IsMoveBy(gameplay, GameplayPlayerType::Player) || gameplay.isAutoPlaying()) return;
        CancelTimer(contexts.timers(), TimerName::TurnAutoComplete);
        GameplayEntity* step = GetLastActionEntity(gameplay);
        if (!step || !step->isMoveComplete()) return;
        const bool mayUndo =
            !GetPassesOfCurrentMove(gameplay).empty() && !IsEmergencyTimerNow(contexts) && !IsGuided(contexts.ftue());
        step->isWaitForStepAccepted(mayUndo);
        if (!mayUndo) return TurnComplete(gameplay);
        StartTimer(contexts.timers(), TimerName::TurnAutoComplete, MatchTimes::DoneButtonAutoCompleteDelay);
    });
    OnTimer(completion, "AutoCompleteByTimerSystem", contexts, TimerName::TurnAutoComplete, [&] {
        if (!IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
        GameplayEntity* step = GetLastActionEntity(gameplay);
        if (!step || !step->isWaitForStepAccepted())
            return Log().Error("Autocomplete has been done but entity with isWaitForStepAccepted haven't found!");
        step->isWaitForStepAccepted(false);
        TurnComplete(gameplay);
    });
}

}  // namespace game
