/*
 * Shows the challenge's progress as a text and an optional bar, and the time that is left. Two
 * data groups are each tied to a method that writes their component into the fields, and the
 * description at the end binds those fields to names.
 */
#include "app/DataGroup.h"
#include "contexts/Challenge.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "util/Format.h"
#include "util/TimeSpan.h"

namespace game {
namespace {

/// How far the player is on the road, and how long it stays open. What it holds is there only while time is left.
class ChallengeProgressWidgetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<ChallengeEntity, ChallengeTimerComponent> Timer{*this, &ChallengeProgressWidgetView::UpdatedTimer};
    DataGroup<ChallengeEntity, ChallengeProgressComponent> Progress{*this,
                                                                    &ChallengeProgressWidgetView::UpdatedProgress};

private:
    void UpdatedTimer() {
        // Switches the children and not the object itself, so the view stays active and can bring
        // them back when a timer with time left comes.
        for (engine::SceneObject* part : object().children()) part->SetActive(Timer->RemainingTime > 0);
        const TimeSpan left = TimeSpan::FromSeconds(Timer->RemainingTime);
        _timerField->text(_isShort ? FormatTimeSpanShortDHMS(left) : FormatTimeSpan(left));
    }

    void UpdatedProgress() {
        const auto [passed, total] = Progress.Get<ChallengeProgressComponent>();
        // A ladder without steps gives a total of 0. The fields then keep what they showed, and
        // the division below never has a zero under it.
        if (total <= 0) return;
        _progressField->text(Format("{0}/{1}", passed, total));
        // Cast before dividing, as whole numbers would give 0 until the last step: 2 of 5 is 0.4.
        if (_progressSlider) _progressSlider->value(static_cast<float>(passed) / static_cast<float>(total));
    }

    engine::Ref<engine::Text> _timerField, _progressField;
    engine::Ref<engine::Slider> _progressSlider;
    bool _isShort = false;
};

// Only the bar is optional; time and count are used without a check.
const engine::ComponentClass ChallengeProgressWidgetView::type = engine::Describe<ChallengeProgressWidgetView>(
    "ChallengeProgressWidgetView",
    {{"time", &ChallengeProgressWidgetView::_timerField},
     {"count", &ChallengeProgressWidgetView::_progressField},
     {"bar", &ChallengeProgressWidgetView::_progressSlider, engine::Optional},
     {"short", &ChallengeProgressWidgetView::_isShort}},
    {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
