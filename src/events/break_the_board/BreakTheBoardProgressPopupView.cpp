/*
 * Animates the points gained in a match on a slider. ProgressOf splits the gain into one stretch
 * per stage; Fill turns these into tween steps that run one after another, and Show draws one
 * moment of one stretch. The tweens belong to the bar's object, so an update first cancels what
 * still runs there. When the popup is hidden, the end state is drawn at once.
 */
#include <cmath>

#include "app/DataGroup.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Popup.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "events/break_the_board/Promotion.h"
#include "popups/EventsPopup.h"
#include "popups/views/PopupView.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {
namespace {

/// The points of a match: they fill the bar stage by stage, once their token has arrived there.
class BreakTheBoardProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<BreakTheBoardEntity, TriggerIconComponent> TriggerIcon{*this,
                                                                     &BreakTheBoardProgressPopupView::UpdatedIcon};

    PopupAlias GetPopupAlias() const override { return EventsPopup::BreakTheBoardProgress; }

private:
    void UpdatedIcon() { _token->Show(TriggerIcon->TriggerIconUrl); }

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // The points are put on the popup entity after it was opened, so an update without them
        // has nothing to draw yet.
        if (!popup.hasScoreProgress()) return;
        const std::vector<BenchmarkProgress> stages = ProgressOf(C().breakTheBoard(), popup.scoreProgress());
        if (stages.empty()) return Log().Error("Benchmark with id {0} not found!", popup.scoreProgress().BenchmarkId);
        // A new gain or the closing popup can come in the middle of a run. Steps left over from
        // before would go on writing to the same bar and texts.
        engine::CancelTweens(_bar->object());
        // Who goes early has still seen all of it.
        if (!request.Show) return Show(stages.back(), 1);
        // Shows the starting point of the first stretch, which stays in view while the token is
        // still on its way.
        Show(stages.front(), 0);
        Fill(stages);
    }

    /// The more stages, the faster; the last one takes a second.
    void Fill(const std::vector<BenchmarkProgress>& stages) {
        constexpr float flight = 1.5f;
        // The first step has no function: it just waits 1.5 seconds for the token.
        std::vector<engine::TweenStep> steps{{flight, {}}};
        // A float, so that 1 / left isn't cut to a whole number. Three stages take 1/3, 1/2 and 1
        // second, because left-- gives 3, 2 and 1. The stage is captured by value, since the
        // vector is gone before the steps run.
        auto left = static_cast<float>(stages.size());
        for (const BenchmarkProgress& stage : stages)
            steps.push_back({1 / left--, [this, stage](float share) { Show(stage, share); }});
        engine::StartTween(_bar->object(), std::move(steps));
    }

    void Show(const BenchmarkProgress& stage, float share) {
        // Halfway from 80 to 100 of 100 the score is 90 and the bar stands at 0.9. The text cuts
        // fractions off, so it shows whole points.
        const float score = std::lerp(stage.From, stage.To, share);
        _stage->text(Format("STAGE {0}", stage.Order));
        _progress->text(Format("{0} / {1}", static_cast<int>(score), static_cast<int>(stage.Total)));
        // A stage without points would mean a division by zero; its bar stays empty.
        _bar->value(stage.Total > 0 ? score / stage.Total : 0);
    }

    engine::Ref<engine::Slider> _bar;
    engine::Ref<engine::Text> _stage, _progress;
    engine::Ref<UrlImage> _token;
};

const engine::ComponentClass BreakTheBoardProgressPopupView::type =
    engine::Describe<BreakTheBoardProgressPopupView>("BreakTheBoardProgressPopupView",
                                                     {{"bar", &BreakTheBoardProgressPopupView::_bar},
                                                      {"stage", &BreakTheBoardProgressPopupView::_stage},
                                                      {"progress", &BreakTheBoardProgressPopupView::_progress},
                                                      {"token", &BreakTheBoardProgressPopupView::_token}},
                                                     {}, &PopupView::type);

}  // namespace
}  // namespace game
