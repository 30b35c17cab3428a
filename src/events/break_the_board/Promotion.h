#pragma once

#include <memory>
#include <string>
#include <vector>

/// For some days everybody breaks the same board: matches there bring points, and each stage that they complete a
/// prize.
namespace game {

class BreakTheBoardContext;
class Contexts;
struct BenchmarkPrize;
struct BtbBenchmarkComponent;
struct BtbBenchmarkData;
struct LevelInfoComponent;
struct ScoreProgressComponent;

/// Whether it is that board.
bool IsBtb(BreakTheBoardContext& promotion, const std::string& levelKey);
/// Also true of a challenge's step that is played on it.
bool IsBtb(BreakTheBoardContext& promotion, const LevelInfoComponent& board);
/// It is a board like others again, until the server names the next.
void CloseBoard(Contexts& contexts);

/// The first stage first.
std::vector<const BtbBenchmarkComponent*> Stages(BreakTheBoardContext& promotion);
/// Null without such a stage.
const BtbBenchmarkComponent* GetStage(BreakTheBoardContext& promotion, const std::string& id);

/// Null without a prize.
std::shared_ptr<BenchmarkPrize> PrizeOf(const BtbBenchmarkData& stage);

/// How far points fill the bar of a stage.
struct BenchmarkProgress {
    int Order;
    float From, To, Total;
};
/// A gain can complete several stages; the first one first.
std::vector<BenchmarkProgress> ProgressOf(BreakTheBoardContext& promotion, const ScoreProgressComponent& gain);

}  // namespace game
