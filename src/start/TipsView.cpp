/*
 * Picks loading tips at random and lets an animation pace them. Two things must have come before
 * the animator gets its "Show": a list of tips that is not empty, and a request to log in. They
 * may come in either order, as each stores its part and then calls TryShow. From then on the
 * animation calls back by name for the next text and the next step.
 */
#include <random>
#include <string>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "contexts/Mobile.h"
#include "contexts/Plugins.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "util/Logger.h"

namespace game {
namespace {

/// Shows one tip after the other once the player is signing in. The animator of its object says when.
class TipsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        SubscribeEntityWithComponents(
            MobileMatcher::LoadingTipMessages(),
            [this](MobileEntity& entity) {
                // An empty message does not wipe the tips already there, which may come from the
                // "tips" field of the object. The error below is for the case that neither source
                // has one.
                if (!entity.loadingTipMessages().TipMessages.empty())
                    _loadingTips = entity.loadingTipMessages().TipMessages;
                if (_loadingTips.empty()) return Logger(typeid(*this)).Error("Loaded tips are empty");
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

    void TryShow() {
        // Called after each of the two events; the first call that finds both parts there goes on,
        // and later ones stop at _tipsShown.
        if (_tipsShown || !_loginRequested || _loadingTips.empty()) return;
        _tipsShown = true;
        object().GetComponent<engine::Animator>()->SetBool("Show", true);
    }

    /// For the animation.
    void SetTipMessageText() {
        if (_loadingTips.empty()) return;
        static std::minstd_rand random{std::random_device()()};
        // Both bounds of the distribution count, hence the minus one: with 5 tips the index runs
        // from 0 to 4. For an empty list size() - 1 would wrap to a huge number, so the check
        // above must stay. The same tip can come twice in a row.
        _tipMessageText->text(
            _loadingTips[std::uniform_int_distribution<std::size_t>(0, _loadingTips.size() - 1)(random)]);
    }

    void SetNextTipAnimation() { object().GetComponent<engine::Animator>()->SetTrigger("Next"); }

    engine::Ref<engine::Text> _tipMessageText;
    std::vector<std::string> _loadingTips;
    // Neither flag is set back when the view is disabled.
    bool _tipsShown = false, _loginRequested = false;
};

const engine::ComponentClass TipsView::type = engine::Describe<TipsView>(
    "TipsView", {{"text", &TipsView::_tipMessageText}, {"tips", &TipsView::_loadingTips}},
    {{"SetTipMessageText", &TipsView::SetTipMessageText}, {"SetNextTipAnimation", &TipsView::SetNextTipAnimation}},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
