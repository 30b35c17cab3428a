/*
 * Waits for tips and for a login request, in whichever order they come, and then switches the
 * animator to showing. From there the animation drives the view through the two methods registered
 * by name in the description.
 */
#include "app/preloader/TipsView.h"

#include <random>

#include "contexts/Mobile.h"
#include "contexts/Plugins.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "util/Logger.h"

namespace game {

const engine::ComponentClass TipsView::type = engine::Describe<TipsView>(
    "TipsView", {{"text", &TipsView::_tipMessageText}, {"tips", &TipsView::_loadingTips}},
    {{"SetTipMessageText", &TipsView::SetTipMessageText}, {"SetNextTipAnimation", &TipsView::SetNextTipAnimation}},
    &ReactiveViewBase::type);

static const Logger logger(typeid(TipsView));

void TipsView::ViewEnable() {
    SubscribeEntityWithComponents(
        MobileMatcher::LoadingTipMessages(),
        [this](MobileEntity& entity) {
            // An empty list from the entity doesn't wipe out the tips set in the scene, which then
            // serve instead. The error is logged only if both are empty.
            if (!entity.loadingTipMessages().TipMessages.empty())
                _loadingTips = entity.loadingTipMessages().TipMessages;
            if (_loadingTips.empty()) return logger.Error("Loaded tips are empty");
            TryShow();
        },
        ObserveFlags::DisposeOnDisable);
    SubscribeEntityWithComponents(
        PluginsMatcher::RequestProfileLogin(),
        [this](PluginsEntity&) {
            _loginRequested = true;
            TryShow();
        },
        ObserveFlags::DisposeOnDisable);
}

// Both subscriptions call this, and the one that comes last gets through. _tipsShown keeps later
// calls from setting the animator again.
void TipsView::TryShow() {
    if (_tipsShown || !_loginRequested || _loadingTips.empty()) return;
    _tipsShown = true;
    object().GetComponent<engine::Animator>()->SetBool("Show", true);
}

void TipsView::SetTipMessageText() {
    if (_loadingTips.empty()) return;
    static std::minstd_rand random{std::random_device()()};
    // The upper bound is inclusive, hence the size less one. With no tips that would wrap round to
    // a huge index, which the check above prevents.
    _tipMessageText->text(_loadingTips[std::uniform_int_distribution<std::size_t>(0, _loadingTips.size() - 1)(random)]);
}

void TipsView::SetNextTipAnimation() { object().GetComponent<engine::Animator>()->SetTrigger("Next"); }

}  // namespace game
