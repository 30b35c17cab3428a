/*
 * Show switches the object on and sets the animator's flag; Disable, called by the timer or from
 * outside, clears the flag and destroys the object once LeaveTime has passed.
 */
#include "ui/widgets/UIView_Tooltip.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"

namespace game {

const engine::ComponentClass UIView_Tooltip::type =
    engine::Describe<UIView_Tooltip>("UIView_Tooltip", {{"info", &UIView_Tooltip::_info, engine::Optional}});

/// The animation out.
constexpr float LeaveTime = .2f;

void UIView_Tooltip::Show(int disableAfter, const std::string& text) {
    // With an empty text _info isn't touched, so a template without it can still be shown that
    // way.
    if (!text.empty()) _info->text(text);
    object().SetActive(true);
    object().GetComponent<engine::Animator>()->SetBool("Show", true);
    if (disableAfter > 0) _end = engine::Stage::current().After(disableAfter, [this] { Disable(); });
}

void UIView_Tooltip::Disable() {
    object().GetComponent<engine::Animator>()->SetBool("Show", false);
    object().DestroyAfter(LeaveTime);
}

}  // namespace game
