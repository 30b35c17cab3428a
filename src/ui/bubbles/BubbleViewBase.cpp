/*
 * Drives a bubble through its animator. Activate switches the object on and sets how long it
 * stays, End raises the Hide bool, and a state behaviour finally switches the object off. A close
 * request leads to End only when it carries the bubble's own alias.
 */
#include "ui/bubbles/BubbleViewBase.h"

#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass BubbleViewBase::type =
    engine::Describe<BubbleViewBase>("BubbleViewBase", {}, {{"End", &BubbleViewBase::End}}, &ReactiveViewBase::type);

engine::Animator& BubbleViewBase::Animator() const { return *object().GetComponent<engine::Animator>(); }

void BubbleViewBase::ViewAwake() {
    SubscribeEntityWithComponents(PopupMatcher::CloseBubble(), [this](PopupEntity& request) {
        if (request.closeBubble().Alias == Alias()) End();
    });
}

void BubbleViewBase::End() { Animator().SetBool("Hide", true); }

void BubbleViewBase::Activate(const PopupEntity& request) {
    // Both are tested because the bool can be set before the animator has reached the Hide state.
    const bool isLeaving = Animator().GetBool("Hide") || Animator().currentState() == "Hide";
    if (object().activeSelf() && Single() && !isLeaving) {
        // Who asks again sees it for as long again.
        if (Animator().currentState() == "Idle") Animator().Play("Idle");
        return;
    }
    // A bubble that is leaving may still be on, and switching it on alone would then change
    // nothing.
    object().SetActive(false);
    object().SetActive(true);
    // The inverse of the duration: 0.5 gives 2, and a request without one gives 1.
    Animator().SetFloat("DurationMultiplier", request.hasBubbleDuration() ? 1 / request.bubbleDuration().Value : 1);
}

namespace {

class BubbleShownStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator& animator, const engine::AnimatorState&) override {
        // The view must stand on the animator's own object, as the result is used without a test.
        animator.object().GetComponent<BubbleViewBase>()->OnBubbleShown();
    }
};

/// Bubbles switch themselves off.
class BubbleStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator& animator, const engine::AnimatorState&) override {
        // Being off is also what lets BubbleManager choose this bubble again.
        animator.object().SetActive(false);
    }
};

const engine::ComponentClass behaviours[] = {
    engine::Describe<BubbleShownStateMachineBehaviour>("BubbleShownStateMachineBehaviour"),
    engine::Describe<BubbleStateMachineBehaviour>("BubbleStateMachineBehaviour"),
};

}  // namespace
}  // namespace game
