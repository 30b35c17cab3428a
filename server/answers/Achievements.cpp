/*
 * Leads players up a board's ladder of stages and tells clients how far they are. A won match adds
 * points to the board's BoardScore, gives the prize when a stage is reached and leaves the news in
 * EventsUpdate for an answer to carry. The requests compare the same score with the constant
 * ladder. Score and Stage belong together: Stage counts the stages reached and is at once the
 * index of the next, so code that sets one must keep the other in step.
 */
#include "server/answers/Achievements.h"

#include <algorithm>

#include "backend/records/AchievementBenchmark.h"
#include "backend/records/AchievementEventBenchmarkPrizeItem.h"
#include "backend/records/AchievementResponse.h"
#include "backend/records/AchievementTrigger.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/GetAchievementIndicatorsResponseData.h"
#include "backend/records/UpdateAchievementsData.h"
#include "backend/requests/GetAchievementIndicatorsRequest.h"
#include "backend/requests/GetAchievementRequest.h"
#include "practice/Achievements.h"
#include "progression/UserVIType.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Items.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game::practice {

namespace {

// Points are totals since the start of the board, not since the stage before, and must rise within
// a board.
struct Stage {
    int board;
    const char* title;
    int points;
    UserVIType token;
    /// 0 where the prize is coins.
    int item;
    int coins = 0;
};

}  // namespace

/// A board's stages one after the other.
constexpr Stage stages[] = {
    {1, "A familiar face", 30, UserVIType::Dice, 4},
    {1, "A seat of your own", 90, UserVIType::Cup, 13},
    {1, "Friend of the house", 200, UserVIType::Mascot, 23},
    {4, "Off the boat", 30, UserVIType::Mascot, 22},
    {4, "Sea legs", 90, UserVIType::Dice, 5},
    {4, "Keeper of the light", 200, UserVIType::Cup, 14},
    {7, "First light", 30, UserVIType::Cup, 12},
    {7, "Stargazer", 90, UserVIType::Mascot, 24},
    {7, "Night owl", 200, UserVIType::Dice, 0, 25'000},
    {7, "A star of your own", 400, UserVIType::Dice, 6},
};
// Smaller than the gap between neighbouring stages, so that one win can't reach two of them:
// progress checks just one.
constexpr int pointsOfWin = 10;

// Keeps the order of the table, on which the indices in Stage rest. An unknown board gives an
// empty ladder.
static std::vector<Stage> StagesOf(int boardId) {
    std::vector<Stage> own(std::begin(stages), std::end(stages));
    std::erase_if(own, [&](const Stage& stage) { return stage.board != boardId; });
    return own;
}

// Adds an empty score when the board has none yet, so even a look can change the player. Don't
// hold the reference across a call for another board, which may add an entry.
static practice::BoardScore& ScoreOf(Player& player, int boardId) {
    auto& boards = player.Get<practice::Achievements>().Boards;
    const auto found = std::ranges::find(boards, boardId, &practice::BoardScore::BoardId);
    return found != boards.end() ? *found : boards.emplace_back(practice::BoardScore{boardId, 0, 0});
}

/// Of several stages of a kind the first counts.
std::vector<PodiumIndicationData> PodiumOf(Player& player, int boardId) {
    std::vector<PodiumIndicationData> podium;
    int order = 0;
    for (const Stage& stage : StagesOf(boardId)) {
        const int type = static_cast<int>(stage.token);
        // The order counts skipped stages too. On board 7 the podium shows Cup, Mascot and Dice;
        // Dice stands for the third stage and is achieved once Stage is 3, whatever becomes of the
        // fourth.
        const bool isAchieved = order++ < ScoreOf(player, boardId).Stage;
        if (!std::ranges::count(podium, type, &PodiumIndicationData::Type)) podium.push_back({type, isAchieved});
    }
    return podium;
}

// Numbers start at 1 and stop at the last stage: on board 1, order 0 gives "1-1", and both 2 and 3
// give "1-3". So a finished ladder still names a stage that exists. The ladder must not be empty.
static std::string IdOf(const std::vector<Stage>& ladder, int order) {
    return Format("{0}-{1}", ladder[0].board, std::min<std::size_t>(order + 1, ladder.size()));
}

static AchievementEventBenchmarkPrizeItem PrizeOf(const PracticeServer& server, const Stage& stage) {
    using enum AchievementEventBenchmarkPrizeItemType;
    if (!stage.item)
        return {Format("{0} coins", ToBalanceFormat(stage.coins)), stage.coins, Coins,
                server.http.url() + "/art/coins/4.png"};
    const Item& item = ItemWithId(stage.item);
    return {FullNameOf(item), item.uses, VirtualItem, PictureOf(server, item)};
}

static const Answer<GetAchievementRequest> get([](Call& call, const GetAchievementRequest& request) {
    const std::vector<Stage> ladder = StagesOf(request.LocationId);
    // Leaves before ScoreOf would add a score for a board without stages.
    if (ladder.empty()) return AchievementResponse();
    const practice::BoardScore& score = ScoreOf(*call.player, request.LocationId);
    AchievementResponse response{request.LocationId, score.Score, {}, IdOf(ladder, score.Stage)};
    for (const Stage& stage : ladder) {
        // As many as are in the list already, which is the index of this stage.
        const int order = static_cast<int>(response.Benchmarks.size());
        response.Benchmarks.push_back(
            {IdOf(ladder, order), stage.points, stage.title, order,
             std::make_shared<AchievementEventBenchmarkPrizeItem>(PrizeOf(call.server, stage)),
             std::make_shared<AchievementTrigger>(AchievementTrigger{"Points for a win", pointsOfWin, stage.token})});
    }
    return response;
});

static const Answer<GetAchievementIndicatorsRequest> indicators([](Call& call,
                                                                   const GetAchievementIndicatorsRequest& request) {
    // The board comes as text here; if it isn't a number, stoi throws and the request fails.
    return GetAchievementIndicatorsResponseData{PodiumOf(*call.player, std::stoi(request.LocationId))};
});

static const ResultPart progress("achievements", [](PracticeServer&, Player& player, const MatchResult& result) {
    if (!result.isWon) return;
    const std::vector<Stage> ladder = StagesOf(result.boardId);
    practice::BoardScore& score = ScoreOf(player, result.boardId);
    // Ends a finished ladder, whose score then stands still, and an empty one. It also keeps the
    // index below in range.
    if (score.Stage >= static_cast<int>(ladder.size())) return;
    const Stage& stage = ladder[score.Stage];
    // Taken before Stage moves on, so the news names the stage that these points counted for.
    const std::string id = IdOf(ladder, score.Stage);
    AchievementStatus status = AchievementStatus::SameStage;
    score.Score += pointsOfWin;
    // On board 1 the third win makes 30 points: the item is given, Stage becomes 1 and the status
    // is StageCompleted. At 200 points Stage becomes 3, the size of the ladder, and the status is
    // Achieved.
    if (score.Score >= stage.points) {
        if (stage.item) GiveItem(player, stage.item, ItemWithId(stage.item).uses);
        if (stage.coins) MoveCoins(player, stage.coins);
        status = ++score.Stage == static_cast<int>(ladder.size()) ? AchievementStatus::Achieved
                                                                  : AchievementStatus::StageCompleted;
    }
    // There is room for one piece of news: a further win replaces what hasn't been told yet.
    player.Get<EventsUpdate>().UpdAchievementScore =
        std::make_shared<UpdateAchievementsData>(UpdateAchievementsData{pointsOfWin, score.Score, id, status});
});

static const Command climb("ladder 1 80", "the player has so many points on that board",
                           [](PracticeServer&, Player& player, const Command::Words& words) {
                               const int board = std::stoi(words.at(0)), points = std::stoi(words.at(1));
                               practice::BoardScore& score = ScoreOf(player, board);
                               const std::vector<Stage> ladder = StagesOf(board);
                               score.Score = points;
                               // Counting works as an index because points rise along the ladder:
                               // 80 on board 1 passes only the stage at 30, so Stage is 1 and the
                               // next win completes the one at 90. Prizes of skipped stages aren't
                               // given.
                               score.Stage = static_cast<int>(std::ranges::count_if(
                                   ladder, [&](const Stage& stage) { return stage.points <= points; }));
                           });

}  // namespace game::practice
