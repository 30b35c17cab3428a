/*
 * Turns the leaving of an animator state into a change in a context: a playing flag is lowered, or
 * a new entity is flagged.
 */
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/VirtualItems.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"

/// What waits until a reward, a prize or the dice have been shown.
namespace game {
namespace {

using engine::Animator, engine::AnimatorState, engine::StateBehaviour;

Contexts& C() { return Contexts::sharedInstance(); }

class BlessingItemStateMachineBehaviour final : public StateBehaviour {
public:
    void Exit(Animator&, const AnimatorState&) override {
        VirtualItemsContext& items = C().virtualItems();
        // Without the component, or with the flag already down, leaving the state replaces
        // nothing.
        if (!items.hasBlessingAnimation() || !items.blessingAnimation().IsBlessingAnimationPlaying) return;
        // A copy, so that the item and player don't refer into the component while it is being
        // replaced.
        const BlessingAnimationComponent blessing = items.blessingAnimation();
        items.ReplaceBlessingAnimation(blessing.ItemId, blessing.PlayerType, false);
    }
};

class GenericCollectStateMachineBehaviour final : public StateBehaviour {
public:
    // Two exits make two entities, as nothing here looks for an earlier one.
    void Exit(Animator&, const AnimatorState&) override { C().gameFlow().CreateEntity().isShowNextCollectReward(true); }
};

const engine::ComponentClass behaviours[] = {
    engine::Describe<BlessingItemStateMachineBehaviour>("BlessingItemStateMachineBehaviour"),
    engine::Describe<GenericCollectStateMachineBehaviour>("GenericCollectStateMachineBehaviour"),
};

}  // namespace
}  // namespace game
