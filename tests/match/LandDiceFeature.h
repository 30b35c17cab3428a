#pragma once

#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "ecs/Systems.h"

namespace game {

/// The dice land one frame after they are thrown.
inline void LandDiceFeature(ecs::Feature& dice, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    dice.On("LandDiceSystem", gameplay, {AddedOrRemoved(GameplayMatcher::ShowDiceDrop())},
            [&] { gameplay.isDiceDropped(gameplay.isShowDiceDrop()); });
}

}  // namespace game
