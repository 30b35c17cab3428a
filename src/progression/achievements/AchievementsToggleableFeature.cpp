/*
 * Runs the ladder of a board from its request to the prizes in the lobby. Starting a level drops
 * the old ladder and asks for the new one, whose stages, score and board id then lie in the
 * achievements context for the views. Reports of points from a match are counted into that state
 * and open the score's popup; when this closes on a won prize, the prize's popup follows. Won
 * prizes are also queued for the lobby, and that queue outlives the ladder. Going back to the
 * lobby asks for the podium of the board played last.
 */
#include <algorithm>
#include <charconv>

#include "app/ToggleableFeature.h"
#include "backend/Ask.h"
#include "backend/records/AchievementBenchmark.h"
#include "backend/records/AchievementEventBenchmarkPrizeItem.h"
#include "backend/records/AchievementResponse.h"
#include "backend/records/AchievementTrigger.h"
#include "backend/records/GetAchievementIndicatorsResponseData.h"
#include "backend/requests/GetAchievementIndicatorsRequest.h"
#include "backend/requests/GetAchievementRequest.h"
#include "contexts/Achievements.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "gameflow/GameStates.h"
#include "gameflow/OnGameState.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "match/MatchLevel.h"
#include "popups/AfterPopups.h"
#include "popups/BriefPopups.h"
#include "popups/Bubbles.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "progression/achievements/Ladder.h"
#include "util/Logger.h"

namespace game {

// Drops the stages and the three single values that go with them. The prizes queued for the lobby
// and the podiums stay, as they are needed when the ladder is gone. The checks let it run with no
// ladder there.
static void ForgetLadder(AchievementsContext& achievements) {
    for (AchievementsEntity& stage : achievements.GetGroup(AchievementsMatcher::Benchmark()).entities())
        stage.Destroy();
    if (achievements.hasCurrentBenchmark()) achievements.RemoveCurrentBenchmark();
    if (achievements.hasCurrentBoardId()) achievements.RemoveCurrentBoardId();
    if (achievements.hasCurrentScore()) achievements.RemoveCurrentScore();
}

// The player's stage has to be one of those sent, which an empty list fails as well. Views look
// the current stage up by its id and use it without a check.
static bool HasPlaceOfPlayer(const AchievementResponse& ladder) {
    return ladder.LevelId > 0 &&
           std::ranges::count(ladder.Benchmarks, ladder.CurrentBenchmarkId, &AchievementBenchmark::Id) > 0;
}

static bool IsWhole(const AchievementBenchmark& stage) { return stage.Prize && stage.Trigger; }

/// The board's id comes last: views wait for it.
static void ShowLadder(AchievementsContext& achievements, const AchievementResponse& ladder) {
    // Both checks come before ForgetLadder, so a refused answer leaves the context as it was, and
    // a ladder is never half built.
    if (!HasPlaceOfPlayer(ladder))
        return Log().Warning("Response data is wrong! LevelId: {0}, CurrentBenchmarkId: {1}", ladder.LevelId,
                             ladder.CurrentBenchmarkId);
    if (!std::ranges::all_of(ladder.Benchmarks, IsWhole))
        return Log().Error("Benchmark or some of its properties (prize/trigger) are null");
    ForgetLadder(achievements);
    for (const AchievementBenchmark& stage : ladder.Benchmarks) {
        // Can be dereferenced, like the trigger below, because IsWhole has held for all stages.
        const AchievementEventBenchmarkPrizeItem& prize = *stage.Prize;
        AchievementsEntity& entity = achievements.CreateEntity();
        entity.AddBenchmark(stage.Id, stage.Points, stage.Title, stage.Order);
        entity.AddEventBenchmarkPrizeItem(prize.PrizeTitle, prize.PrizeAmount, prize.PrizeType, prize.PrizeUrl);
        entity.AddTrigger(stage.Trigger->TriggerTitle, stage.Trigger->TriggerPoints, stage.Trigger->VirtualItemType);
    }
    achievements.ReplaceCurrentBenchmark(ladder.CurrentBenchmarkId);
    achievements.ReplaceCurrentScore(ladder.Score);
    // Kept as text, since prizes and podiums compare boards as strings: level 12 becomes "12".
    achievements.ReplaceCurrentBoardId(std::to_string(ladder.LevelId));
}

static void LadderFeature(ecs::Feature& ladder, Contexts& contexts) {
    AchievementsContext& achievements = contexts.achievements();
    // The handlers run long after this function has returned, so the subscription is kept by the
    // feature and not in a local variable.
    auto& question = ladder.Keep<engine::Subscription>();

    ladder.On("CleanupEssentialAchievementsDataOnStartLevelSystem", contexts.gameFlow(),
              {GameFlowMatcher::StartLevel()}, [&] {
                  // During a match the ladder stays: without a current score Count would ignore
                  // the reports still to come.
                  if (!contexts.gameplay().hasMatch()) ForgetLadder(achievements);
              });
    // Whoever has gone on to another board meanwhile doesn't see the ladder of this one.
    ladder.On("UpdateAchievementsOnStartLevelSystem", contexts.gameFlow(), {GameFlowMatcher::StartLevel()},
              [&](const GameFlowEntity& entity) {
                  // Ended before the board is looked at, so that a board without a ladder also
                  // puts an end to the earlier question.
                  question.End();
                  const std::string& board = entity.startLevel().LevelKey;
                  int id = 0;
                  // A key that doesn't begin with a number, or holds one too large, leaves id at
                  // 0, and nothing is asked. "12" gives 12.
                  std::from_chars(board.data(), board.data() + board.size(), id);
                  if (entity.startLevel().IsAchievements && id)
                      question =
                          AskPatiently(contexts, GetAchievementRequest{id},
                                       [&](const AchievementResponse& answer) { ShowLadder(achievements, answer); });
              });
}

static void AskForIndicators(Contexts& contexts, const std::string& board) {
    // The board is captured by value: the answer comes later, when the caller's string may already
    // name another board.
    AskAndWait(contexts, GetAchievementIndicatorsRequest{board}, [&contexts, board](const auto& answer) {
        if (answer)
            UpdatePodium(contexts.achievements(), board, answer->PodiumIndication);
        else
            Log().Warning("Error during making GetAchievementIndicatorsRequest for level {0}. ", board);
    });
}

/// Of the same kind a board keeps one.
static void KeepForLobby(AchievementsContext& achievements, const AchievementsEntity& stage) {
    // Present whenever Count gets here, because the score it checks for is set and removed
    // together with the board's id. The prize keeps this id and so can find its podium after the
    // ladder has gone.
    const std::string& board = achievements.currentBoardId().Value;
    const UserVIType kind = stage.trigger().TriggerType;
    // An entry that is already there keeps its picture: of two cups won on a board before the
    // lobby, the lobby shows the first.
    for (const AchievementsEntity& entity : achievements.GetGroup(AchievementsMatcher::ShowItemInLobby()).entities())
        if (entity.showItemInLobby().LevelId == board && entity.showItemInLobby().PrizeType == kind) return;
    achievements.CreateEntity().AddShowItemInLobby(board, kind, stage.eventBenchmarkPrizeItem().PrizeUrl);
}

// Brings the ladder up to date with a report. The total replaces the score and is not added to it,
// so counting a report twice does no harm to the score. StageCompleted also moves the player on,
// while Achieved queues the prize and leaves the current stage alone.
static void Count(AchievementsContext& achievements, const AchievementsScoreProgressComponent& score) {
    if (!achievements.hasCurrentScore()) return;
    achievements.ReplaceCurrentScore(score.TotalValue);
    if (!IsPrizeWon(score.Status)) return;
    const AchievementsEntity* stage = GetStage(achievements, score.BenchmarkId);
    if (!stage) return Log().Error("Benchmark with id: {0} doesn't exist!", score.BenchmarkId);
    KeepForLobby(achievements, *stage);
    if (score.Status != AchievementStatus::StageCompleted) return;
    // The next stage is the one whose Order is higher by exactly 1: after 2 comes 3. If there is
    // none, as on top of the ladder, the completed stage stays current and IsCompleted judges it
    // by the score.
    for (const AchievementsEntity* next : Stages(achievements))
        if (next->benchmark().Order == stage->benchmark().Order + 1)
            return achievements.ReplaceCurrentBenchmark(next->benchmark().Id);
}

// Opens the popup for one report, the one with the lowest total. Reports without a gain, or
// outside of gameplay, are passed over. The stage is checked first, because the popup would have
// nothing to paint without it.
static void ShowScore(Contexts& contexts) {
    const AchievementsScoreProgressComponent* score = FirstScore(contexts.achievements());
    if (!score || score->CurrentValue <= 0 || IsNotIn(contexts.gameFlow(), GameState::Gameplay)) return;
    if (!GetStage(contexts.achievements(), score->BenchmarkId))
        return Log().Error("Benchmark with id {0} not found!", score->BenchmarkId);
    // The report goes onto the popup's entity, where the view and the popup for the prize read it.
    if (PopupEntity* popup = OpenPopup(contexts.popup(), ProgressionPopup::AchievementProgress)) popup->Put(*score);
}

static void ScoreFeature(ecs::Feature& score, Contexts& contexts) {
    AchievementsContext& achievements = contexts.achievements();

    // Count is handed a report, whereas ShowScore below picks one itself. Several reports are
    // therefore all counted but share one popup.
    score.On("AchievementsProgressUpdateSystem", achievements, {AchievementsMatcher::AchievementsScoreProgress()},
             [&](const AchievementsEntity& report) { Count(achievements, report.achievementsScoreProgress()); });
    score.On("ShowAchievementsProgressPopupSystem", achievements, {AchievementsMatcher::AchievementsScoreProgress()},
             [&] { ShowScore(contexts); });
    OnPopupOpened(score, "ShowAchievementTokenBubbleSystem", contexts, {ProgressionPopup::AchievementProgress},
                  [&] { ShowBubble(contexts.popup(), BubbleAlias::AchievementTokenProgress); });
    OnPopupClosed(score, "CloseAchievementTokenBubbleSystem", contexts, {ProgressionPopup::AchievementProgress},
                  [&] { CloseBubble(contexts.popup(), BubbleAlias::AchievementTokenProgress); });
    // In the lobby the board's podium shows the score, and the next result brings a popup of its own.
    const auto close = [&] { ClosePopup(contexts.popup(), ProgressionPopup::AchievementProgress); };
    OnGameState(score, "CloseAchievementsProgressPopupInLobbySystem", contexts, GameState::Lobby, close);
    OnPopupClosed(score, "CloseAchievementsProgressPopupWithResultSystem", contexts,
                  {MatchPopup::EndGameYouWon, MatchPopup::YouLost}, close);
    // Other news of the match wait for a report: it stays no longer than its popup.
    score.EachFrame("CleanUpAchievementsProgressSystem", [&] {
        // While the popup exists its reports stay, and IsScoreWaiting stays true. Reports that
        // opened no popup are dropped here, too, so nothing waits for them for good. Count and
        // ShowScore have to see a report before this does.
        if (GetPopupEntity(contexts.popup(), ProgressionPopup::AchievementProgress)) return;
        for (AchievementsEntity& report :
             achievements.GetGroup(AchievementsMatcher::AchievementsScoreProgress()).entities())
            report.Destroy();
    });
}

/// What a completed stage has brought follows its score, unless the result of the match has come in between.
static void ItemFeature(ecs::Feature& item, Contexts& contexts) {
    PopupContext& popups = contexts.popup();

    // The bar takes 2 + .67 = 2.67 to pause and climb, which has to fit into these 4.
    ClosePopupAfter(item, "StartAutoCloseAchievementsProgressPopupSystem", contexts,
                    ProgressionPopup::AchievementProgress, 4);
    // The result of the match waits for it: a tap anywhere is enough.
    item.On("EndAchievementsProgressWithTapSystem", contexts.input(), {InputMatcher::MouseUp()}, [&] {
        // In other states of the match a tap leaves the popup to its timer.
        if (IsIn(contexts.gameplay(), EndMatchState::ShowAchievedItem))
            ClosePopup(popups, ProgressionPopup::AchievementProgress);
    });
    // Reacts to the closing of the score's popup, when its entity still carries the report. A
    // report without a won prize ends here, and so does one that the result of the match has
    // overtaken. The report is passed on, as the next popup finds its stage through it.
    item.On("ItemAchievedShowPopupSystem", popups, {PopupMatcher::PopupRequest()}, [&](const PopupEntity& popup) {
        if (popup.popupRequest().Alias != ProgressionPopup::AchievementProgress || popup.popupRequest().Show ||
            !popup.hasAchievementsScoreProgress() || !IsPrizeWon(popup.achievementsScoreProgress().Status) ||
            PassedState(contexts.gameplay(), EndMatchState::ShowAchievedItem))
            return;
        if (PopupEntity* prize = OpenPopup(popups, ProgressionPopup::VirtualItemAchieved))
            prize->Put(popup.achievementsScoreProgress());
    });
    // Of this time the flight in takes .6, so the prize rests for about 2.29 before closing sends
    // it away.
    ClosePopupAfter(item, "ItemAchievedPopupTimerStartSystem", contexts, ProgressionPopup::VirtualItemAchieved, 2.89);
    // The lobby shows it first of all, unless the score comes later than the player.
    InQuietLobby(
        item, "ShowLateAchievedItemSystem", contexts, [&] { return NextPrizeToShow(contexts.achievements()); },
        [&] { OpenPopup(popups, ProgressionPopup::LobbyVirtualItemAchieved); });
}

/// Some boards have a ladder: matches there bring points, and each stage a prize that is shown below the board in the
/// lobby.
void AchievementsToggleableFeature(ecs::Feature& features, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    auto& achievements =
        features.Add<ToggleableFeature>("Achievements", true, gameInfo, GameInfoMatcher::Config(),
                                        [&](GameInfoEntity&) { return IsAchievementsFeatureOn(gameInfo); });
    achievements.Add(LadderFeature, contexts);
    OnGameState(achievements, "UpdatePodiumsOnBackToLobbySystem", contexts, GameState::Lobby, [&] {
        // Nothing has been played yet, for example when the player first comes to the lobby. The
        // level may also be unknown, hence the check for null below.
        if (!contexts.gameFlow().hasLastPlayedLevel()) return;
        const std::string& board = contexts.gameFlow().lastPlayedLevel().Index;
        const GameInfoEntity* level = GetLevelInfo(gameInfo, board);
        if (level && level->levelInfo().IsAchievements) AskForIndicators(contexts, board);
    });
    achievements.Add(ScoreFeature, contexts);
    achievements.Add(ItemFeature, contexts);
}

}  // namespace game
