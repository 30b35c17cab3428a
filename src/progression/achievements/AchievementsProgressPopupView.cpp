#include "contexts/Achievements.h"
#include "contexts/Popup.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "popups/views/PopupView.h"
#include "progression/achievements/Ladder.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"

namespace game {
namespace {

/// How far a match has brought the player towards the next prize of the board.
class AchievementsProgressPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return PopupAlias::AchievementProgress; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        if (request.Show && popup.hasAchievementsScoreProgress()) ShowStage(popup.achievementsScoreProgress());
    }

    void ShowStage(const AchievementsScoreProgressComponent& score) {
        const AchievementsEntity* stage = GetStage(C().achievements(), score.BenchmarkId);
        if (!stage) return;
        const UserVIType kind = stage->trigger().TriggerType;
        _triggerImage->sprite(IconOf(kind));
        _prizeImage->standIn(PictureOf(kind));
        _prizeImage->Show(stage->eventBenchmarkPrizeItem().PrizeUrl);
        Fill(score, stage->benchmark().Points);
    }

    /// From the score before the match to the one after it.
    void Fill(const AchievementsScoreProgressComponent& score, int points) {
        const auto show = [this, score, points](float share) {
            const float gained = share * static_cast<float>(score.CurrentValue),
                        value = static_cast<float>(score.TotalValue - score.CurrentValue) + gained;
            _progressText->text(Format("{0} / {1}", static_cast<int>(value), points));
            _slider->value(points ? value / static_cast<float>(points) : 0);
        };
        show(0);
        engine::CancelTweens(_slider->object());
        engine::StartTween(_slider->object(), {{2, {}}, {.8f, show, engine::Ease::OutQuad}});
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
