/*
 * Turns a tap into a change of one shared value and lets that value drive the picture. The tap
 * writes the opposite of the stored setting to the social context, and the data group's callback
 * then sets the animator's trigger, so the view keeps no copy that could differ.
 */
#include "app/DataGroup.h"
#include "contexts/Social.h"
#include "engine/animation/Animator.h"
#include "engine/rx/Subscription.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "ui/animators/ToggleTrigger.h"

namespace game {

/// Whether friends hear of what went well. It belongs to whatever holds the switch.
class BragToggle final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<SocialEntity, ShareEnabledComponent> ShareEnabled{*this, &BragToggle::UpdatedShareEnabled};

private:
    void OnEnabled() override {
        ReactiveViewBase::OnEnabled();
        // Reads ShareEnabled without a check, so the value must exist before the first tap;
        // ShareFeature stores it at the start.
        _tap = object().GetComponentInChildren<engine::Button>()->clicked(
            [this](engine::Unit) { C().social().ReplaceShareEnabled(!ShareEnabled->Value); });
    }

    void UpdatedShareEnabled() {
        object().GetComponentInChildren<engine::Animator>()->SetTrigger(ToggleTrigger(ShareEnabled->Value, false));
    }

    engine::Subscription _tap;
};

const engine::ComponentClass BragToggle::type =
    engine::Describe<BragToggle>("BragToggle", {}, {}, &ReactiveViewBase::type);

}  // namespace game
