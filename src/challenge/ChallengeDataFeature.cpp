/*
 * Turns the challenge, from the config or from an answer, into a config component, a ladder of
 * benchmark entities and a board for each step. Both sources end in the same ChallengeResponse
 * component, which the systems that build config and ladder watch. Smaller updates change the
 * status of steps that are already there, and one that belongs to another challenge raises a
 * request for the whole. Progress is counted from the ladder itself, so it needs no care of its
 * own.
 */
#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/records/BenchmarkSection.h"
#include "backend/records/ChallengeEventSection.h"
#include "backend/records/ConfigSignature.h"
#include "backend/requests/GetChallengeRequest.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/OnConfig.h"
#include "util/Enum.h"

namespace game {

static auto Benchmarks(ChallengeContext& challenge) {
    return challenge.GetGroup(ChallengeMatcher::Benchmark()).entities();
}

/// Without a status there is none.
static void TakeIn(ChallengeContext& challenge, std::shared_ptr<ChallengeEventSection> record) {
    // A missing record or one without a status is dropped, so a challenge that is already known
    // stays as it was.
    if (record && !record->Status.empty()) challenge.ReplaceChallengeResponse(std::move(record));
}

static void ShowConfig(Contexts& contexts, const ChallengeEventSection& record) {
    ChallengeContext& challenge = contexts.challenge();
    // Zero when the game has no time yet.
    const std::int64_t now = contexts.gameFlow().hasGameTime() ? contexts.gameFlow().gameTime().Time : 0;
    challenge.Put(ChallengeConfigComponent{.Id = record.Id,
                                           .Title = record.Title,
                                           .Description = record.Description,
                                           .WidgetTitle = record.WidgetTitle,
                                           .ExpiredIn = record.ExpiredIn,
                                           .ReceivedGameTime = now,
                                           .Status = record.Status,
                                           .TypeId = record.TypeId,
                                           .MinBet = record.MinBet,
                                           .BackgroundAsset = record.BackgroundAsset,
                                           .RewardBoxAsset = record.RewardBoxAsset,
                                           .RewardBoxSliceAsset = record.RewardBoxSliceAsset});
    // Comes after Put, which makes the entity when there was no config before; the flag needs one
    // to sit on.
    challenge.challengeConfigEntity()->isAcknowledged(record.Ack);
}

// Ties a step to its board: location 3 and step 12 give "3_12". The board keeps it as Index and
// the benchmark as LocationIndex, so both must be made here.
static std::string BoardIndex(const BenchmarkSection& section) {
    return Format("{0}_{1}", section.LocationId, section.Id);
}

static void ShowBoard(GameInfoContext& gameInfo, const BenchmarkSection& section) {
    const std::string index = BoardIndex(section);
    GameInfoEntity* known = GetLevelInfo(gameInfo, index);
    GameInfoEntity& board = known ? *known : gameInfo.CreateEntity();
    // Put replaces the info as a whole, so a field that isn't named here falls back to its
    // default, on a known board too.
    board.Put(LevelInfoComponent{.Index = index,
                                 .Name = section.LevelName,
                                 .Description = section.Description,
                                 .IconUrl = section.BoardIconUrl,
                                 .ResourcesAtlasUrl = section.BoardAssetUrl,
                                 .SoundTrackUrl = section.SoundUrl,
                                 .SpecialBageUrl = section.BadgeUrl,
                                 .Bet = section.MinBet,
                                 .MaxBet = section.MaxBet,
                                 .TimeForMove = TimeSpan::FromSeconds(section.SecondsPerMove),
                                 .IsSpecial = section.IsSpecial,
                                 .IsJacobyRule = section.IsJacobyRule,
                                 .Type = section.LocationType,
                                 .IsChallenge = true,
                                 .BenchmarkId = section.Id,
                                 .AgainstTheClock = section.AgainstTheClock,
                                 .SecondsPerMatch = section.SecondsPerMatch});
    UpdateCustomSettings(board, section.CustomSettingsData.get());
}

/// The ladder is built anew, but boards that stay keep their entities.
static void ShowBenchmarks(Contexts& contexts, const std::vector<BenchmarkSection>& sections) {
    // The old steps go before new ones are made, or two steps would share an order.
    for (ChallengeEntity& benchmark : Benchmarks(contexts.challenge())) benchmark.Destroy();
    // The group also holds boards outside the challenge, which are left alone. A challenge board
    // goes when no section has its index.
    for (GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities())
        if (board.levelInfo().IsChallenge && !std::ranges::count(sections, board.levelInfo().Index, BoardIndex))
            board.Destroy();
    int order = 0;
    for (const BenchmarkSection& section : sections) {
        ShowBoard(contexts.gameInfo(), section);
        // Order counts from 0 along the sections. ApplyToBenchmarks and AnnounceWalk rely on it
        // having no gaps to tell what lies before a step.
        contexts.challenge().CreateEntity().Put(BenchmarkComponent{.Order = order++,
                                                                   .Id = section.Id,
                                                                   .PrizeTitle = section.PrizeTitle,
                                                                   .Status = section.Status,
                                                                   .IsKeepProgress = section.IsKeepProgress,
                                                                   .KeepProgressFee = section.KeepProgressFee,
                                                                   .KeepProgressVideo = section.KeepProgressVideo,
                                                                   .PrizeImageUrl = section.PrizeImageUrl,
                                                                   .LocationName = section.LevelName,
                                                                   .LocationIndex = BoardIndex(section),
                                                                   .MinBet = section.MinBet,
                                                                   .Prizes = section.Prizes});
    }
}

static void ReplaceStatus(ChallengeEntity& entity, const std::string& status) {
    // Changes a copy and puts it back, so that the new status reaches the entity as a replaced
    // component, which systems can watch.
    BenchmarkComponent benchmark = entity.benchmark();
    benchmark.Status = status;
    entity.Put(std::move(benchmark));
}

/// The way there is shown when the player looks at the road.
static void AnnounceWalk(ChallengeContext& challenge, const BenchmarkComponent& to, const std::string& oldStatus) {
    const auto announce = [&](int fromId, bool isToGift) {
        challenge.ReplacePathAnimation(ChallengePathAnimationState::Pending, fromId, to.Id, isToGift);
    };
    // A gift is reached from the step that holds it, so the walk starts and ends at the same id.
    if (IsOneOf(to, {BenchmarkStatus::PendingPrizeClaim})) return announce(to.Id, true);
    // No walk leads to a step that is neither active nor started, nor to one that comes back from
    // PendingKeepProgress, where the player already stood.
    if (!IsOneOf(to, {BenchmarkStatus::Active, BenchmarkStatus::Started}) ||
        oldStatus == ToText(BenchmarkStatus::PendingKeepProgress))
        return;
    // The walk starts one order lower. The first step has order 0 and nothing has -1, so it is
    // reached without a walk.
    for (const ChallengeEntity& entity : Benchmarks(challenge))
        if (entity.benchmark().Order == to.Order - 1) announce(entity.benchmark().Id, false);
}

/// Where the player stands decides on all other steps.
static void ApplyToBenchmarks(ChallengeContext& challenge, const ChallengeUpdateComponent& update) {
    ChallengeEntity* changed = FindBenchmark(challenge, update.BenchmarkId);
    // An unknown step or an unchanged status ends it here, so a repeated update neither rewrites
    // the ladder nor announces the walk again.
    if (!changed || changed->benchmark().Status == update.BenchmarkStatus) return;
    // Status and order are copied before the loop, which replaces the component they come from.
    const std::string oldStatus = changed->benchmark().Status;
    const int order = changed->benchmark().Order;
    for (ChallengeEntity& entity : Benchmarks(challenge)) {
        const int place = entity.benchmark().Order;
        // With five steps and an update for order 2, steps 0 and 1 become Passed, 2 takes the
        // status that was sent, and 3 and 4 become Pending, whatever they were before.
        ReplaceStatus(entity, place == order  ? update.BenchmarkStatus
                              : place < order ? ToText(BenchmarkStatus::Passed)
                                              : ToText(BenchmarkStatus::Pending));
    }
    // Read after the loop, so the step carries its new status, with the old one beside it. A
    // challenge that has ended shows no walk.
    if (!challenge.challengeConfig().IsEnded) AnnounceWalk(challenge, changed->benchmark(), oldStatus);
}

/// What belongs to another challenge than the one that is known brings that one in whole.
static void Apply(ChallengeContext& challenge, const ChallengeUpdateComponent& update) {
    // Without a config this holds too. Only the flag is raised here; PerformChallengeRequestSystem
    // asks the server, and nothing of the update itself is applied.
    if (!challenge.hasChallengeConfig() || std::int64_t{challenge.challengeConfig().Id} != update.Id)
        return challenge.isPerformChallengeRequest(true);
    ChallengeConfigComponent config = challenge.challengeConfig();
    // Put only when something differs, so that those who watch the config aren't woken for
    // nothing.
    if (config.IsEnded != update.IsEnded || config.Status != update.Status) {
        config.IsEnded = update.IsEnded;
        config.Status = update.Status;
        challenge.Put(std::move(config));
    }
    // Comes after the config, as it reads IsEnded there.
    ApplyToBenchmarks(challenge, update);
}

static void CountPassed(ChallengeContext& challenge) {
    int passed = 0;
    // A step whose prize still waits to be claimed counts as done: Passed, PendingPrizeClaim and
    // Pending give 2 of 3.
    for (const ChallengeEntity& entity : Benchmarks(challenge))
        passed += IsOneOf(entity.benchmark(), {BenchmarkStatus::Passed, BenchmarkStatus::PendingPrizeClaim});
    challenge.ReplaceChallengeProgress(passed, static_cast<int>(Benchmarks(challenge).size()));
}

/// Keeps the challenge in step with the server, which owns it.
void ChallengeDataFeature(ecs::Feature& data, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    // Kept by the feature, as the handlers below refer to both of these after this function has
    // returned.
    auto& shownChallenge = data.Keep<unsigned>();
    auto& question = data.Keep<engine::Subscription>();

    OnConfig(data, "InitChallengeResponseFromConfigSystem", contexts,
             [&](const ConfigSignature& config) { TakeIn(challenge, config.Challenge); });
    data.On("PerformChallengeRequestSystem", challenge, {ChallengeMatcher::PerformChallengeRequest()}, [&] {
        // Lowered first, so that it can be raised again while an answer is still awaited.
        challenge.isPerformChallengeRequest(false);
        question = AskPatiently(contexts, GetChallengeRequest(), [&](const ChallengeEventSection& answer) {
            // The answer is copied into an object of its own, since the component shares it beyond
            // this call.
            TakeIn(challenge, std::make_shared<ChallengeEventSection>(answer));
        });
    });
    data.On(
        "InitChallengeConfigSystem", challenge, {ChallengeMatcher::ChallengeResponse()},
        [&](const ChallengeEntity& answer) { ShowConfig(contexts, *answer.challengeResponse().ChallengeResponse); });
    data.On("ApplyChallengeUpdateSystem", challenge, {ChallengeMatcher::ChallengeUpdate()},
            [&](ChallengeEntity& update) {
                Apply(challenge, update.challengeUpdate());
                // An update is a message: it goes once it is applied, so it can't be applied
                // twice.
                update.Destroy();
            });
    data.On("InitBenchmarksConfigSystem", challenge, {ChallengeMatcher::ChallengeResponse()},
            [&](const ChallengeEntity& answer) {
                const ChallengeEventSection& record = *answer.challengeResponse().ChallengeResponse;
                // Stores the new id and compares the old one in a single step. With 7 shown, an
                // answer for 8 gives true, and a second one for 8 gives false.
                const bool isAnother = std::exchange(shownChallenge, record.Id) != record.Id;
                // A later answer may leave out what is known.
                if (isAnother || !record.Benchmarks.empty()) ShowBenchmarks(contexts, record.Benchmarks);
            });
    // Removed steps count as well, so the total falls when the ladder gets shorter. An empty
    // ladder gives 0 of 0.
    data.On("UpdateChallengeProgressSystem", challenge, {AddedOrRemoved(ChallengeMatcher::Benchmark())},
            [&] { CountPassed(challenge); });
}

}  // namespace game
