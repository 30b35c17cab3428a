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
#include "server/PracticeServer.h"
#include "server/answers/Items.h"
#include "server/answers/Results.h"

namespace game::practice {

namespace {

struct Stage {
    const char* title;
    int points;
    UserVIType token;
    int item;
};

}  // namespace

constexpr Stage stages[] = {
    {"A familiar face", 30, UserVIType::Dice, 4},
    {"A seat of your own", 90, UserVIType::Cup, 13},
    {"Friend of the house", 200, UserVIType::Mascot, 23},
};
constexpr int boardsWithPodium[] = {1, 4, 7};
constexpr int pointsOfWin = 10, pointsOfLoss = 3;

/// Null where there is nothing to achieve.
static practice::BoardScore* ScoreOf(Player& player, int boardId) {
    if (!std::ranges::count(boardsWithPodium, boardId)) return nullptr;
    auto& boards = player.Get<practice::Achievements>().Boards;
    const auto found = std::ranges::find(boards, boardId, &practice::BoardScore::BoardId);
    return found != boards.end() ? &*found : &boards.emplace_back(practice::BoardScore{boardId, 0, 0});
}

std::vector<PodiumIndicationData> PodiumOf(Player& player, int boardId) {
    std::vector<PodiumIndicationData> podium;
    if (const practice::BoardScore* score = ScoreOf(player, boardId))
        for (const Stage& stage : stages)
            podium.push_back({static_cast<int>(stage.token), static_cast<int>(podium.size()) < score->Stage});
    return podium;
}

static std::string IdOf(int stage) { return std::to_string(std::min<std::size_t>(stage + 1, std::size(stages))); }

static const Answer<GetAchievementRequest> get([](Call& call, const GetAchievementRequest& request) {
    const practice::BoardScore* score = ScoreOf(*call.player, request.LocationId);
    if (!score) return AchievementResponse();
    AchievementResponse response{request.LocationId, score->Score, {}, IdOf(score->Stage)};
    for (const Stage& stage : stages) {
        const int order = static_cast<int>(response.Benchmarks.size());
        const Item& item = ItemWithId(stage.item);
        response.Benchmarks.push_back(
            {IdOf(order), stage.points, stage.title, order,
             std::make_shared<AchievementEventBenchmarkPrizeItem>(AchievementEventBenchmarkPrizeItem{
                 item.name, item.uses, AchievementEventBenchmarkPrizeItemType::VirtualItem,
                 PictureOf(call.server, item)}),
             std::make_shared<AchievementTrigger>(AchievementTrigger{"Win here", pointsOfWin, stage.token})});
    }
    return response;
});

static const Answer<GetAchievementIndicatorsRequest> indicators([](Call& call,
                                                                   const GetAchievementIndicatorsRequest& request) {
    return GetAchievementIndicatorsResponseData{PodiumOf(*call.player, std::stoi(request.LocationId))};
});

static const ResultPart progress("achievements", [](PracticeServer&, Player& player, const MatchResult& result) {
    practice::BoardScore* score = ScoreOf(player, result.boardId);
    if (!score || score->Stage == std::size(stages)) return;
    const int gained = result.isWon ? pointsOfWin : pointsOfLoss;
    const Stage& stage = stages[score->Stage];
    const std::string id = IdOf(score->Stage);
    AchievementStatus status = AchievementStatus::SameStage;
    score->Score += gained;
    if (score->Score >= stage.points) {
        GiveItem(player, stage.item, ItemWithId(stage.item).uses);
        status = ++score->Stage == std::size(stages) ? AchievementStatus::Achieved : AchievementStatus::StageCompleted;
    }
    player.Get<EventsUpdate>().UpdAchievementScore =
        std::make_shared<UpdateAchievementsData>(UpdateAchievementsData{gained, score->Score, id, status});
});

}  // namespace game::practice
