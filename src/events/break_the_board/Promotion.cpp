/*
 * Holds the shared rules of the promotion: which board it is, how it is closed, how its stages are
 * ordered and found, and how a gain is spread over them. The functions keep no state; they read
 * and change the contexts they are given. Stages and GetStage return pointers into the stage
 * entities, so a result must not be kept once those entities may be destroyed.
 */
#include "events/break_the_board/Promotion.h"

#include <algorithm>
#include <ranges>

#include "backend/records/BenchmarkPrize.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/BtbBenchmarkPrizeData.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/LevelInfos.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"

namespace game {

bool IsBtb(BreakTheBoardContext& promotion, const std::string& levelKey) {
    return promotion.hasBoardId() && promotion.boardId().Value == levelKey;
}

bool IsBtb(BreakTheBoardContext& promotion, const LevelInfoComponent& board) {
    return IsBtb(promotion, GetRealLevelIndex(board));
}

void CloseBoard(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    // Each component is checked before its removal, because CloseBoard runs both at the timeout
    // and at the end of the promotion, and the second call finds them gone.
    if (promotion.hasBoardId()) promotion.RemoveBoardId();
    if (promotion.hasTimeout()) promotion.RemoveTimeout();
    if (promotion.hasTimer()) promotion.RemoveTimer();
    CloseByButton(contexts.popup(), EventsPopup::BtbPregamePopup);
    // Asks for new level infos. When that flag is removed again, the promotion is asked for as
    // well.
    contexts.gameInfo().isUpdateLevelInfos(true);
}

std::vector<const BtbBenchmarkComponent*> Stages(BreakTheBoardContext& promotion) {
    std::vector<const BtbBenchmarkComponent*> stages;
    for (const BreakTheBoardEntity& stage : promotion.GetGroup(BreakTheBoardMatcher::BtbBenchmark()).entities())
        stages.push_back(&stage.btbBenchmark());
    // The group promises no order by stage, while ProgressOf needs the stages sorted.
    std::ranges::stable_sort(stages, {}, &BtbBenchmarkComponent::Order);
    return stages;
}

const BtbBenchmarkComponent* GetStage(BreakTheBoardContext& promotion, const std::string& id) {
    for (const BtbBenchmarkComponent* stage : Stages(promotion))
        if (stage->Id == id) return stage;
    return nullptr;
}

std::shared_ptr<BenchmarkPrize> PrizeOf(const BtbBenchmarkData& stage) {
    if (!stage.Prize) return nullptr;
    const auto& [title, amount, type, url] = *stage.Prize;
    return std::make_shared<BenchmarkPrize>(BenchmarkPrize{title, amount, type, url});
}

std::vector<BenchmarkProgress> ProgressOf(BreakTheBoardContext& promotion, const ScoreProgressComponent& gain) {
    const BtbBenchmarkComponent* reached = GetStage(promotion, gain.BenchmarkId);
    if (!reached) return {};
    std::vector<BenchmarkProgress> progress;
    // From the last stage back to where the points began.
    std::int64_t left = gain.CurrentValue;
    for (const BtbBenchmarkComponent* stage : Stages(promotion) | std::views::reverse) {
        // Stages beyond the reached one have no points, and once the gain is used up the earlier
        // ones have no part in it.
        if (stage->Order > reached->Order || left <= 0) continue;
        // Points count from zero in each stage. Take a gain of 50 that reaches stage 2 with a
        // total of 30, after a stage 1 of 100 points: stage 2 runs from 0 to 30, which leaves 20,
        // and stage 1 from 80 to 100.
        const std::int64_t to = stage == reached ? gain.TotalValue : stage->Points;
        const std::int64_t from = std::max<std::int64_t>(0, to - left);
        // The walk goes backwards, so inserting at the front puts the first stage first again.
        progress.insert(progress.begin(), {stage->Order, static_cast<float>(from), static_cast<float>(to),
                                           static_cast<float>(stage->Points)});
        left -= to - from;
    }
    return progress;
}

}  // namespace game
