/*
 * Keeps the game's copy of the promotion current and turns score updates into popups. One feature
 * asks the server at the start and after level infos were updated, stores the answer in the
 * BreakTheBoard context and counts down to its timeout. Another stores score updates, makes a
 * report entity of points gained and announces completed stages. Reports feed the progress popup;
 * those that come while it is showing are summed up in one kept component and become a new report
 * when the popup is gone. A switch in the config governs these features and the one that ends the
 * promotion.
 */
#include "app/ToggleableFeature.h"

#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/BTBTriggerSection.h"
#include "backend/records/BreakTheBoardData.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/Trigger.h"
#include "backend/requests/GetBreakTheBoardRequest.h"
#include "contexts/Backend.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "engine/scene/Stage.h"
#include "events/break_the_board/Promotion.h"
#include "gameflow/GameStates.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Turns.h"
#include "popups/BriefPopups.h"
#include "popups/Bubbles.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

// FeatureRules is a function type, so this declares a function and not an object. Its body is in
// PromotionEndFeature.cpp.
FeatureRules PromotionEndFeature;

// Zero means that the server's time isn't known yet; CountDown relies on that value to do nothing.
static std::int64_t ServerTime(GameFlowContext& gameFlow) {
    return gameFlow.hasApiServerTime() ? gameFlow.apiServerTime().CurrentTime : 0;
}

/// Stages that the server doesn't name any more stay until the promotion ends.
static void TakeOver(BreakTheBoardContext& promotion, const BtbBenchmarkData& stage) {
    // Stages are matched by id, so a repeated answer changes the known entity instead of adding a
    // second one with the same id.
    BreakTheBoardEntity* entity = nullptr;
    for (BreakTheBoardEntity& known : promotion.GetGroup(BreakTheBoardMatcher::BtbBenchmark()).entities())
        if (known.btbBenchmark().Id == stage.Id) entity = &known;
    if (!entity) entity = &promotion.CreateEntity();
    entity->ReplaceBtbBenchmark(stage.Id, stage.Points, stage.Order, stage.Title, PrizeOf(stage));
}

static void TakeOver(Contexts& contexts, const BreakTheBoardData& data) {
    // A board counts as running when it has an id other than "0", at least one stage and one
    // trigger, and a timeout still ahead. While the server's time is unknown it counts as 0, so a
    // positive timeout passes.
    const bool isRunning = !data.LevelId.empty() && data.LevelId != "0" && !data.Benchmarks.empty() &&
                           !data.EventTriggers.empty() && data.Timeout > ServerTime(contexts.gameFlow());
    // An answer without a running board changes nothing here. What is stored is removed by
    // CloseBoard and EndPromotion.
    if (!isRunning) return;
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    promotion.ReplaceTriggerIcon(data.EventImage, data.EventImageTexture);
    promotion.ReplaceBoardId(data.LevelId);
    promotion.ReplaceTimeout(data.Timeout);
    promotion.ReplaceScore(data.Score);
    // The answer has no news of a completed stage, so the status starts as SameLevel. BtbTimerView
    // then treats the board as not yet broken.
    promotion.ReplaceCurrentBenchmark(data.CurrentBenchmarkId, BreakTheBoardStatus::SameLevel);
    std::vector<Trigger> triggers;
    for (const auto& [title, points] : data.EventTriggers) triggers.push_back({title, points});
    promotion.ReplaceTriggers(triggers);
    for (const BtbBenchmarkData& stage : data.Benchmarks) TakeOver(promotion, stage);
}

static void AskForPromotion(Contexts& contexts, engine::Subscription& nextTry) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    // One request at a time: the start, a level update and a retry can all lead here. The flag is
    // cleared as soon as an answer or a failure comes back, before either is handled, so that the
    // retry isn't turned away by it.
    if (promotion.isUpdateInProgress()) return;
    promotion.isUpdateInProgress(true);
    AskAndWait(contexts, GetBreakTheBoardRequest(), [&](const auto& answer) {
        promotion.isUpdateInProgress(false);
        if (answer)
            TakeOver(contexts, *answer);
        else
            nextTry = engine::Stage::current().After(SecondsToNextTry, [&] { AskForPromotion(contexts, nextTry); });
    });
}

/// Follows the server's clock.
static void CountDown(Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    const std::int64_t now = ServerTime(contexts.gameFlow());
    // Without a known time the difference would be meaningless, and without a timeout there is no
    // board to count for. CloseBoard removes the timeout, so later ticks end here and don't close
    // the board again.
    if (!now || !promotion.hasTimeout()) return;
    // With a timeout of 1000 and a clock at 940 the timer gets 60. At 1000 or later the board is
    // closed.
    const std::int64_t left = promotion.timeout().Value - now;
    if (left > 0)
        promotion.ReplaceTimer({left});
    else
        CloseBoard(contexts);
}

static void PromotionDataFeature(ecs::Feature& data, Contexts& contexts) {
    // Kept by the feature, because the callbacks hold a reference to it long after this function
    // has returned.
    auto& nextTry = data.Keep<engine::Subscription>();
    const auto ask = [&] { AskForPromotion(contexts, nextTry); };
    data.AtStart("InitBreakTheBoardSystem", ask);
    // CloseBoard sets this flag, so its removal after the level infos were updated also leads to
    // the question for the next board.
    data.On("LevelUpdateCompletedSystem", contexts.gameInfo(), {Removed(GameInfoMatcher::UpdateLevelInfos())}, ask);
    data.On("BreakTheBoardTimerTickSystem", contexts.gameFlow(), {GameFlowMatcher::ApiServerTime()},
            [&] { CountDown(contexts); });
}

/// The server names the stage that was reached; the one before it is completed. Of a broken board it names the last.
static const BtbBenchmarkComponent* CompletedStage(BreakTheBoardContext& promotion,
                                                   const ScoreProgressComponent& gain) {
    // Returns null after logging, so that a failed lookup can be logged and returned in one
    // statement.
    const auto missing = [](const char* key, const auto& value) {
        Log().Error(
            "BreakTheBoardUpdateBenchmarkCompleteSystem.UpdateBreakTheBoardScore benchmark with {0} {1} not "
            "found!",
            key, value);
        return nullptr;
    };
    const BtbBenchmarkComponent* reached = GetStage(promotion, gain.BenchmarkId);
    if (!reached) return missing("id", gain.BenchmarkId);
    // For a broken board there is no further stage to be reached, so the named stage is itself the
    // completed one.
    if (gain.Status == BreakTheBoardStatus::BreakTheBoard) return reached;
    // When the stage with order 3 is reached, the one with order 2 is announced. The orders must
    // follow each other without gaps, or the lookup ends in the error below.
    for (const BtbBenchmarkComponent* stage : Stages(promotion))
        if (stage->Order + 1 == reached->Order) return stage;
    return missing("order", reached->Order - 1);
}

/// After the match the bar says it well enough.
static void AnnounceStage(Contexts& contexts, const ScoreProgressComponent& gain) {
    if (gain.Status != BreakTheBoardStatus::LevelUp && gain.Status != BreakTheBoardStatus::BreakTheBoard) return;
    const BtbBenchmarkComponent* stage = CompletedStage(contexts.breakTheBoard(), gain);
    // The popup belongs to a running match: outside the gameplay state, or when the match hasn't
    // started or is over, nothing is opened and no sound is played.
    if (!stage || IsNotIn(contexts.gameFlow(), GameState::Gameplay) ||
        !MatchIs(contexts.gameplay(), MatchStatus::Started))
        return;
    PopupEntity* popup = OpenPopup(contexts.popup(), EventsPopup::BtbBenchmarkCompleted);
    // OpenPopup may give no entity; then the sound is left out as well, so that it isn't heard
    // without its popup.
    if (!popup) return;
    popup->AddShowBenchmarkCompletedPopup(stage->Id, gain.Status);
    contexts.sound().CreateEntity().AddPlaySound(GameSoundKey::BoardBroken);
}

/// Together with points that wait to be told.
static void ShowProgress(Contexts& contexts, ScoreProgressComponent gain) {
    if (IsNotIn(contexts.gameFlow(), GameState::Gameplay)) return;
    PopupEntity* popup = OpenPopup(contexts.popup(), EventsPopup::BreakTheBoardProgress);
    // When no new popup was opened, the existing entity takes the points.
    if (!popup) popup = GetPopupEntity(contexts.popup(), EventsPopup::BreakTheBoardProgress);
    // If 30 points still wait there and 20 come in, the popup tells of 50. Total, stage and status
    // are those of the newer report, which is why gain is a copy that may be changed.
    if (popup->hasScoreProgress()) gain.CurrentValue += popup->scoreProgress().CurrentValue;
    popup->Put(gain);
}

static void PromotionScoreFeature(ecs::Feature& score, Contexts& contexts) {
    BreakTheBoardContext& promotion = contexts.breakTheBoard();
    // The cleanup below captures this by value, as the local is gone by the time it runs.
    const auto reports = promotion.GetGroup(BreakTheBoardMatcher::ScoreProgress());
    // What comes while other points are told is told after them.
    auto& next = score.Keep<ScoreProgressComponent>();

    score.On("BreakTheBoardScoreUpdateSystem", contexts.backend(), {BackendMatcher::UpdateBreakTheBoardData()},
             [&](const BackendEntity& update) {
                 const auto& [gained, total, stage, status] = update.updateBreakTheBoardData();
                 promotion.ReplaceScore(total);
                 promotion.ReplaceCurrentBenchmark(stage, status);
                 // An update without a gain still refreshes score and stage, but makes no report.
                 // ProgressOf would have no stretch to show for it.
                 if (gained > 0) promotion.CreateEntity().AddScoreProgress(gained, total, stage, status);
                 // Done even without a gain, since the status alone decides whether a stage is
                 // announced.
                 AnnounceStage(contexts, {gained, total, stage, status});
             });
    score.On("ShowBreakTheBoardProgressSystem", promotion, {BreakTheBoardMatcher::ScoreProgress()},
             [&](const BreakTheBoardEntity& report) {
                 ScoreProgressComponent gain = report.scoreProgress();
                 // Changing the points of a showing popup would restart its animation, so they are
                 // put aside.
                 if (!IsShowingNow(contexts.popup(), EventsPopup::BreakTheBoardProgress))
                     return ShowProgress(contexts, gain);
                 // Gains are added up while the rest is taken from the latest report: 10 and then
                 // 15 points leave 25 with the second total.
                 gain.CurrentValue += next.CurrentValue;
                 next = gain;
             });
    OnPopupOpened(score, "ShowBtbBubbleProgressSystem", contexts, {EventsPopup::BreakTheBoardProgress},
                  [&] { ShowBubble(contexts.popup(), BubbleAlias::BtbTokenProgress); });
    OnPopupClosed(score, "CloseBtbBubbleProgressSystem", contexts, {EventsPopup::BreakTheBoardProgress},
                  [&] { CloseBubble(contexts.popup(), BubbleAlias::BtbTokenProgress); });
    // Other news of the match wait for a report: it stays no longer than its popup.
    score.EachFrame("CleanupBreakTheBoardProgressSystem", [&, reports] {
        // As long as the popup entity exists, the reports stay. Once it is gone they are destroyed
        // before the waiting points become a new report; the other way round, the new one could be
        // destroyed in the same pass.
        if (GetPopupEntity(contexts.popup(), EventsPopup::BreakTheBoardProgress)) return;
        for (BreakTheBoardEntity& report : reports.entities()) report.Destroy();
        // The exchange empties the kept points, so that they are told once.
        if (next.CurrentValue > 0) promotion.CreateEntity().Put(std::exchange(next, {}));
    });
    ClosePopupAfter(score, "StartAutoCloseBreakTheBoardProgressSystem", contexts, EventsPopup::BreakTheBoardProgress,
                    2.5);
    ClosePopupAfter(score, "BtbBenchmarkCompletedTimerStartSystem", contexts, EventsPopup::BtbBenchmarkCompleted, 2.89);
}

/// Once a week everybody breaks the same board. The server counts; the game keeps a copy and tells the player of it.
void BreakTheBoardToggleableFeature(ecs::Feature& features, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    auto& promotion =
        features.Add<ToggleableFeature>("Break The Board", false, gameInfo, GameInfoMatcher::Config(),
                                        [&](GameInfoEntity&) { return IsBreakTheBoardFeatureOn(gameInfo); });
    // Added to the switched feature and not to the outer one, so that the config switch applies to
    // these three together.
    promotion.Add(PromotionDataFeature, contexts);
    promotion.Add(PromotionScoreFeature, contexts);
    promotion.Add(PromotionEndFeature, contexts);
}

}  // namespace game
