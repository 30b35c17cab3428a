/*
 * Runs a weekly promotion on one board: points from matches and hits fill three stages, and the
 * stages passed turn into coin prizes when the promotion ends. The state is the player's
 * BrokenBoard record, which BoardOf moves on to the present week. Points come in through Gain,
 * Advance turns them into stages, and End lists the prizes that the collect answer pays one at a
 * time. Clients hear of progress and of the end through EventsUpdate.
 */
#include <algorithm>
#include <numeric>

#include "backend/records/BTBTriggerSection.h"
#include "backend/records/BreakTheBoardData.h"
#include "backend/records/BtbBenchmarkData.h"
#include "backend/records/BtbBenchmarkPrizeData.h"
#include "backend/records/BtbCollectResponseData.h"
#include "backend/records/EventsUpdate.h"
#include "backend/records/UpdateBreakTheBoardData.h"
#include "backend/records/UpdateBtbPromotionEndData.h"
#include "backend/requests/CollectBreakTheBoardPrizeRequest.h"
#include "backend/requests/GetBreakTheBoardRequest.h"
#include "practice/BrokenBoard.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/BreakTheBoard.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Results.h"
#include "server/answers/Switches.h"
#include "server/answers/Wallet.h"
#include "util/Format.h"

namespace game::practice {

namespace {

struct Stage {
    const char* title;
    int points;
    std::int64_t coins;
};

}  // namespace

constexpr int boardId = 5;
constexpr Stage stages[] = {{"First crack", 30, 1'000}, {"Split felt", 60, 2'500}, {"Broken frame", 100, 6'000}};
// Index of the last stage. On a board that is wholly broken Stage is one higher, so it must be
// checked before it serves as an index.
constexpr int lastStage = static_cast<int>(std::size(stages)) - 1;

/// In the order of MatchWinType.
constexpr int pointsOfWin[] = {0, 10, 20, 30, 10};
constexpr int pointsOfLoss = 1, pointsOfHit = 2;

/// The promotion lasts from Monday to Friday.
constexpr std::int64_t secondsOfWeekend = 2 * secondsOfDay;
// Zero or less from Saturday 00:00 UTC until Monday, since two days or less of the week remain by
// then.
static std::int64_t SecondsLeft() { return SecondsLeftThisWeek() - secondsOfWeekend; }

static BtbBenchmarkData Show(const PracticeServer& server, int stage) {
    const Stage& shown = stages[stage];
    return {std::to_string(stage + 1), shown.points, shown.title, stage + 1,
            std::make_shared<BtbBenchmarkPrizeData>(
                BtbBenchmarkPrizeData{Format("{0:N0} coins", shown.coins), shown.coins,
                                      EventBenchmarkPrizeItemType::Coins, server.http.url() + "/art/coins/4.png"})};
}

static void TellEnd(const PracticeServer& server, Player& player, const std::vector<int>& completed) {
    auto end = std::make_shared<UpdateBtbPromotionEndData>();
    end->TotalCount = static_cast<int>(std::size(stages));
    for (const int stage : completed) end->Benchmarks.push_back(Show(server, stage - 1));
    player.Get<EventsUpdate>().UpdBreakTheBoardFinish = std::move(end);
}

/// Ends the promotion for a player, once: then the prizes can be collected.
static void End(const PracticeServer& server, Player& player, practice::BrokenBoard& board) {
    // Without this, a second call would add the same prizes again.
    if (board.IsOver) return;
    board.IsOver = true;
    // A board at Stage 2 gives {1, 2}: stages count from 1 here, as in the ids that clients send
    // back.
    std::vector<int> completed(board.Stage);
    std::iota(completed.begin(), completed.end(), 1);
    // Appended, so that prizes still unpaid from earlier weeks stay. The same number may then be
    // in the list twice.
    board.Prizes.insert(board.Prizes.end(), completed.begin(), completed.end());
    TellEnd(server, player, completed);
}

/// This week's board.
static practice::BrokenBoard& BoardOf(const PracticeServer& server, Player& player) {
    auto& board = player.Get<practice::BrokenBoard>();
    // The old board has to end before the next line replaces it, or its stages would bring no
    // prizes. With a Week of 0 there is no board to end.
    if (board.Week && (board.Week != ThisWeek() || SecondsLeft() <= 0)) End(server, player, board);
    // A board opened at the weekend is over from the start. Unpaid prizes move along.
    if (board.Week != ThisWeek()) board = {ThisWeek(), 0, 0, SecondsLeft() <= 0, board.Prizes};
    return board;
}

static std::string IdOf(int stage) { return std::to_string(std::min(stage, lastStage) + 1); }

static const Answer<GetBreakTheBoardRequest> get([](Call& call, const GetBreakTheBoardRequest&) {
    const practice::BrokenBoard& board = BoardOf(call.server, *call.player);
    BreakTheBoardData data;
    data.LevelId = std::to_string(board.IsOver ? 0 : boardId);
    if (board.IsOver) return data;
    // Reckoned in the house's time, then moved to the client's clock and turned into milliseconds.
    data.Timeout = TrueTime(Now() + SecondsLeft()) * 1000;
    data.Score = board.Score;
    data.CurrentBenchmarkId = IdOf(board.Stage);
    data.EventImage = data.EventImageTexture = call.server.http.url() + "/art/objects/mallet.png";
    for (int stage = 0; stage <= lastStage; ++stage) data.Benchmarks.push_back(Show(call.server, stage));
    data.EventTriggers = {
        {"Win", pointsOfWin[1]}, {"Win a gammon", pointsOfWin[2]}, {"Win a backgammon", pointsOfWin[3]}};
    return data;
});

/// Whoever has gone without them finds them again.
static const ConfigPart prizes([](Call& call, ConfigSignature&) {
    const std::vector<int>& unpaid = call.player->Get<practice::BrokenBoard>().Prizes;
    if (!unpaid.empty()) TellEnd(call.server, *call.player, unpaid);
});

/// A player who hasn't heard that it was paid asks again.
static const Answer<CollectBreakTheBoardPrizeRequest> collect([](Call& call,
                                                                 const CollectBreakTheBoardPrizeRequest& request) {
    practice::BrokenBoard& board = BoardOf(call.server, *call.player);
    auto& prizes = board.Prizes;
    const int stage = std::stoi(request.BenchmarkId);
    const auto prize = std::ranges::find(prizes, stage);
    // Nothing to pay: true when the stage was reached on this board, so that its prize has been
    // paid already, and false when it was not.
    if (prize == prizes.end()) return BtbCollectResponseData{board.IsOver && stage > 0 && stage <= board.Stage};
    // One entry goes per request, so a number that is in the list twice can be collected twice. It
    // is read before erase makes the iterator invalid.
    MoveCoins(*call.player, stages[*prize - 1].coins);
    prizes.erase(prize);
    return BtbCollectResponseData{true};
});

/// Moves on to the stage that the points belong to. False when it is the same.
static bool Advance(practice::BrokenBoard& board) {
    const int before = board.Stage;
    // Several stages can go at once: 95 points at Stage 0 pay for 30 and 60 and leave 5 at Stage
    // 2. The bound is tested first, so stages is not read past its end.
    while (board.Stage <= lastStage && board.Score >= stages[board.Stage].points)
        board.Score -= stages[board.Stage++].points;
    return board.Stage != before;
}

/// The next answer tells how much it was since the last one.
static void Gain(PracticeServer& server, Player& player, int points) {
    practice::BrokenBoard& board = BoardOf(server, player);
    if (board.IsOver) return;
    board.Score += points;
    BreakTheBoardStatus status = Advance(board) ? BreakTheBoardStatus::LevelUp : BreakTheBoardStatus::SameLevel;
    std::int64_t total = board.Score;
    if (board.Stage > lastStage) {
        status = BreakTheBoardStatus::BreakTheBoard;
        // Points beyond the last stage don't count: with 90 of 100, a gain of 30 leaves a Score of
        // 20, so 10 are told as gained and 100 as the total.
        points -= board.Score;
        total = stages[lastStage].points;
    }
    // Several gains may come before the next answer: their points add up and the highest status
    // stays, so a small gain doesn't hide a new stage.
    auto& update = player.Get<EventsUpdate>().UpdBreakTheBoardScore;
    if (!update) update = std::make_shared<UpdateBreakTheBoardData>();
    *update = {update->CurrentScore + points, total, IdOf(board.Stage), std::max(update->Status, status)};
    if (board.Stage > lastStage) End(server, player, board);
}

void CountHits(PracticeServer& server, Player& player, int board, int hits) {
    if (board == boardId && hits && IsOn(server, "breaktheboard")) Gain(server, player, hits * pointsOfHit);
}

static const ResultPart progress("breaktheboard", [](PracticeServer& server, Player& player,
                                                     const MatchResult& result) {
    if (result.boardId == boardId)
        Gain(server, player, result.isWon ? pointsOfWin[static_cast<int>(result.winType)] : pointsOfLoss);
});

// Called for its effect: the board ends on time even if the player asks nothing about it.
static const TimePart end("breaktheboard", [](PracticeServer& server, Player& player) { BoardOf(server, player); });

static const Command points("points 90", "how far the player is in breaking this week's board",
                            [](PracticeServer& server, Player& player, const Command::Words& words) {
                                practice::BrokenBoard& board = BoardOf(server, player);
                                // The points replace the old ones and count from the first stage:
                                // 90 pays for 30 and 60, which gives Stage 2 with 0 points.
                                board.IsOver = false;
                                board.Stage = 0;
                                board.Score = std::stoi(words.at(0));
                                Advance(board);
                                player.Get<EventsUpdate>().UpdL = true;
                            });

}  // namespace game::practice
