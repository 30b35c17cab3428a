#include "ui/bubbles/BubbleViewBase.h"

#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass BubbleViewBase::type =
    engine::Describe<BubbleViewBase>("BubbleViewBase", {}, {}, &ReactiveViewBase::type);

engine::Animator& BubbleViewBase::Animator() const { return *object().GetComponent<engine::Animator>(); }

void BubbleViewBase::ViewAwake() {
    SubscribeEntityWithComponents(PopupMatcher::CloseBubble(), [this](PopupEntity& request) {
        if (request.closeBubble().Alias == Alias()) Animator().SetBool("Hide", true);
    });
}

bool BubbleViewBase::CanTake(const PopupEntity&) const { return Single() || !object().activeSelf(); }

void BubbleViewBase::Activate(const PopupEntity& request) {
    const bool isLeaving = Animator().GetBool("Hide") || Animator().currentState() == "Hide";
    if (object().activeSelf() && !isLeaving) return;
    object().SetActive(true);
    Animator().SetBool("Hide", false);
    Animator().SetFloat("DurationMultiplier", request.hasBubbleDuration() ? 1 / request.bubbleDuration().Value : 1);
    if (isLeaving) Animator().Play("Show");
}

namespace {

class BubbleShownStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator& animator, const engine::AnimatorState&) override {
        animator.object().GetComponent<BubbleViewBase>()->OnBubbleShown();
    }
};

/// Bubbles switch themselves off.
class BubbleStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator& animator, const engine::AnimatorState&) override {
        animator.object().SetActive(false);
    }
};

const engine::ComponentClass behaviours[] = {
    engine::Describe<BubbleShownStateMachineBehaviour>("BubbleShownStateMachineBehaviour"),
    engine::Describe<BubbleStateMachineBehaviour>("BubbleStateMachineBehaviour"),
};

}  // namespace
}  // namespace game
