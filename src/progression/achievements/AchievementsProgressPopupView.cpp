/*
 * Shows the points a match has just brought, moving a bar from the old score to the new one. The
 * report travels on the popup's entity, and the stage it names is looked up in the ladder for
 * pictures and for the points needed. Opening paints the stage and starts the bar; opening and
 * closing both tell the animator how the lock is to end, which depends on the report's status and
 * on how far the match has got.
 */
#include "contexts/Achievements.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "match/MatchLevel.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/EndAnimationState.h"
#include "progression/achievements/Ladder.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"

namespace game {
namespace {

/// How far a match has brought the player towards the next prize of the board.
class AchievementsProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::AchievementProgress; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // Without a report there is neither a stage to look up nor a status to judge, so only the
        // base class handles the request.
        if (!popup.hasAchievementsScoreProgress()) return;
        if (request.Show) ShowStage(popup.achievementsScoreProgress());
        // Set again on closing, since the match may have moved on while the popup was open and the
        // prize then has to stay in place.
        object().GetComponent<engine::Animator>()->SetInt("LockState", static_cast<int>(EndOf(popup)));
    }

    /// The prize leaves for its own popup, unless the result of the match has come in between.
    EndAnimationState EndOf(const PopupEntity& popup) const {
        // The popup for the prize opens under the same two conditions as UnlockFlyAway; if they
        // change here, they have to change there, or a prize flies off and never arrives.
        if (!IsPrizeWon(popup.achievementsScoreProgress().Status)) return EndAnimationState::Locked;
        return PassedState(C().gameplay(), EndMatchState::ShowAchievedItem) ? EndAnimationState::UnlockInPlace
                                                                            : EndAnimationState::UnlockFlyAway;
    }

    void ShowStage(const AchievementsScoreProgressComponent& score) {
        const AchievementsEntity* stage = GetStage(C().achievements(), score.BenchmarkId);
        // If the ladder has no such stage, pictures and bar stay as they were.
        if (!stage) return;
        const UserVIType kind = stage->trigger().TriggerType;
        _triggerImage->sprite(IconOf(kind));
        _prizeImage->standIn(PictureOf(kind));
        _prizeImage->Show(stage->eventBenchmarkPrizeItem().PrizeUrl);
        Fill(score, stage->benchmark().Points);
    }

    /// From the score before the match to the one after it.
    void Fill(const AchievementsScoreProgressComponent& score, int points) {
        // The report is captured by value, as the tween runs on after the call. With 30 gained, a
        // total of 120 and 200 points needed, the bar goes from 90 / 200 = .45 to 120 / 200 = .6.
        const auto show = [this, score, points](float share) {
            const float gained = share * static_cast<float>(score.CurrentValue),
                        value = static_cast<float>(score.TotalValue - score.CurrentValue) + gained;
            _progressText->text(Format("{0} / {1}", static_cast<int>(value), points));
            _slider->value(points ? value / static_cast<float>(points) : 0);
        };
        // The old score has to stand there at once, because the tween begins with a pause of 2 and
        // doesn't call show until that is over.
        show(0);
        // A tween left from an earlier report would pull the same bar to another value.
        engine::CancelTweens(_slider->object());
        engine::StartTween(_slider->object(), {{2, {}}, {.67f, show, engine::Ease::OutQuad}});
    }

    engine::Ref<engine::Slider> _slider;
    engine::Ref<engine::Text> _progressText;
    engine::Ref<engine::Image> _triggerImage;
    engine::Ref<UrlImage> _prizeImage;
};

const engine::ComponentClass AchievementsProgressPopupView::type =
    engine::Describe<AchievementsProgressPopupView>("AchievementsProgressPopupView",
                                                    {{"bar", &AchievementsProgressPopupView::_slider},
                                                     {"score", &AchievementsProgressPopupView::_progressText},
                                                     {"trigger", &AchievementsProgressPopupView::_triggerImage},
                                                     {"prize", &AchievementsProgressPopupView::_prizeImage}},
                                                    {}, &PopupView::type);

}  // namespace
}  // namespace game
