#include "match/ThrowDiceFeature.h"

#include "match/MatchSystem.h"

namespace game {
namespace {

class ThrowDiceSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ThrowDiceSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::DiceDrop()}) {}

private:
    bool Filter(GameplayEntity& dice) override {
        return dice.hasDiceDrop() && dice.diceDrop().State == DiceDropState::Dropped && !dice.hasTurnComplete();
    }
    void Execute(const Entities&) override { _gameplay.isShowDiceDrop(true); }
};

}  // namespace

ThrowDiceFeature::ThrowDiceFeature(Contexts& contexts) { Add<ThrowDiceSystem>(contexts); }

}  // namespace game
