/*
 * Sets and clears ShowRollButton as the dice and the match change. It is set when the dice are
 * ReadyToDrop in the player's move, unless auto roll is at work or there is no reason to wait for
 * a press. Dice in another state, or a match that isn't Started, clear it again.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ftue/FtueItems.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"

namespace game {

// Auto roll that is On with a Count of 0 doesn't roll, so the player gets the button back.
static bool IsAutoRolling(GameplayContext& gameplay) {
    return gameplay.hasAutoRollSettings() && gameplay.autoRollSettings().Status == AutoRollStatus::On &&
           gameplay.autoRollSettings().Count > 0;
}

/// The player only has to press a button to roll when there is something else to choose.
void RollButtonFeature(ecs::Feature& button, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    button.On("ShowRollButtonSystem", gameplay, {GameplayMatcher::DiceDrop()}, [&](const GameplayEntity& dice) {
        if (dice.diceDrop().State == DiceDropState::ReadyToDrop && IsMoveBy(gameplay, GameplayPlayerType::Player) &&
            !IsAutoRolling(gameplay) &&
            (IsGameplayFtueRunning(contexts.ftue()) || CanDouble(gameplay) ||
             gameplay.moveOrder().Number == MoveOrderComponent::StartValue))
            gameplay.isShowRollButton(true);
    });
    button.On("HideRollButtonSystem", gameplay, {GameplayMatcher::DiceDrop(), GameplayMatcher::Match()},
              [&](const GameplayEntity& entity) {
                  // The rule listens to two components and an entity may hold just one of them, so
                  // presence is checked before the value is read.
                  if ((entity.hasDiceDrop() && entity.diceDrop().State != DiceDropState::ReadyToDrop) ||
                      (entity.hasMatch() && entity.match().Status != MatchStatus::Started))
                      gameplay.isShowRollButton(false);
              });
}

}  // namespace game
