/*
 * Answers questions about the ladder from what lies in the achievements context: its stages in
 * order, the current one, what is completed, which report or prize comes next. Lookups by id and
 * the test for completion build on the sorted list. LightLantern alone changes the context, and
 * the last functions give the sprites for a kind.
 */
#include "progression/achievements/Ladder.h"

#include <algorithm>

#include "contexts/Achievements.h"
#include "contexts/BreakTheBoard.h"
#include "contexts/Contexts.h"
#include "engine/render/Sprite.h"

namespace game {

std::vector<const AchievementsEntity*> Stages(AchievementsContext& achievements) {
    std::vector<const AchievementsEntity*> stages;
    for (const AchievementsEntity& stage : achievements.GetGroup(AchievementsMatcher::Benchmark()).entities())
        stages.push_back(&stage);
    // Stages with the same Order keep the order the group gave them.
    std::ranges::stable_sort(stages, {}, [](const AchievementsEntity* stage) { return stage->benchmark().Order; });
    return stages;
}

const AchievementsEntity* GetStage(AchievementsContext& achievements, const std::string& benchmarkId) {
    for (const AchievementsEntity* stage : Stages(achievements))
        if (stage->benchmark().Id == benchmarkId) return stage;
    return nullptr;
}

const AchievementsEntity* CurrentStage(AchievementsContext& achievements) {
    return achievements.hasCurrentBenchmark() ? GetStage(achievements, achievements.currentBenchmark().Id) : nullptr;
}

// Stages below the current one are completed, those above are not. The current one is judged by
// the score, as the top stage has no successor to move on to. With order 2 current at 200 points,
// a score of 150 completes just order 1, and 200 completes order 2 as well.
bool IsCompleted(AchievementsContext& achievements, const AchievementsEntity& stage) {
    const AchievementsEntity* current = CurrentStage(achievements);
    if (!current) return false;
    return &stage == current ? achievements.currentScore().Value >= stage.benchmark().Points
                             : stage.benchmark().Order < current->benchmark().Order;
}

bool IsPrizeWon(AchievementStatus status) {
    return status == AchievementStatus::StageCompleted || status == AchievementStatus::Achieved;
}

// Of totals 90 and 120 it picks 90, the earlier state of a growing score. The pointer leads into
// the report and ends with it.
const AchievementsScoreProgressComponent* FirstScore(AchievementsContext& achievements) {
    const AchievementsScoreProgressComponent* first = nullptr;
    for (const AchievementsEntity& report :
         achievements.GetGroup(AchievementsMatcher::AchievementsScoreProgress()).entities())
        if (!first || report.achievementsScoreProgress().TotalValue < first->TotalValue)
            first = &report.achievementsScoreProgress();
    return first;
}

bool IsScoreWaiting(Contexts& contexts) {
    return contexts.breakTheBoard().GetGroup(BreakTheBoardMatcher::ScoreProgress()).count() > 0 ||
           contexts.achievements().GetGroup(AchievementsMatcher::AchievementsScoreProgress()).count() > 0;
}

// Takes whichever entry the group gives first. Showing and lighting both go through here, so they
// mean the same prize as long as the queue is unchanged.
static AchievementsEntity* FindPrizeToShow(AchievementsContext& achievements) {
    for (AchievementsEntity& prize : achievements.GetGroup(AchievementsMatcher::ShowItemInLobby()).entities())
        return &prize;
    return nullptr;
}

const AchievementsEntity* NextPrizeToShow(AchievementsContext& achievements) { return FindPrizeToShow(achievements); }

void LightLantern(AchievementsContext& achievements) {
    AchievementsEntity* prize = FindPrizeToShow(achievements);
    if (!prize) return;
    // These are references into the prize's component, so the prize may not be destroyed until the
    // loop is done with them.
    const auto& [board, kind, picture] = prize->showItemInLobby();
    for (AchievementsEntity& place : achievements.GetGroup(AchievementsMatcher::PodiumIndication()).entities())
        if (place.podiumIndication().LevelId == board && place.podiumIndication().Type == kind)
            place.ReplacePodiumIndication(board, kind, true);
    // Goes even if no podium matched, since callers loop until the queue is empty.
    prize->Destroy();
}

namespace {

struct Kind {
    UserVIType type;
    const char *icon, *picture;
};

}  // namespace

constexpr Kind kinds[] = {{UserVIType::Dice, "icons/dice", "dice/ivory-store"},
                          {UserVIType::Cup, "icons/cup", "cups/leather-store"},
                          {UserVIType::Mascot, "icons/mascot", "mascots/snail"}};

// The member pointer chooses between icon and picture, so both share one search. A kind that isn't
// in the table gives null.
static engine::SpritePtr Find(UserVIType type, const char* Kind::*picture) {
    const Kind* kind = std::ranges::find(kinds, type, &Kind::type);
    return kind != std::end(kinds) ? engine::Sprite::Find(kind->*picture) : nullptr;
}

engine::SpritePtr IconOf(UserVIType kind) { return Find(kind, &Kind::icon); }
engine::SpritePtr PictureOf(UserVIType kind) { return Find(kind, &Kind::picture); }

}  // namespace game
