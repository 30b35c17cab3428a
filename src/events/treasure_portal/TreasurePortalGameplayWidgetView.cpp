/*
 * Shows the pickaxe count and the timer beside a board that has a multiplier for this event, and
 * fades them out when that no longer holds. Activate decides on presence and UpdateCount on the
 * number, and reactive groups call both. A new count is held back while the popup that tells of
 * found items is showing or pending; the group on popup animations then brings the update.
 */
#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/Gameplay.h"
#include "contexts/TreasurePortal.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Canvas.h"
#include "events/EventBadgeView.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "ui/widgets/CountdownView.h"
#include "util/CounterComponent.h"

namespace game {
namespace {

/// Beside the board: how many pickaxes the player has, and until when they are of use. Those found in this match count
/// when they have arrived.
class TreasurePortalGameplayWidgetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewDisable() override {
        // A later enabling starts as if nothing had been shown: Activate sees a change again, and
        // the first count is set without an animation.
        engine::CancelTweens(object());
        _content->object().SetActive(false);
        _isHere = _isInitialised = false;
    }

    void Activate() {
        const bool isHere = Board && FindEventMultiplier(C(), ExtraModule::TreasurePortal, Board->Index);
        // Activate is called for several kinds of change, so it goes on only when presence has
        // flipped; otherwise a running fade would be cut off.
        if (std::exchange(_isHere, isHere) == isHere) return;
        engine::CancelTweens(object());
        _content->alpha = 1;
        if (isHere) {
            _content->object().SetActive(true);
            // Makes UpdateCount set the number at once, even while the popup is pending.
            _isInitialised = false;
            return UpdateCount();
        }
        constexpr float FadeDuration = 1;
        // At a share of 0.25 the alpha is 0.75; the content is switched off only at the end.
        engine::StartTween(object(), {{FadeDuration, [this](float share) { _content->alpha = 1 - share; }}},
                           [this] { _content->object().SetActive(false); });
    }

    void UpdateCount() {
        const bool isTold = !IsShowingNowOrPending(C().popup(), EventsPopup::MinigameItemProgressPopup);
        if (!Config || (_isInitialised && !isTold)) return;
        // The first count takes 0 seconds, later ones 1. Without Config the flag stays false, so
        // the first amount to arrive is still set at once.
        _counter->CountTo(Config->Amount, std::exchange(_isInitialised, true) ? 1 : 0);
        _timer->alertFrom(Config.Get<CriticalDurationComponent>().From);
    }

    DataGroup<GameplayEntity, LevelInfoComponent> Board{*this, &TreasurePortalGameplayWidgetView::Activate,
                                                        AddedOrRemoved};
    DataGroup<GameInfoEntity, TreasurePortalInfoComponent> Boards{*this, &TreasurePortalGameplayWidgetView::Activate};
    DataGroup<TreasurePortalEntity, FeatureAvailableForUserComponent> Available{
        *this, &TreasurePortalGameplayWidgetView::Activate, AddedOrRemoved};
    DataGroup<TreasurePortalEntity, CollectedItemsComponent, CriticalDurationComponent> Config{
        *this, &TreasurePortalGameplayWidgetView::UpdateCount};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> Closed{*this,
                                                                   &TreasurePortalGameplayWidgetView::UpdateCount};

    engine::Ref<engine::CanvasGroup> _content;
    engine::Ref<CounterComponent> _counter;
    engine::Ref<CountdownView> _timer;
    bool _isHere = false, _isInitialised = false;
};

const engine::ComponentClass TreasurePortalGameplayWidgetView::type =
    engine::Describe<TreasurePortalGameplayWidgetView>("TreasurePortalGameplayWidgetView",
                                                       {{"content", &TreasurePortalGameplayWidgetView::_content},
                                                        {"quantity", &TreasurePortalGameplayWidgetView::_counter},
                                                        {"time", &TreasurePortalGameplayWidgetView::_timer}},
                                                       {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
