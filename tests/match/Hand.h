#pragma once

#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "match/Doubling.h"
#include "match/Turns.h"

namespace game {

/// Does what a player's hand would do in this frame, if there is anything: rolls, accepts a double, plays a legal pass.
inline void PlayByHand(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    AnswerDouble(contexts, DoubleState::Accept);
    if (gameplay.isShowRollButton()) gameplay.isMakeDiceRoll(true);
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    const bool isMoving = IsMoveBy(gameplay, GameplayPlayerType::Player) && gameplay.isDiceDropped() && step &&
                          !step->hasTurnComplete() && !gameplay.isAutoPlaying();
    if (!isMoving || step->action().AvailablePasses.empty()) return;
    const Pass pass = step->action().AvailablePasses[0];
    gameplay.ReplacePassAttempt(pass.From, pass.To);
}

}  // namespace game
