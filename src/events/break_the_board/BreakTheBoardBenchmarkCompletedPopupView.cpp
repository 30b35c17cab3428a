/*
 * Fills the popup that announces a completed stage. PopupUpdated needs both a shown request and
 * the completed-stage component on the popup entity; it then looks the stage up by id in the
 * promotion context and writes the title and the prize from it. The token picture comes on its own
 * path, through a data group on the trigger icon, so it doesn't depend on a stage being found.
 */
#include "app/DataGroup.h"
#include "backend/records/BenchmarkPrize.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "events/break_the_board/Promotion.h"
#include "popups/EventsPopup.h"
#include "popups/views/PopupView.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "util/Numbers.h"

namespace game {
namespace {

/// Says during a match that a stage of the board is done, or all of it.
class BreakTheBoardBenchmarkCompletedPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    DataGroup<BreakTheBoardEntity, TriggerIconComponent> TriggerIcon{
        *this, &BreakTheBoardBenchmarkCompletedPopupView::UpdatedIcon};

    PopupAlias GetPopupAlias() const override { return EventsPopup::BtbBenchmarkCompleted; }

private:
    void UpdatedIcon() { _token->Show(TriggerIcon->MaterialTextureUrl); }

    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // AnnounceStage adds the component after it has opened the popup; an update without it
        // leaves title and prize as they are.
        if (request.Show && popup.hasShowBenchmarkCompletedPopup()) Show(popup.showBenchmarkCompletedPopup());
    }

    void Show(const ShowBenchmarkCompletedPopupComponent& completed) {
        const BtbBenchmarkComponent* stage = GetStage(C().breakTheBoard(), completed.BenchmarkId);
        if (!stage) return Log().Error("PopupUpdated: no such benchmark {0}", completed.BenchmarkId);
        const bool isBroken = completed.Status == BreakTheBoardStatus::BreakTheBoard;
        // A broken board has one fixed title; otherwise the stage's own title is used, so "Stage
        // 2" gives "Stage 2 completed".
        _title->text(isBroken ? "BOARD IS BROKEN" : Format("{0} completed", stage->StageTitle));
        // A stage may have no prize at all, hence the null check first. With a prize other than
        // coins the whole prize object is hidden, and the text in _coins is left unchanged.
        const bool areCoins = stage->Prize && stage->Prize->PrizeType == EventBenchmarkPrizeItemType::Coins;
        _prize->SetActive(areCoins);
        if (areCoins) _coins->text(ToBalanceFormat(stage->Prize->PrizeAmount));
    }

    engine::Ref<engine::Text> _title, _coins;
    engine::Ref<engine::SceneObject> _prize;
    engine::Ref<UrlImage> _token;
};

const engine::ComponentClass BreakTheBoardBenchmarkCompletedPopupView::type =
    engine::Describe<BreakTheBoardBenchmarkCompletedPopupView>(
        "BreakTheBoardBenchmarkCompletedPopupView",
        {{"title", &BreakTheBoardBenchmarkCompletedPopupView::_title},
         {"coins", &BreakTheBoardBenchmarkCompletedPopupView::_coins},
         {"prize", &BreakTheBoardBenchmarkCompletedPopupView::_prize},
         {"token", &BreakTheBoardBenchmarkCompletedPopupView::_token}},
        {}, &PopupView::type);

}  // namespace
}  // namespace game
