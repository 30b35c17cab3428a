/*
 * Fills the card of the promotion with its stages, the ways to score and the time left. The popup
 * view watches three components of the promotion, and a change of one redraws only the part that
 * belongs to it. For the two lists it gathers plain records, joins the promotion's icon to each
 * and hands them to a scroll list, whose row classes draw them in UpdateInfo. The score has no
 * watcher of its own: it is read when the stages are built. Clicks on the card either close it or
 * go on to play.
 */
#include <algorithm>

#include "app/DataGroup.h"
#include "backend/records/BenchmarkPrize.h"
#include "backend/records/Trigger.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollOptimizeView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "events/break_the_board/Promotion.h"
#include "lobby/BoardCard.h"
#include "lobby/PregamePopupView.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "views/BTBPregamePopupView.h"

namespace game {
namespace {

/// A stage as the player finds it.
struct StageInfo {
    // A copy, so a row doesn't depend on the promotion's own stage once the list is built.
    BtbBenchmarkComponent stage;
    std::string token;
    // Never both. A stage that is neither still lies ahead.
    bool isCurrent, isCompleted;
    // Counted for the current stage only, and 0 for the others.
    std::int64_t score;
};

// A row of the stage list. UpdateInfo switches its parts off as well as on, so nothing of an
// earlier stage stays in sight if the row gets another one.
class BreakTheBoardDescriptionBenchmarkItem final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void UpdateInfo(const StageInfo& info) {
        _completed->SetActive(info.isCompleted);
        _current->SetActive(info.isCurrent);
        // Completes the choice: exactly one of the three marks is on.
        _ahead->SetActive(!info.isCurrent && !info.isCompleted);
        for (const auto& token : _tokens) token->Show(info.token);
        _stageName->text(info.stage.StageTitle);
        // A completed stage arrives with a score of 0, so its progress is hidden rather than shown
        // as empty.
        _progress->SetActive(!info.isCompleted);
        _progressText->text(Format("{0}/{1}", info.score, info.stage.Points));
        // A score of 30 out of 120 gives 0.25. The cast keeps whole-number division from making
        // that 0, and a stage without points gets an empty bar instead of a division by zero.
        _progressBar->value(info.stage.Points ? static_cast<float>(info.score) / info.stage.Points : 0);
        _prize->SetActive(info.stage.Prize != nullptr);
        // A stage may have no prize. Its texts then keep their old content, but the whole block is
        // hidden.
        if (info.stage.Prize) ShowPrize(*info.stage.Prize);
    }

private:
    void ShowPrize(const BenchmarkPrize& prize) {
        const bool areCoins = prize.PrizeType == EventBenchmarkPrizeItemType::Coins;
        _prizeName->text(prize.PrizeTitle);
        // Of coins there is one picture for all.
        _prizeImage->Show(areCoins ? "" : prize.PrizeUrl);
        // The count is written for coins too, but with the badge off it stays out of sight.
        _badge->SetActive(!areCoins);
        _badgeCount->text(Format("X{0}", prize.PrizeAmount));
    }

    engine::Ref<engine::SceneObject> _completed, _current, _ahead, _progress, _prize, _badge;
    engine::Ref<engine::Text> _stageName, _progressText, _prizeName, _badgeCount;
    engine::Ref<engine::Slider> _progressBar;
    engine::Ref<UrlImage> _prizeImage;
    // Several pictures in one row, and each shows the same token.
    std::vector<engine::Ref<UrlImage>> _tokens;
};

const engine::ComponentClass BreakTheBoardDescriptionBenchmarkItem::type =
    engine::Describe<BreakTheBoardDescriptionBenchmarkItem>(
        "BreakTheBoardDescriptionBenchmarkItem", {{"completed", &BreakTheBoardDescriptionBenchmarkItem::_completed},
                                                  {"current", &BreakTheBoardDescriptionBenchmarkItem::_current},
                                                  {"ahead", &BreakTheBoardDescriptionBenchmarkItem::_ahead},
                                                  {"tokens", &BreakTheBoardDescriptionBenchmarkItem::_tokens},
                                                  {"stage", &BreakTheBoardDescriptionBenchmarkItem::_stageName},
                                                  {"progress", &BreakTheBoardDescriptionBenchmarkItem::_progress},
                                                  {"score", &BreakTheBoardDescriptionBenchmarkItem::_progressText},
                                                  {"bar", &BreakTheBoardDescriptionBenchmarkItem::_progressBar},
                                                  {"prize", &BreakTheBoardDescriptionBenchmarkItem::_prize},
                                                  {"prize-name", &BreakTheBoardDescriptionBenchmarkItem::_prizeName},
                                                  {"prize-image", &BreakTheBoardDescriptionBenchmarkItem::_prizeImage},
                                                  {"badge", &BreakTheBoardDescriptionBenchmarkItem::_badge},
                                                  {"count", &BreakTheBoardDescriptionBenchmarkItem::_badgeCount}});

// The icon belongs to the promotion, not to the trigger, so the rows of one list share the same
// address.
struct TriggerInfo {
    Trigger trigger;
    std::string token;
};

/// A way to score.
class BreakTheBoardDescriptionTriggerItem final : public engine::Component {
public:
    static const engine::ComponentClass type;

    void UpdateInfo(const TriggerInfo& info) {
        _triggerName->text(info.trigger.TriggerTitle);
        _triggerPoints->text(std::to_string(info.trigger.TriggerPoints));
        _token->Show(info.token);
    }

private:
    engine::Ref<engine::Text> _triggerName, _triggerPoints;
    engine::Ref<UrlImage> _token;
};

const engine::ComponentClass BreakTheBoardDescriptionTriggerItem::type =
    engine::Describe<BreakTheBoardDescriptionTriggerItem>(
        "BreakTheBoardDescriptionTriggerItem", {{"title", &BreakTheBoardDescriptionTriggerItem::_triggerName},
                                                {"points", &BreakTheBoardDescriptionTriggerItem::_triggerPoints},
                                                {"token", &BreakTheBoardDescriptionTriggerItem::_token}});

/// The card of the board that everybody breaks: how far the player has come, and what brings points there.
class BTBPregamePopupView final : public PregamePopupView {
public:
    static const engine::ComponentClass type;

    // Each group calls its method when its component changes, and that method reads the new value
    // through the group.
    DataGroup<BreakTheBoardEntity, CurrentBenchmarkComponent> CurrentBenchmark{*this,
                                                                               &BTBPregamePopupView::UpdatedStages};
    DataGroup<BreakTheBoardEntity, TriggersComponent> Triggers{*this, &BTBPregamePopupView::UpdatedTriggers};
    DataGroup<BreakTheBoardEntity, TimerComponent> Timer{*this, &BTBPregamePopupView::UpdatedTimer};

    PopupAlias GetPopupAlias() const override { return EventsPopup::BtbPregamePopup; }

private:
    void ShowTerms(const LevelInfoComponent& board) override {
        PregamePopupView::ShowTerms(board);
        // For a place called "harbour" this finds "places/harbour-card".
        _place->sprite(engine::Sprite::Find("places/" + PlaceOf(board) + "-card"));
    }

    void UpdatedStages();
    void UpdatedTriggers() {
        std::vector<TriggerInfo> triggers;
        for (const Trigger& trigger : Triggers->EventTriggers)
            triggers.push_back({trigger, C().breakTheBoard().triggerIcon().TriggerIconUrl});
        // The list takes the records over; the local vector isn't used after this.
        _triggers->InitScrollItems<BreakTheBoardDescriptionTriggerItem>(std::move(triggers));
    }
    void UpdatedTimer() { _timeLeft->text(FormatTimeSpanDHMS(Timer->Value)); }

    engine::Ref<engine::Image> _place, _cracks;
    engine::Ref<engine::ScrollView> _scroll;
    // Holds the scroll that waits for its frame. The next update of the stages puts a new one in
    // its place.
    engine::Subscription _scrolling;
    engine::Ref<engine::ScrollOptimizeView> _stages, _triggers;
    engine::Ref<engine::Text> _timeLeft;
};

const engine::ComponentClass BTBPregamePopupView::type =
    engine::Describe<BTBPregamePopupView>("BTBPregamePopupView",
                                          {{"place", &BTBPregamePopupView::_place},
                                           {"cracks", &BTBPregamePopupView::_cracks},
                                           {"scroll", &BTBPregamePopupView::_scroll},
                                           {"stages", &BTBPregamePopupView::_stages},
                                           {"triggers", &BTBPregamePopupView::_triggers},
                                           {"time-left", &BTBPregamePopupView::_timeLeft}},
                                          {}, &PregamePopupView::type);

/// The highest stage is on top, the current one in sight.
void BTBPregamePopupView::UpdatedStages() {
    BreakTheBoardContext& promotion = C().breakTheBoard();
    // May be null. Then no stage counts as current or completed.
    const BtbBenchmarkComponent* current = GetStage(promotion, CurrentBenchmark->Value);
    std::vector<StageInfo> stages;
    int completed = 0;
    for (const BtbBenchmarkComponent* stage : Stages(promotion)) {
        // The current stage is recognised by its address, so GetStage must hand out the same
        // objects that Stages lists. The stages before it count as completed, by their order and
        // not by the score.
        const bool isCurrent = stage == current, isCompleted = current && stage->Order < current->Order;
        completed += isCompleted;
        // Putting each stage in front reverses the list: 1, 2, 3 becomes 3, 2, 1. For the highest
        // to be on top, Stages has to begin with the lowest.
        stages.insert(stages.begin(), {*stage, promotion.triggerIcon().TriggerIconUrl, isCurrent, isCompleted,
                                       isCurrent ? promotion.score().Value : 0});
    }
    constexpr int allCracks = 3;
    // The picture runs from 1 to 3: no completed stage gives crack-1, one gives crack-2, and from
    // two on it stays at crack-3.
    _cracks->sprite(engine::Sprite::Find(Format("breaking/crack-{0}", std::min(completed + 1, allCracks))));
    // The share of the way up from the lowest row: with five stages, two of them completed, it is
    // 2 / 4 = 0.5. With a single stage or none there is nothing to divide by, so it is 1. It has
    // to be worked out here, before the list is moved away below.
    const float part = stages.size() > 1 ? static_cast<float>(completed) / static_cast<float>(stages.size() - 1) : 1;
    // When the rows have their places.
    _scrolling = engine::rx::Frames(2)([this, part](engine::Unit) { _scroll->normalizedPosition({0, part}); });
    _stages->InitScrollItems<BreakTheBoardDescriptionBenchmarkItem>(std::move(stages));
}

// Both handlers keep a reference to the contexts, so these must outlive the input system's
// handlers.
const ViewInput input(ViewsLookup::BTBPregamePopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BTBPregamePopupView;
    on.OnClick(CloseBtn, [&] { CloseByButton(contexts.popup(), EventsPopup::BtbPregamePopup); });
    on.OnClick(PlayBtn, [&] { PlayFromCard(contexts, EventsPopup::BtbPregamePopup, OutOfCoinsCaseEnum::BtBPregame); });
});

}  // namespace
}  // namespace game
