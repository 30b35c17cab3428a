/*
 * Opens the challenge screen by way of one OpenChallengeScreen component, whose state tells how
 * far the opening has come. A raised flag sets the first state; if art is missing, it is loaded
 * and its outcome replaces the state. Completed then leads to the challenge, and a failure to a
 * message or the lobby. Apart from this, pictures of prizes are loaded as the steps of the ladder
 * appear.
 */
#include <cmath>

#include "app/Features.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "engine/render/Sprite.h"
#include "engine/rx/Observable.h"
#include "gameflow/GameStates.h"
#include "popups/Bubbles.h"
#include "popups/CommonPopups.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"

namespace game {

/// The art of the last challenge serves only that one.
static ChallengeScreenState StartOf(ChallengeContext& challenge) {
    // Without a config there are no addresses to load from, so the opening fails at once.
    if (!challenge.hasChallengeConfig()) return ChallengeScreenState::Error;
    const bool hasArt =
        challenge.hasChallengeResources() && challenge.challengeResources().Id == challenge.challengeConfig().Id;
    return hasArt ? ChallengeScreenState::Completed : ChallengeScreenState::DownloadingResources;
}

/// Its corners keep their size, whatever it is drawn round.
static engine::SpritePtr AsFrame(const engine::SpritePtr& picture) {
    constexpr float corner = .277777f;
    const engine::Vector2 size = picture->size();
    // The shorter side decides, so the corners fit both ways: a picture of 180 by 240 gets borders
    // of 50, which leave 80 of the 180 between them.
    const float border = std::round(std::min(size.x, size.y) * corner);
    // Works on a copy, so the picture that was passed in keeps its own slices.
    auto frame = std::make_shared<engine::Sprite>(*picture);
    frame->slices = {border, border, border, border};
    return frame;
}

static engine::Subscription LoadArt(Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    const ChallengeConfigComponent& config = challenge.challengeConfig();
    // It is called long after this function has returned. That works because the names it captures
    // are themselves references to contexts; a local value captured this way would be gone.
    const auto end = [&](ChallengeScreenState state) {
        ShowWaiting(contexts.popup(), false);
        challenge.ReplaceOpenChallengeScreen(state);
    };
    std::vector<engine::Observable<engine::SpritePtr>> pictures;
    for (const std::string& url : {config.BackgroundAsset, config.RewardBoxAsset, config.RewardBoxSliceAsset}) {
        // One empty address gives up the whole opening before the waiting sign is shown. The comma
        // runs end first and then returns an empty subscription.
        if (url.empty()) return end(ChallengeScreenState::Error), engine::Subscription();
        pictures.push_back(contexts.dI().spriteLoader()->LoadFromUrl(url, {}));
    }
    ShowWaiting(contexts.popup(), true);
    // The id is copied now, as the config may be replaced before the art arrives. The art is then
    // stored for the challenge it was loaded for.
    const auto onLoaded = [&challenge, end, id = config.Id](const std::vector<engine::SpritePtr>& art) {
        // Zip keeps the order of the addresses: background, box, slice. The art must be stored
        // before end sets Completed, which opens the screen.
        challenge.ReplaceChallengeResources(id, art[0], art[1], AsFrame(art[2]));
        end(ChallengeScreenState::Completed);
    };
    const auto onFailure = [end](std::exception_ptr) { end(ChallengeScreenState::Error); };
    // One failed picture fails them all. The contexts are changed on the main thread only.
    return engine::rx::Zip(pictures).ObserveOnMainThread()(onLoaded, onFailure);
}

static void Open(Contexts& contexts, ChallengeScreenState state) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    if (state == ChallengeScreenState::Completed) return gameFlow.ReplaceGameState(GameState::Challenge);
    constexpr char message[] = "No resources for challenges were download!";
    Log().Warning(message);
    // In the lobby a bubble tells what happened; from elsewhere the player is taken to the lobby
    // without one.
    if (IsIn(gameFlow, GameState::Lobby))
        ShowInfoBubble(contexts.popup(), message);
    else
        ReturnToLobby(gameFlow);
}

/// They are there when the player looks into a gift.
static void LoadPrizes(Contexts& contexts, const BenchmarkComponent& step) {
    for (const auto& prize : step.Prizes) {
        // Coins are passed over even when they have an address.
        if (prize.PrizeType == BenchmarkPrizeItemType::Coins || prize.PrizeUrl.empty()) continue;
        const auto onFailure = [url = prize.PrizeUrl](std::exception_ptr) {
            Log().Warning("Benchmark resource image was not downloaded. Url: {0}", url);
        };
        // The picture isn't used here, and a failure is only logged, so the ladder doesn't depend
        // on it.
        contexts.dI().spriteLoader()->LoadFromUrl(prize.PrizeUrl, {})([](const auto&) {}, onFailure).Forget();
    }
}

/// Leads to the road of the challenge, from wherever isTryOpenChallengeScreen is raised, once its art is there.
void ChallengeScreenFeature(ecs::Feature& screen, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    auto& loading = screen.Keep<engine::Subscription>();

    screen.On("DownloadChallengeBenchmarkResourcesSystem", challenge, {ChallengeMatcher::Benchmark()},
              [&](const ChallengeEntity& step) { LoadPrizes(contexts, step.benchmark()); });
    screen.On("PrepareChallengeScreenForOpeningSystem", challenge, {ChallengeMatcher::TryOpenChallengeScreen()}, [&] {
        // Lowered at once, so it can be raised anew. While an opening is under way, another try
        // changes nothing.
        challenge.isTryOpenChallengeScreen(false);
        if (!challenge.hasOpenChallengeScreen()) challenge.ReplaceOpenChallengeScreen(StartOf(challenge));
    });
    screen.On("DownloadChallengeScreenResourcesSystem", challenge, {ChallengeMatcher::OpenChallengeScreen()},
              [&](const ChallengeEntity& opening) {
                  // When LoadArt ends it replaces this same component, now with Completed or
                  // Error, which this system passes over and the next one acts on.
                  if (opening.openChallengeScreen().State == ChallengeScreenState::DownloadingResources)
                      loading = LoadArt(contexts);
              });
    screen.On("OpenChallengeScreenSystem", challenge, {ChallengeMatcher::OpenChallengeScreen()},
              [&](ChallengeEntity& opening) {
                  const ChallengeScreenState state = opening.openChallengeScreen().State;
                  if (state == ChallengeScreenState::DownloadingResources) return;
                  // Marks the entity for the cleanup in ChallengeFeature. Until it is gone,
                  // hasOpenChallengeScreen holds off further tries.
                  opening.isReadyToDestroy(true);
                  Open(contexts, state);
              });
}

}  // namespace game
