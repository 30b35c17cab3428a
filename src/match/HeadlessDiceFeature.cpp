/*
 * Passes a throw of the dice through two flags, with no animation between them. ThrowDiceSystem
 * raises ShowDiceDrop, and LandDiceSystem copies that flag to DiceDropped, both when it is raised
 * and when it is taken away.
 */
#include "match/HeadlessDiceFeature.h"

#include "match/MatchSystem.h"

namespace game {
namespace {

class LandDiceSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit LandDiceSystem(Contexts& contexts)
        : MatchSystem(contexts, {AddedOrRemoved(GameplayMatcher::ShowDiceDrop())}) {}

private:
    void Execute(const Entities&) override { _gameplay.isDiceDropped(_gameplay.isShowDiceDrop()); }
};

class ThrowDiceSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ThrowDiceSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    // Dice whose turn is complete aren't thrown again when their DiceDrop changes.
    bool Filter(GameplayEntity& dice) override {
        return dice.hasDiceDrop() && dice.diceDrop().State == DiceDropState::Dropped && !dice.hasTurnComplete();
    }
    void Execute(const Entities&) override { _gameplay.isShowDiceDrop(true); }
};

}  // namespace

HeadlessDiceFeature::HeadlessDiceFeature(Contexts& contexts) {
    // This order makes the delay: LandDiceSystem has already had its turn when the flag is raised.
    // Swapped, the dice would land in the same frame.
    Add<LandDiceSystem>(contexts);
    Add<ThrowDiceSystem>(contexts);
}

}  // namespace game
