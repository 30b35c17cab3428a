#pragma once

#include <random>

#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Doubling.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"

namespace game {

/// A player who knows the rules and nothing more. It does what taps do.
class Hand {
public:
    explicit Hand(Contexts& contexts) : _contexts(contexts) {}

    /// What there is to do in this frame, if anything: answer a double, offer one, roll or play a legal pass.
    void Act() {
        GameplayContext& gameplay = _contexts.gameplay();
        AnswerDouble(_contexts, Chance(refusals) ? DoubleState::Decline : DoubleState::Accept);
        if (gameplay.isShowRollButton()) {
            if (CanDouble(gameplay) && Chance(offers)) return OfferDouble(_contexts);
            gameplay.isMakeDiceRoll(true);
        }
        const GameplayEntity* step = GetLastActionEntity(gameplay);
        const bool isMoving = IsMoveBy(gameplay, GameplayPlayerType::Player) && gameplay.isDiceDropped() && step &&
                              !step->hasTurnComplete() && !gameplay.isAutoPlaying();
        if (!isMoving) return;
        const std::vector<Pass>& passes = step->action().AvailablePasses;
        if (step->isWaitForStepAccepted() && Chance(doubts)) return gameplay.isMakeUndoMove(true);
        if (passes.empty()) return;
        const Pass& pass = passes[_random() % passes.size()];
        gameplay.ReplacePassAttempt(pass.From, pass.To);
    }

    /// Of a hundred: how often it refuses a double, offers one, and takes a whole move back (asked in each frame).
    int refusals = 0, offers = 0, doubts = 0;

private:
    bool Chance(int ofHundred) { return static_cast<int>(_random() % 100) < ofHundred; }

    Contexts& _contexts;
    std::mt19937 _random{1};
};

}  // namespace game
