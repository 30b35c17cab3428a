#pragma once

#include "match/MatchSystem.h"

namespace game {

/// The dice land one frame after they are thrown.
class LandDiceSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit LandDiceSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::ShowDiceDrop())}) {}

private:
    void Execute(const Entities&) override { _gameplay.isDiceDropped(_gameplay.isShowDiceDrop()); }
};

}  // namespace game
