/*
 * Fills the card that a board with a ladder shows before play. The arrival or removal of the
 * board's id in the achievements context leads to UpdatedLadder, which reads the stages, the
 * current one and the score and turns them into Steps, one for a row. The rows paint themselves
 * from their Steps, the pedestal gets a lantern per stage, and the current stage's trigger goes to
 * labels of its own. Progress is not kept in the view: it is worked out from the context at each
 * update. The buttons are bound apart from the view, at the end.
 */
#include "app/DataGroup.h"
#include "contexts/Achievements.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollOptimizeView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "lobby/PregamePopupView.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/achievements/AchievementsPedestalView.h"
#include "progression/achievements/Ladder.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "views/AchievementsPregamePopupView.h"

namespace game {
namespace {

/// A stage of the ladder as the player finds it.
struct Step {
    // The components are held by value, so a row can be painted without reaching back to the
    // stage's entity, which is destroyed when the ladder changes.
    achievements::BenchmarkComponent stage;
    achievements::TriggerComponent trigger;
    achievements::EventBenchmarkPrizeItemComponent prize;
    bool isCurrent, isCompleted;
    // Points to print for this stage: all of them once it is completed, the player's score if it
    // is the current one, otherwise 0.
    int score;
};

class AchievementsBenchmarkItem final : public engine::Component {
public:
    static const engine::ComponentClass type;

    // Sets all eight fields, so a row that is given another Step keeps nothing of the former one.
    // A new field has to be set here on both outcomes, too, not just when its condition holds.
    void UpdateInfo(const Step& step) {
        _stageHighlight->SetActive(step.isCurrent);
        _completed->SetActive(step.isCompleted);
        _stageNameLabel->text(step.stage.Title);
        _prizeNameLabel->text(step.prize.PrizeTitle);
        _prizeImage->standIn(PictureOf(step.trigger.TriggerType));
        _prizeImage->Show(step.prize.PrizeUrl);
        _triggerIcon->sprite(IconOf(step.trigger.TriggerType));
        _scoreLabel->text(Format("{0}/{1}", step.score, step.stage.Points));
        // A stage of 0 points gets an empty bar instead of a division by zero. The cast comes
        // before the division, since whole numbers would give 0 until the stage is full: 50 of 200
        // has to be .25.
        _progressBarSlider->value(step.stage.Points ? static_cast<float>(step.score) / step.stage.Points : 0);
    }

private:
    engine::Ref<engine::SceneObject> _stageHighlight, _completed;
    engine::Ref<engine::Text> _stageNameLabel, _prizeNameLabel, _scoreLabel;
    engine::Ref<UrlImage> _prizeImage;
    engine::Ref<engine::Image> _triggerIcon;
    engine::Ref<engine::Slider> _progressBarSlider;
};

// The initializer of a static member may name private fields, so they can be listed here and still
// stay private.
const engine::ComponentClass AchievementsBenchmarkItem::type = engine::Describe<AchievementsBenchmarkItem>(
    "AchievementsBenchmarkItem", {{"highlight", &AchievementsBenchmarkItem::_stageHighlight},
                                  {"completed", &AchievementsBenchmarkItem::_completed},
                                  {"stage", &AchievementsBenchmarkItem::_stageNameLabel},
                                  {"prize-name", &AchievementsBenchmarkItem::_prizeNameLabel},
                                  {"score", &AchievementsBenchmarkItem::_scoreLabel},
                                  {"prize", &AchievementsBenchmarkItem::_prizeImage},
                                  {"trigger", &AchievementsBenchmarkItem::_triggerIcon},
                                  {"bar", &AchievementsBenchmarkItem::_progressBarSlider}});

/// The card of a board with a ladder. That may come later than the card, or not at all.
class AchievementsPregamePopupView final : public PregamePopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::AchievementsPregamePopup; }

    // Watches the board's id alone, which is written after the stages, the current stage and the
    // score; by then all of them can be read. A new score by itself doesn't repaint the card.
    DataGroup<AchievementsEntity, achievements::CurrentBoardIdComponent> Ladder{
        *this, &AchievementsPregamePopupView::UpdatedLadder, AddedOrRemoved};

private:
    void UpdatedLadder();
    void ShowTrigger(const achievements::TriggerComponent& trigger);

    engine::Ref<engine::SceneObject> _ladder, _waiting, _trigger;
    engine::Ref<engine::ScrollView> _scroll;
    // Held by the view because the delayed callback captures this.
    engine::Subscription _scrolling;
    engine::Ref<engine::ScrollOptimizeView> _stages;
    engine::Ref<AchievementsPedestalView> _pedestal;
    engine::Ref<engine::Text> _triggerNameLabel, _triggerPoints;
    engine::Ref<engine::Image> _triggerIcon;
};

const engine::ComponentClass AchievementsPregamePopupView::type =
    engine::Describe<AchievementsPregamePopupView>("AchievementsPregamePopupView",
                                                   {{"ladder", &AchievementsPregamePopupView::_ladder},
                                                    {"waiting", &AchievementsPregamePopupView::_waiting},
                                                    {"scroll", &AchievementsPregamePopupView::_scroll},
                                                    {"stages", &AchievementsPregamePopupView::_stages},
                                                    {"pedestal", &AchievementsPregamePopupView::_pedestal},
                                                    {"trigger", &AchievementsPregamePopupView::_trigger},
                                                    {"trigger-name", &AchievementsPregamePopupView::_triggerNameLabel},
                                                    {"trigger-points", &AchievementsPregamePopupView::_triggerPoints},
                                                    {"trigger-icon", &AchievementsPregamePopupView::_triggerIcon}},
                                                   {}, &PregamePopupView::type);

/// The highest stage is on top, the current one in sight.
void AchievementsPregamePopupView::UpdatedLadder() {
    // With no ladder the card switches to its waiting part and returns before anything is read:
    // the current score and stage are removed along with the board's id.
    _ladder->SetActive(static_cast<bool>(Ladder));
    _trigger->SetActive(static_cast<bool>(Ladder));
    _waiting->SetActive(!Ladder);
    if (!Ladder) return;
    AchievementsContext& achievements = C().achievements();
    const AchievementsEntity* current = CurrentStage(achievements);
    const int score = static_cast<int>(achievements.currentScore().Value);

    std::vector<Step> steps;
    std::vector<AchievementsPedestalView::Lantern> lanterns;
    // Stages come in ascending order and are inserted in front, so the number of steps so far is
    // the stage's distance from the bottom of the list.
    float place = 0;
    for (const AchievementsEntity* stage : Stages(achievements)) {
        const bool isCompleted = IsCompleted(achievements, *stage);
        if (stage == current) place = static_cast<float>(steps.size());
        steps.insert(steps.begin(), {stage->benchmark(), stage->trigger(), stage->eventBenchmarkPrizeItem(),
                                     stage == current, isCompleted,
                                     isCompleted        ? stage->benchmark().Points
                                     : stage == current ? score
                                                        : 0});
        // Of several stages of a kind the last counts here.
        lanterns.insert(lanterns.begin(), {stage->trigger().TriggerType, isCompleted});
    }
    // Runs from 0 for the lowest stage to 1 for the highest: the third of five has place 2 and
    // gets 2 / 4 = .5. A single stage would divide by zero and gets 1.
    const float part = steps.size() > 1 ? place / static_cast<float>(steps.size() - 1) : 1;
    // When the rows have their places.
    _scrolling = engine::rx::Frames(2)([this, part](engine::Unit) { _scroll->normalizedPosition({0, part}); });
    // The steps are moved away here, so their number has to be used before this.
    _stages->InitScrollItems<AchievementsBenchmarkItem>(std::move(steps));
    // Show takes the first lantern of a kind, which is the highest stage after the inserts in
    // front: with a cup won at order 1 and another still open at order 4, the cup's lantern stays
    // dark.
    _pedestal->Show(lanterns);
    // Needs no check for null: an answer whose current stage isn't among its stages is refused
    // before the board's id is set.
    ShowTrigger(current->trigger());
}

void AchievementsPregamePopupView::ShowTrigger(const achievements::TriggerComponent& trigger) {
    _triggerNameLabel->text(trigger.Title);
    _triggerPoints->text(Format("+{0}", trigger.Points));
    _triggerIcon->sprite(IconOf(trigger.TriggerType));
}

// Both handlers hold the contexts by reference, so the contexts have to outlive them.
const ViewInput input(ViewsLookup::AchievementsPregamePopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::AchievementsPregamePopupView;
    on.OnClick(CloseButton, [&] { CloseByButton(contexts.popup(), ProgressionPopup::AchievementsPregamePopup); });
    on.OnClick(PlayButton, [&] {
        PlayFromCard(contexts, ProgressionPopup::AchievementsPregamePopup, OutOfCoinsCaseEnum::AchievementsPregame);
    });
});

}  // namespace
}  // namespace game
