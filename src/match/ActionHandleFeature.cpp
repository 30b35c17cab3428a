#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ftue/FirstMatch.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/PassFinder.h"

namespace game {

/// Finds the legal passes of each new step.
void ActionHandleFeature(ecs::Feature& actions, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    actions.On("ActionHandleSystem", gameplay, {GameplayMatcher::Action()}, [&](GameplayEntity& step) {
        const bool isRolled = !step.hasDiceDrop() || step.diceDrop().State == DiceDropState::Dropped;
        if (!isRolled || step.isMoveComplete() || step.hasTurnComplete()) return;
        ActionComponent action = step.action();
        action.AvailablePasses = GetAvailablePasses(GetBoard(gameplay), action.AvailableValues, action.ActionOwner);
        LeadFirstMove(contexts.ftue(), action);
        step.ReplacePassOption(action.AvailablePasses);
        step.Put(action);
        // What it has added itself is no news.
        actions.Clear();
    });
}

}  // namespace game
