/*
 * Shows the share of dynamites during a match, on boards for which a heist multiplier is found.
 * Activate switches the content on and off, and UpdateProgress moves the ring to a new share. Both
 * rely on _shown, the share last accepted for display: empty means that the next one is drawn at
 * once, without animation. While the popup about found dynamites is showing or pending, a new
 * share waits until the Closed group calls UpdateProgress again.
 */
#include <cmath>

#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/Gameplay.h"
#include "contexts/Heist.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "events/EventBadgeView.h"
#include "events/lucky_heist/LuckyHeist.h"
#include "popups/Bubbles.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/Light.h"
#include "views/HeistGameplayWidgetView.h"

namespace game {
namespace {

/// Beside the board: a ring that closes as dynamites are found. Those found in this match count when they have arrived.
class HeistGameplayWidgetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewDisable() override {
        // The tween's step draws through this view, so it mustn't run on after the view is
        // disabled.
        engine::CancelTweens(object());
        _shown.reset();
    }

    void Activate() {
        const bool isHere = Board && FindEventMultiplier(C(), ExtraModule::LuckyHeist, Board->Index);
        // Without this check a repeated call would clear _shown, and the ring would jump to its
        // share instead of moving there.
        if (_content->activeSelf() == isHere) return;
        _content->SetActive(isHere);
        _shown.reset();
        UpdateProgress();
    }

    void UpdateProgress() {
        const bool isTold = !IsShowingNowOrPending(C().popup(), EventsPopup::HeistCollectDynamitePopup);
        // With nothing shown yet, the share is drawn even if the popup is pending, so the ring
        // doesn't start out blank.
        if (!Config || (_shown && !isTold)) return;
        const float share = ShareOfDynamites(*Config->Value), old = _shown.value_or(share);
        // _shown takes the new share here, before the tween has drawn it, so a second call with
        // the same share neither pulses nor restarts the tween.
        if (std::exchange(_shown, share) == share) return;
        engine::CancelTweens(object());
        if (old == share) return ShowProgress(share);
        _animator->SetTrigger("pulse");
        // Both shares are copied, since the tween runs on after this method returns. From 0.25 to
        // 0.5, a time of 0.5 draws 0.375.
        const auto step = [=, this](float time) { ShowProgress(std::lerp(old, share, time)); };
        engine::StartTween(object(), {{1, step, engine::Ease::InCirc}});
    }

    void ShowProgress(float share) {
        // 45 of 40 dynamites make 1.125, which the ring shows as full.
        _fill->fillAmount = std::min(share, 1.f);
        _full->Shine(share >= 1);
    }

    DataGroup<GameplayEntity, LevelInfoComponent> Board{*this, &HeistGameplayWidgetView::Activate, AddedOrRemoved};
    DataGroup<GameInfoEntity, HeistInfoComponent> Boards{*this, &HeistGameplayWidgetView::Activate};
    DataGroup<HeistEntity, FeatureAvailableForUserComponent> Available{*this, &HeistGameplayWidgetView::Activate,
                                                                       AddedOrRemoved};
    DataGroup<HeistEntity, ConfigResponseComponent> Config{*this, &HeistGameplayWidgetView::UpdateProgress};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> Closed{*this, &HeistGameplayWidgetView::UpdateProgress};

    engine::Ref<engine::SceneObject> _content;
    engine::Ref<engine::Image> _fill;
    engine::Ref<Light> _full;
    engine::Ref<engine::Animator> _animator;
    std::optional<float> _shown;
};

const engine::ComponentClass HeistGameplayWidgetView::type =
    engine::Describe<HeistGameplayWidgetView>("HeistGameplayWidgetView",
                                              {{"content", &HeistGameplayWidgetView::_content},
                                               {"fill", &HeistGameplayWidgetView::_fill},
                                               {"full", &HeistGameplayWidgetView::_full},
                                               {"pulse", &HeistGameplayWidgetView::_animator}},
                                              {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::HeistGameplayWidgetViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::HeistGameplayWidgetView::HeistWidget, [&] {
        HeistContext& heist = contexts.heist();
        // The click reads the heist context, not the view, so it must first make sure that a
        // response is there. Below a share of 1 no bubble is shown.
        if (heist.hasConfigResponse() && ShareOfDynamites(*heist.configResponse().Value) >= 1)
            ShowBubble(contexts.popup(), BubbleAlias::HeistNotification);
    });
});

}  // namespace
}  // namespace game
