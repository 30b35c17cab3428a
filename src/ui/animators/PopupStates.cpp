#include "app/EntityExtentions.h"
#include "contexts/Contexts.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"
#include "ui/animators/IAnimatedPopup.h"

/// An Input entity with UiPopupPlayAnimation says that a popup is open: from the start of its show animation to the end
/// of its hide animation.
namespace game {
namespace {

IAnimatedPopup* PopupOf(const engine::Animator& animator) {
    return animator.object().GetComponentInParent<IAnimatedPopup>();
}

struct Place {
    explicit Place(const IAnimatedPopup* popup)
        : alias(popup ? popup->GetPopupAlias() : GamePopup::Any),
          layer(popup ? popup->GetPopupLayer() : PopupLayer::DefaultPopup) {}

    PopupAlias alias;
    PopupLayer layer;
};

InputEntity* FindMark(const Place& place) {
    for (InputEntity& mark :
         Contexts::sharedInstance().input().GetGroup(InputMatcher::UiPopupPlayAnimation()).entities())
        if (mark.uiPopupPlayAnimation().Alias == place.alias && mark.uiPopupPlayAnimation().Layer == place.layer)
            return &mark;
    return nullptr;
}

void MarkOpen(const Place& place) {
    if (FindMark(place)) return;  // it comes again before it was gone
    InputEntity& mark = Contexts::sharedInstance().input().CreateEntity();
    mark.isDontDestroy(true);
    mark.AddUiPopupPlayAnimation(place.alias, place.layer);
}

void MarkClosed(const Place& place) {
    if (InputEntity* mark = FindMark(place)) DestroyAndNotifyCleanup(*mark);
}

/// For each state of a popup's animator.
class PopupStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Enter(engine::Animator& animator, const engine::AnimatorState& state) override {
        IAnimatedPopup* popup = PopupOf(animator);
        const bool isHidden = state.name == "Hidden";
        if (popup) {
            popup->SetInteractAvailability(true);
            isHidden ? popup->OnPopupShowAnimation(true) : popup->OnPopupHideAnimation(true);
        }
        if (!isHidden || animator.GetBool("Show")) return;
        animator.object().SetActive(false);
        MarkClosed(Place(popup));
    }

    /// Closed before it has begun to come.
    void Update(engine::Animator& animator, const engine::AnimatorState& state) override {
        if (state.name == "Initial" && !animator.GetBool("Show")) animator.object().SetActive(false);
    }

    void Exit(engine::Animator& animator, const engine::AnimatorState& state) override {
        IAnimatedPopup* popup = PopupOf(animator);
        const bool isHidden = state.name == "Hidden", isComing = isHidden || state.name == "Initial";
        if (popup) isHidden ? popup->OnPopupHideAnimation(false) : popup->OnPopupShowAnimation(false);
        // What can be seen can be tapped.
        if (popup && !isComing) popup->SetInteractAvailability(false);
        if (isComing) MarkOpen(Place(popup));
    }
};

/// A popup that ends by itself closes when it leaves this state.
class ClosePopupStateMachineBehaviour final : public engine::StateBehaviour {
public:
    void Exit(engine::Animator& animator, const engine::AnimatorState&) override {
        if (const IAnimatedPopup* popup = PopupOf(animator))
            ClosePopup(Contexts::sharedInstance().popup(), popup->GetPopupAlias(), *this);
    }
};

const engine::ComponentClass behaviours[] = {
    engine::Describe<PopupStateMachineBehaviour>("PopupStateMachineBehaviour"),
    engine::Describe<ClosePopupStateMachineBehaviour>("ClosePopupStateMachineBehaviour"),
};

}  // namespace
}  // namespace game
