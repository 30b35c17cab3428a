#pragma once

#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "progression/AchievementStatus.h"
#include "progression/UserVIType.h"

/// What can be won on the board that was chosen last, stage by stage. A stage is one entity with its Benchmark, its
/// Trigger and its EventBenchmarkPrizeItem.
namespace game {

class AchievementsContext;
class AchievementsEntity;
class Contexts;
struct AchievementsScoreProgressComponent;

/// The first stage first; empty while there is no ladder.
std::vector<const AchievementsEntity*> Stages(AchievementsContext& achievements);
/// Null when it is none of this ladder.
const AchievementsEntity* GetStage(AchievementsContext& achievements, const std::string& benchmarkId);
const AchievementsEntity* CurrentStage(AchievementsContext& achievements);
/// Also the current one, once the score has reached it.
bool IsCompleted(AchievementsContext& achievements, const AchievementsEntity& stage);

/// Whether these points have completed their stage.
bool IsPrizeWon(AchievementStatus status);
/// Of several reports the one that is told first; null when there is none.
const AchievementsScoreProgressComponent* FirstScore(AchievementsContext& achievements);
/// Of this ladder or of the broken board: other news of the match is told after it or not at all.
bool IsScoreWaiting(Contexts& contexts);

/// A prize that waits to be shown in the lobby, the first to be shown; null when there is none.
const AchievementsEntity* NextPrizeToShow(AchievementsContext& achievements);
/// It has arrived below its board, even before the server says so.
void LightLantern(AchievementsContext& achievements);

/// Dice, cups and mascots; none for other things.
engine::SpritePtr IconOf(UserVIType kind);
/// Stands in for the picture of a prize.
engine::SpritePtr PictureOf(UserVIType kind);

}  // namespace game
