/*
 * Ends the promotion and hands out its prizes. The server's end data is taken once and turned into
 * a prize component on a popup entity, which waits there without a request until the featured
 * queue or a quiet lobby shows it. Closing that popup clears the promotion's data; if no stage has
 * a prize, it is cleared at once.
 */
#include "app/Features.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "backend/records/breaktheboard/BenchmarkPrizeSection.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Popup.h"
#include "events/break_the_board/Promotion.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/AfterPopups.h"
#include "popups/EventsPopup.h"
#include "util/Logger.h"

namespace game {

// Goes further than CloseBoard, which leaves score, triggers and stages in place. The checks let
// it run when parts are already gone.
static void EndPromotion(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    Log().Info("Btb Ended");
    CloseBoard(contexts);
    ClosePopup(contexts.popup(), EventsPopup::BreakTheBoardProgress);
    if (promotion.hasScore()) promotion.RemoveScore();
    if (promotion.hasTriggers()) promotion.RemoveTriggers();
    if (promotion.hasCurrentBenchmark()) promotion.RemoveCurrentBenchmark();
    for (BreakTheBoardEntity& stage : promotion.GetGroup(BreakTheBoardMatcher::BtbBenchmark()).entities())
        stage.Destroy();
}

/// They lie on the popup that is to show them. Null when there are none.
static PopupEntity* FindPrizes(PopupContext& popups) {
    for (PopupEntity& popup : popups.GetGroup(PopupMatcher::EndPromotionPrize()).entities()) return &popup;
    return nullptr;
}

static void TakeEnd(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    // Called at the start as well as on change, so that end data which came before the feature
    // started isn't missed.
    if (!promotion.hasUpdateBtbPromotionEndData()) return;
    // Copied before the component is removed, because the loop below still reads it. Removing it
    // keeps the same end from being taken twice.
    const auto end = promotion.updateBtbPromotionEndData().UpdateBtbPromotionEnd;
    promotion.RemoveUpdateBtbPromotionEndData();
    std::vector<breaktheboard::BenchmarkPrizeSection> prizes;
    for (const BtbBenchmarkData& stage : end->Benchmarks)
        if (stage.Prize) prizes.push_back({stage.Id, stage.Order, PrizeOf(stage)});
    if (prizes.empty()) {
        Log().Info("Btb Ended without benchmarks completed");
        return EndPromotion(contexts);
    }
    // An entity that already carries prizes is used again, so a repeated end replaces them and
    // doesn't lead to a second popup.
    PopupEntity* known = FindPrizes(contexts.popup());
    (known ? *known : contexts.popup().CreateEntity()).ReplaceEndPromotionPrize(prizes, end->TotalCount);
}

static FeaturedStepStart ShowPrizes(Contexts& contexts) {
    PopupEntity* prizes = FindPrizes(contexts.popup());
    // A request on the entity means that the popup has already been asked for. The queue and the
    // lobby both call this function, and whichever comes second stops here.
    if (!prizes || prizes->hasPopupRequest()) return FeaturedStepStart::NothingToShow;
    // Points that led to them are told before, or never.
    ClosePopup(contexts.popup(), EventsPopup::BreakTheBoardProgress);
    // The request goes on the very entity that holds the prizes, so that the popup finds them
    // there.
    ReplacePopupRequest(*prizes, EventsPopup::BtbPromotionEnd, true);
    return FeaturedStepStart::Shown;
}

static const FeaturedStep prizes({.Alias = FeaturedQueueStepAlias::BtbPromotionEnd,
                                  .Show = ShowPrizes,
                                  .EndsWhenGone = {EventsPopup::BtbPromotionEnd}});

/// When all is over, the player gets the prizes of the stages that were completed, as soon as there is time for them.
void PromotionEndFeature(ecs::Feature& end, Contexts& contexts) {
    end.AtStart("InitializeUpdateBtbPromotionEndSystem", [&] { TakeEnd(contexts); });
    end.On("UpdateBtbPromotionEndSystem", contexts.breakTheBoard(), {BreakTheBoardMatcher::UpdateBtbPromotionEndData()},
           [&] { TakeEnd(contexts); });
    // The condition is the found entity itself: null means that there is nothing to show. The
    // result of ShowPrizes isn't needed here, since no queue waits for it.
    InQuietLobby(
        end, "OnEventShowBtbPromotionEndPopupSystem", contexts, [&] { return FindPrizes(contexts.popup()); },
        [&] { ShowPrizes(contexts); });
    // The stages are destroyed only after the popup has closed, not when its prizes are first
    // shown.
    OnPopupClosed(end, "OnCloseBtbPromotionEndPopupSystem", contexts, {EventsPopup::BtbPromotionEnd},
                  [&] { EndPromotion(contexts); });
}

}  // namespace game
