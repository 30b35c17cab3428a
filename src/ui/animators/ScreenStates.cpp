/*
 * Lets the states of an animator act beyond their own animation. A screen's states report to the
 * input context and lead back to the lobby, a blinking state writes its progress into a float
 * parameter, and a finished state sets bools in another animator. For the last, the behaviour
 * picks the events that fit the moment and hands them to the courier on the same object, which
 * knows the other animator.
 */
#include <cmath>
#include <stdexcept>

#include "app/ViewBase.h"
#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "ui/StateEventTime.h"

namespace game {
namespace {

using engine::Animator, engine::AnimatorState, engine::StateBehaviour;

/// For screens that the player leaves for the lobby.
class ScreenStateMachineBehaviour final : public StateBehaviour {
public:
    void Enter(Animator& animator, const AnimatorState& state) override {
        if (state.name != "Hidden") return;
        // The event goes first: Tell throws when it finds no view, and the game state then stays
        // as it was.
        Tell(animator, AnimationEventType::Hide);
        Contexts::sharedInstance().gameFlow().ReplaceGameState(GameState::Lobby);
    }
    void Exit(Animator& animator, const AnimatorState& state) override {
        // Showing is told on leaving its state but hiding on reaching Hidden, so Enter and Exit
        // each test for one name.
        if (state.name == "Show") Tell(animator, AnimationEventType::Show);
    }

private:
    static void Tell(const Animator& animator, AnimationEventType type) {
        auto* view = animator.object().GetComponentInParent<ViewBase>();
        if (!view)
            throw std::runtime_error("Can't find any viewBase inheritor on gameObject " + animator.object().name());
        Contexts::sharedInstance().input().CreateEntity().AddAnimationEvent(view->GetAliasId(), view->ViewId,
                                                                            ViewsLookup::UnknownAliasId, type, nullptr);
    }
};

/// Things that blink keep the same time, by a parameter of their animator that says how far they all are.
class BlinkAnimSyncStateMachineBehaviour final : public StateBehaviour {
public:
    void Enter(Animator& animator, const AnimatorState& state) override {
        _animLength = state.length;
        // Starts from what the parameter says now, not from zero, so that entering the state again
        // doesn't make the blink jump back.
        _blinkSyncPlayValue = animator.GetFloat(blinkSyncTimeFieldName);
    }
    void Update(Animator& animator, const AnimatorState&) override {
        // With a length of zero, the division below would give no number.
        if (_animLength <= 0) return;
        const float frame = engine::Stage::current().clock().deltaTime();
        // The value is a share of the length and wraps before it reaches 1. With a length of 2 s,
        // a value of 0.75 and a frame of 0.6 s: 1.5 + 0.6 = 2.1, which wraps to 0.1 and is stored
        // as 0.05.
        _blinkSyncPlayValue = std::fmod(_blinkSyncPlayValue * _animLength + frame, _animLength) / _animLength;
        animator.SetFloat(blinkSyncTimeFieldName, _blinkSyncPlayValue);
    }

    std::string blinkSyncTimeFieldName = "blinkSyncTime";

private:
    float _animLength = 0, _blinkSyncPlayValue = 0;
};

/// Passes what happens in its object's animator on to another one.
class AnimatorEventCourier final : public engine::Component {
public:
    void SendAnimatorChangeStateEvent(const std::string& stateName, bool value) const {
        // The next animator is optional in the file; without it the event is dropped.
        if (nextAnimator) nextAnimator->SetBool(stateName, value);
    }

    engine::Ref<Animator> nextAnimator;
};

/// "Show: OnStateExit: true" in a file: the bool to set, when and to what.
struct AnimatorEvent {
    std::string StateName;
    StateEventTime EventTime{};
    bool StateValue = false;
};

void ReadValue(std::string_view text, const engine::ViewScope& scope, AnimatorEvent& value) {
    const std::vector<std::string_view> parts = engine::SplitList(text, ':');
    // Checked before the parts are read by index: 'Show: OnStateExit: true' gives three, 'Show:
    // true' only two.
    if (parts.size() != 3) scope.Fail("'" + std::string(text) + "' must have the form 'Name: OnStateExit: true'");
    value.StateName = parts[0];
    engine::ReadValue(parts[1], scope, value.EventTime);
    engine::ReadValue(parts[2], scope, value.StateValue);
}

class FinishAnimatorEventStateMachineBehaviour final : public StateBehaviour {
public:
    void Enter(Animator& animator, const AnimatorState&) override { Send(animator, StateEventTime::OnStateEnter); }
    void Exit(Animator& animator, const AnimatorState&) override { Send(animator, StateEventTime::OnStateExit); }

    std::vector<AnimatorEvent> events;

private:
    void Send(const Animator& animator, StateEventTime time) const {
        const auto* courier = animator.object().GetComponent<AnimatorEventCourier>();
        if (!courier) return;
        // Events of this moment go out in the order of the list, so of two that set the same bool
        // the later one stands.
        for (const AnimatorEvent& event : events)
            if (event.EventTime == time) courier->SendAnimatorChangeStateEvent(event.StateName, event.StateValue);
    }
};

const engine::ComponentClass classes[] = {
    engine::Describe<ScreenStateMachineBehaviour>("ScreenStateMachineBehaviour"),
    engine::Describe<BlinkAnimSyncStateMachineBehaviour>(
        "BlinkAnimSyncStateMachineBehaviour",
        {{"parameter", &BlinkAnimSyncStateMachineBehaviour::blinkSyncTimeFieldName}}),
    engine::Describe<AnimatorEventCourier>("AnimatorEventCourier",
                                           {{"next", &AnimatorEventCourier::nextAnimator, engine::Optional}}),
    engine::Describe<FinishAnimatorEventStateMachineBehaviour>(
        "FinishAnimatorEventStateMachineBehaviour", {{"events", &FinishAnimatorEventStateMachineBehaviour::events}}),
};

}  // namespace
}  // namespace game
