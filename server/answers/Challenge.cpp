/*
 * Leads players along a road of boards, one challenge at a time, with three days for each. The
 * player's Challenge record holds the id, the end, the step and a status kept as text; ChallengeOf
 * hands it out and replaces it once its time is up. ChallengeBoard admits a player to the present
 * step, Play takes the result, and the collect, pay and decline answers settle what a result has
 * left open. Tell puts the new standing into EventsUpdate.
 */
#include "server/answers/Challenge.h"

#include "backend/records/BenchmarkSection.h"
#include "backend/records/ChallengeEventSection.h"
#include "backend/records/ChallengeUpdateData.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/CustomSetting.h"
#include "backend/records/EventsUpdate.h"
#include "backend/requests/ChallengeAcknowledgedUpdateRequest.h"
#include "backend/requests/ChallengeKeepProgressDeclineRequest.h"
#include "backend/requests/ChallengeKeepProgressPayRequest.h"
#include "backend/requests/CollectChallengeRequest.h"
#include "backend/requests/GetChallengeRequest.h"
#include "challenge/BenchmarkStatus.h"
#include "challenge/ChallengeEventStatus.h"
#include "challenge/ChallengeEventType.h"
#include "practice/Challenge.h"
#include "server/Answer.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "server/answers/Boards.h"
#include "server/answers/Calendar.h"
#include "server/answers/Configuration.h"
#include "server/answers/Items.h"
#include "server/answers/Results.h"
#include "server/answers/Wallet.h"
#include "util/Enum.h"
#include "util/Format.h"

namespace game::practice {

namespace {

/// Something to win on a road through the vale.
struct Step {
    int board;
    // 0: a win leads straight to the next step, with nothing to collect.
    std::int64_t prize;
    /// Goes with it; 0: none.
    int item = 0;
};

struct Road {
    const char *title, *description;
    /// ChallengeEventType, or 8: it asks for wins with 21 points.
    int type;
    std::vector<Step> steps;
};

}  // namespace

constexpr int winsInARow = static_cast<int>(ChallengeEventType::WinsInARow), winsBy21 = 8;

/// In turns. Who loses on the first goes back to its beginning, or pays to stay.
static const Road roads[] = {
    {"The road to Starholm",
     "Win on five boards in a row. Lose, and you pay to keep your place or begin again.",
     winsInARow,
     {{1, 0}, {2, 500}, {4, 0}, {5, 3'000}, {7, 10'000, 6}}},
    {"An evening of cards",
     "Win with 21 points in three cards or more. Three times, and the evening is yours.",
     winsBy21,
     {{12, 0}, {12, 1'000}, {12, 5'000}}},
};
// Spaces out the ids in IdOf: challenge 1 has 1 to 5, and challenge 2 begins at 6. A road with
// more steps than this would share ids with the next challenge.
constexpr int mostSteps = 5;
constexpr std::int64_t duration = 3 * secondsOfDay;

// Ids go round the roads: 1 is the first, 2 the second, 3 the first again.
static const Road& RoadOf(const practice::Challenge& challenge) { return roads[(challenge.Id - 1) % std::size(roads)]; }

static bool IsIn(const practice::Challenge& challenge, BenchmarkStatus status) {
    return challenge.Status == ToText(status);
}

/// No step of another challenge has the same.
static int IdOf(const practice::Challenge& challenge, int place) { return (challenge.Id - 1) * mostSteps + place + 1; }

static int LastStep(const practice::Challenge& challenge) {
    return static_cast<int>(RoadOf(challenge).steps.size()) - 1;
}

// Step goes one past the last when the final prize is collected, so a won challenge has no present
// step to look up.
static bool IsWon(const practice::Challenge& challenge) { return challenge.Step > LastStep(challenge); }

/// Pays what waits for the player, who then stands on the next step.
static void Collect(Player& player, practice::Challenge& challenge) {
    // A repeated call pays nothing, because the first one has set the status back to Active.
    if (!IsIn(challenge, BenchmarkStatus::PendingPrizeClaim)) return;
    // Moves the player on in the same go, but step still refers to the one just won.
    const Step& step = RoadOf(challenge).steps[challenge.Step++];
    challenge.Status = ToText(BenchmarkStatus::Active);
    MoveCoins(player, step.prize);
    if (step.item) GiveItem(player, step.item, ItemWithId(step.item).uses);
}

/// The challenge that is on: after its end the next one begins.
static practice::Challenge& ChallengeOf(Player& player) {
    auto& challenge = player.Get<practice::Challenge>();
    if (challenge.End <= Now()) {
        // Pays a prize that still waits, which would be lost with the old record. This also raises
        // Step, so the check below counts it.
        Collect(player, challenge);
        // Who has won nothing has nothing to hear.
        if (challenge.Step) player.Get<EventsUpdate>().UpdChallengeEnded = true;
        const int id = challenge.Id + 1;
        challenge = {};
        challenge.Id = id;
        // Counted from now, not from the old end: after a long absence the next challenge still
        // gets its full three days.
        challenge.End = Now() + duration;
    }
    return challenge;
}

static ChallengeEventStatus StatusOf(const practice::Challenge& challenge) {
    return IsWon(challenge) ? ChallengeEventStatus::Won : ChallengeEventStatus::InProgress;
}

static void Tell(Player& player, const practice::Challenge& challenge) {
    // A won challenge stands past the last step, so the last one is named instead, with the status
    // Passed.
    const int step = std::min(challenge.Step, LastStep(challenge));
    player.Get<EventsUpdate>().UpdChallenge = std::make_shared<ChallengeUpdateData>(
        ChallengeUpdateData{challenge.Id, false, ToText(StatusOf(challenge)), IdOf(challenge, step),
                            IsWon(challenge) ? ToText(BenchmarkStatus::Passed) : challenge.Status});
}

static std::int64_t FeeOf(const Step& step, const PracticeServer& server) {
    return BoardWithId(server, step.board).MinBet / 2;
}

static BenchmarkSection Show(const PracticeServer& server, const practice::Challenge& challenge, int place) {
    const Step& step = RoadOf(challenge).steps[place];
    const Level board = BoardWithId(server, step.board);
    BenchmarkSection shown;
    shown.Id = IdOf(challenge, place);
    shown.MinBet = board.MinBet;
    shown.MaxBet = board.MaxBet;
    // Steps behind the player are passed, those ahead are pending, and the present one shows the
    // stored status. In a won challenge all are passed, as Step is beyond them.
    shown.Status = place < challenge.Step    ? ToText(BenchmarkStatus::Passed)
                   : place == challenge.Step ? challenge.Status
                                             : ToText(BenchmarkStatus::Pending);
    shown.LocationId = board.LevelId;
    shown.LocationType = board.Type;
    shown.LevelName = board.LevelName;
    shown.Description = board.Description;
    shown.BoardAssetUrl = board.BoardAssetUrl;
    shown.BoardIconUrl = board.Icon;
    shown.BadgeUrl = board.Badge;
    shown.SoundUrl = board.SoundTrack;
    shown.SecondsPerMove = board.SecondsPerMove;
    shown.IsJacobyRule = board.JacobyRule;
    shown.IsKeepProgress = place > 0;
    shown.KeepProgressFee = FeeOf(step, server);
    if (!step.prize) return shown;
    shown.PrizeTitle = Format("{0:N0} coins", step.prize);
    shown.PrizeImageUrl =
        server.http.url() + "/art/gifts/" + (place == LastStep(challenge) ? "grand" : "present") + ".png";
    shown.Prizes.push_back(
        {step.prize, BenchmarkPrizeItemType::Coins, server.http.url() + "/art/coins/4.png", "Coins"});
    if (step.item) {
        const Item& item = ItemWithId(step.item);
        shown.Prizes.push_back(
            {item.uses, BenchmarkPrizeItemType::VirtualItem, PictureOf(server, item), FullNameOf(item)});
    }
    return shown;
}

static ChallengeEventSection Show(Call& call) {
    const practice::Challenge& challenge = ChallengeOf(*call.player);
    const std::string art = call.server.http.url() + "/art/";
    ChallengeEventSection shown;
    shown.Id = challenge.Id;
    shown.Title = RoadOf(challenge).title;
    shown.Description = RoadOf(challenge).description;
    shown.WidgetTitle = "Challenge";
    // Seconds left rather than a moment, so it needs no TrueTime when the house's calendar is
    // ahead.
    shown.ExpiredIn = challenge.End - Now();
    shown.Status = ToText(StatusOf(challenge));
    shown.TypeId = RoadOf(challenge).type;
    shown.MinBet = BoardWithId(call.server, RoadOf(challenge).steps[0].board).MinBet;
    shown.BackgroundAsset = art + "backgrounds/road.png";
    shown.RewardBoxAsset = art + "coins/6.png";
    shown.RewardBoxSliceAsset = art + "challenge/frame.png";
    shown.Ack = challenge.IsSeen;
    for (int place = 0; place <= LastStep(challenge); ++place)
        shown.Benchmarks.push_back(Show(call.server, challenge, place));
    return shown;
}

Level ChallengeBoard(PracticeServer& server, Player& player, int challengeId, int benchmarkId) {
    const practice::Challenge& challenge = ChallengeOf(player);
    // IsWon has to be asked before the steps are read below: after a win on the road of five, Step
    // is 5, past the last entry. A waiting prize or an undecided loss also bars the board, since
    // the status isn't Active then.
    if (challenge.Id != challengeId || benchmarkId != IdOf(challenge, challenge.Step) || IsWon(challenge) ||
        !IsIn(challenge, BenchmarkStatus::Active))
        throw Refusal(403);
    return BoardWithId(server, RoadOf(challenge).steps[challenge.Step].board);
}

static const ConfigPart config([](Call& call, ConfigSignature& config) {
    config.Challenge = std::make_shared<ChallengeEventSection>(Show(call));
});

static const Answer<GetChallengeRequest> get([](Call& call, const GetChallengeRequest&) { return Show(call); });

static const Answer<ChallengeAcknowledgedUpdateRequest> seen([](Call& call, const ChallengeAcknowledgedUpdateRequest&) {
    ChallengeOf(*call.player).IsSeen = true;
});

static const Answer<CollectChallengeRequest> collect([](Call& call, const CollectChallengeRequest&) {
    practice::Challenge& challenge = ChallengeOf(*call.player);
    // If the challenge has run out, ChallengeOf has already paid what was waiting, and Tell
    // describes the new one.
    Collect(*call.player, challenge);
    Tell(*call.player, challenge);
});

// Whoever asks again, since an answer got lost, hears that it is done.

static const Answer<ChallengeKeepProgressPayRequest> pay([](Call& call, const ChallengeKeepProgressPayRequest&) {
    practice::Challenge& challenge = ChallengeOf(*call.player);
    if (IsIn(challenge, BenchmarkStatus::PendingKeepProgress)) {
        // The fee is half the lowest bet of the board that was lost on, and Step stays as it is.
        // The status check keeps a repeated request from paying twice.
        MoveCoins(*call.player, -FeeOf(RoadOf(challenge).steps[challenge.Step], call.server));
        challenge.Status = ToText(BenchmarkStatus::Active);
    }
    Tell(*call.player, challenge);
});

static const Answer<ChallengeKeepProgressDeclineRequest> decline([](Call& call,
                                                                    const ChallengeKeepProgressDeclineRequest&) {
    practice::Challenge& challenge = ChallengeOf(*call.player);
    if (IsIn(challenge, BenchmarkStatus::PendingKeepProgress)) {
        // Back to the first board without a fee. Prizes collected on the way aren't taken back.
        challenge.Step = 0;
        challenge.Status = ToText(BenchmarkStatus::Active);
    }
    Tell(*call.player, challenge);
});

// Called for its effect: a challenge that has run out makes way for the next one even if the
// client asks nothing about it.
static const TimePart end("challengeunity", [](PracticeServer&, Player& player) { ChallengeOf(player); });

static const Command stand("challenge 3", "the player stands at the third board; \"end\" ends the challenge",
                           [](PracticeServer&, Player& player, const Command::Words& words) {
                               practice::Challenge& challenge = ChallengeOf(player);
                               if (words.at(0) == "end") {
                                   // An end that is now already counts as past, so the call below
                                   // replaces the challenge.
                                   challenge.End = Now();
                                   ChallengeOf(player);
                                   // The client still counts down.
                                   player.Get<EventsUpdate>().UpdChallengeEnded = true;
                                   return;
                               }
                               // "3" gives step 2; numbers below 1 or beyond the road lead to its
                               // first or last step.
                               challenge.Step = std::clamp(std::stoi(words[0]) - 1, 0, LastStep(challenge));
                               challenge.Status = ToText(BenchmarkStatus::Active);
                               Tell(player, challenge);
                           });

static void Play(Player& player, int benchmarkId, bool isWon) {
    practice::Challenge& challenge = ChallengeOf(player);
    // 0 belongs to no step. The id of another step or challenge doesn't fit either, so a result
    // that comes late changes nothing.
    if (!benchmarkId || benchmarkId != IdOf(challenge, challenge.Step)) return;
    if (!isWon) {
        // On the first step a loss leaves the status alone, as there is no progress to pay for or
        // give up.
        if (challenge.Step) challenge.Status = ToText(BenchmarkStatus::PendingKeepProgress);
    } else if (RoadOf(challenge).steps[challenge.Step].prize) {
        // Step stays until Collect has paid. Until then ChallengeBoard refuses the board, since it
        // wants Active.
        challenge.Status = ToText(BenchmarkStatus::PendingPrizeClaim);
    } else {
        // On the first road, a win on board 1 leads to board 2 at once, and the status needs no
        // change.
        ++challenge.Step;
    }
    Tell(player, challenge);
}

// Goes the same way as a won match, with the same check of the id.
void WinBy21(Player& player, int benchmarkId) { Play(player, benchmarkId, true); }

static const ResultPart progress("challengeunity", [](PracticeServer&, Player& player, const MatchResult& result) {
    Play(player, result.benchmarkId, result.isWon);
});

}  // namespace game::practice
