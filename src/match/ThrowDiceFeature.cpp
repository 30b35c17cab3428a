#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"

namespace game {

/// Has the dice thrown (ShowDiceDrop) as soon as the roll is known. Who shows them says when they lie still
/// (DiceDropped).
void ThrowDiceFeature(ecs::Feature& dice, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    dice.On("ThrowDiceSystem", gameplay, {GameplayMatcher::DiceDrop()}, [&](const GameplayEntity& roll) {
        if (roll.diceDrop().State == DiceDropState::Dropped && !roll.hasTurnComplete()) gameplay.isShowDiceDrop(true);
    });
}

}  // namespace game
