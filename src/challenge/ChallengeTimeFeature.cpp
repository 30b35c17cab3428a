/*
 * Turns the time a challenge was given into a countdown and acts when it reaches 0. If no step was
 * passed, the game raises isChallengeTimeIsOver itself on the road, or asks for the next challenge
 * in the lobby; otherwise it asks the server for its messages. The raised flag leads to the popup,
 * through the idle check here or through the featured step. Closing the popup lowers the flag,
 * collects what was won and leads back to the lobby.
 */
#include <limits>

#include "app/Features.h"
#include "backend/Ask.h"
#include "backend/requests/CollectChallengeRequest.h"
#include "backend/requests/GetEventMessagesRequest.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedStep.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/AfterPopups.h"
#include "popups/ChallengePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/ChallengeTimeIsOverPopupView.h"

namespace game {
namespace {

/// The game notices it by itself. All other ends the server tells, perhaps when the next challenge is there already.
bool IsOverWithNothingWon(ChallengeContext& challenge) {
    // Both components have to be there. While the progress is unknown this is false, and a timer
    // at 0 then leads to the question to the server. With the timer at 0, Passed 0 gives true and
    // Passed 2 gives false.
    return challenge.hasChallengeTimer() && challenge.challengeTimer().RemainingTime == 0 &&
           challenge.hasChallengeProgress() && challenge.challengeProgress().Passed == 0;
}

class ChallengeTimeIsOverPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeTimeIsOver; }

private:
    void ViewEnable() override {
        // Decided anew whenever the view is enabled, and exactly one of the two texts is active.
        // If the next challenge's timer is running already, the answer is false and the text for a
        // win appears.
        const bool isNothingWon = IsOverWithNothingWon(C().challenge());
        _won->SetActive(!isNothingWon);
        _nothingWon->SetActive(isNothingWon);
    }

    engine::Ref<engine::SceneObject> _won, _nothingWon;
};

const engine::ComponentClass ChallengeTimeIsOverPopupView::type = engine::Describe<ChallengeTimeIsOverPopupView>(
    "ChallengeTimeIsOverPopupView",
    {{"won", &ChallengeTimeIsOverPopupView::_won}, {"nothing-won", &ChallengeTimeIsOverPopupView::_nothingWon}}, {},
    &PopupView::type);

const ViewInput input(ViewsLookup::ChallengeTimeIsOverPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    // The button only closes. Collecting and leaving hang on the closing itself, in the
    // OnPopupClosed handler that calls Leave.
    on.OnClick(ViewsLookup::ChallengeTimeIsOverPopupView::OkButton,
               [&] { ClosePopup(contexts.popup(), ChallengePopup::ChallengeTimeIsOver); });
});

// The road's own sequence finds this step by its alias and calls Show too. Shown makes that
// sequence stop and wait, so it may be returned only after the popup was asked for.
const FeaturedStep afterLaunchOrMatch({.Alias = FeaturedQueueStepAlias::ChallengeTimeIsOver,
                                       .Show =
                                           [](Contexts& contexts) {
                                               if (!contexts.challenge().isChallengeTimeIsOver() ||
                                                   !IsChallengeFeatureOn(contexts.gameInfo()))
                                                   return FeaturedStepStart::NothingToShow;
                                               OpenPopup(contexts.popup(), ChallengePopup::ChallengeTimeIsOver);
                                               return FeaturedStepStart::Shown;
                                           },
                                       .EndsWhenAskedToClose = {ChallengePopup::ChallengeTimeIsOver}});

}  // namespace

/// Seconds, by the game's own clock.
static int TimeLeft(Contexts& contexts) {
    // The config has to exist. CountDown sees to that: one system runs on the config's entity, the
    // other asks hasChallengeConfig first.
    const ChallengeConfigComponent& config = contexts.challenge().challengeConfig();
    const std::int64_t now = contexts.gameFlow().hasGameTime() ? contexts.gameFlow().gameTime().Time : 0;
    // Added up in 64 bits and only then narrowed, so a long ExpiredIn can't overflow. Received at
    // 1000 with 600 to go, there are 150 left at 1450; at 1700 the result would be -100 and
    // becomes 0.
    const std::int64_t left = config.ReceivedGameTime + static_cast<std::int64_t>(config.ExpiredIn) - now;
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
}

/// Where the player can hear of it, and nothing is on its way that ends by itself.
static bool IsIdle(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    // A level about to start counts as busy in whatever state the game is.
    if (gameFlow.hasStartLevel()) return false;
    if (IsIn(gameFlow, GameState::Lobby)) return IsChallengeFeatureOn(contexts.gameInfo()) && IsLobbyQuiet(gameFlow);
    // While the road's sequence runs, the popup is left to it, as its last step shows the same
    // one. Otherwise both could open it.
    const bool isReturning = gameFlow.hasBackToChallengeFlow() && IsNotIn(gameFlow, BackToChallengeState::Ended);
    return IsIn(gameFlow, GameState::Challenge) && !isReturning;
}

/// Takes what was won, and looks for the next challenge.
static void Leave(Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    // Lowered before anything else, since the flag is what opens the popup: left up, it would open
    // again once the player is idle.
    challenge.isChallengeTimeIsOver(false);
    // The result is ignored, so the next challenge is asked for even if collecting failed.
    AskAndWait(contexts, CollectChallengeRequest(), [&](bool) { challenge.isPerformChallengeRequest(true); });
    if (IsIn(contexts.gameFlow(), GameState::Challenge)) contexts.gameFlow().ReplaceGameState(GameState::Lobby);
}

static void CountDown(ecs::Feature& time, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    const auto update = [&] {
        const int left = TimeLeft(contexts);
        // Replaced only when the number differs, because each replacement wakes the systems that
        // listen for the timer.
        if (!challenge.hasChallengeTimer() || challenge.challengeTimer().RemainingTime != left)
            challenge.ReplaceChallengeTimer(left);
    };

    // A new config starts the countdown again, even from 0. One that has ended leaves the timer as
    // it was.
    time.On("InitChallengeTimerSystem", challenge, {ChallengeMatcher::ChallengeConfig()},
            [update](const ChallengeEntity& entity) {
                if (!entity.challengeConfig().IsEnded) update();
            });
    // At 0 the counting stops, and game time alone never restarts it. So the reactions to 0 aren't
    // repeated with each tick.
    time.On("ChallengeTimerSystem", contexts.gameFlow(), {GameFlowMatcher::GameTime()}, [&, update] {
        if (challenge.hasChallengeConfig() && challenge.hasChallengeTimer() &&
            challenge.challengeTimer().RemainingTime > 0)
            update();
    });
}

/// Counts down, and tells the player when it is over, as soon as nothing else needs an answer.
void ChallengeTimeFeature(ecs::Feature& time, Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();

    CountDown(time, contexts);
    // Shared by the timer system and the game state system. During a match neither state below
    // fits and nothing happens; the next change of state then calls this again with the timer
    // still at 0.
    const auto notice = [&] {
        if (!IsOverWithNothingWon(challenge)) return;
        if (IsIn(contexts.gameFlow(), GameState::Challenge)) challenge.isChallengeTimeIsOver(true);
        // In the lobby the next one is as good.
        if (IsIn(contexts.gameFlow(), GameState::Lobby)) challenge.isPerformChallengeRequest(true);
    };
    time.On("CustomChallengeTimeIsOverEventInChallengeSystem", challenge, {ChallengeMatcher::ChallengeTimer()}, notice);
    // Whoever has won something hears it from the server, and doesn't wait for its next answer.
    auto& question = time.Keep<engine::Subscription>();
    time.On("AskForChallengeEndSystem", challenge, {ChallengeMatcher::ChallengeTimer()}, [&] {
        // The counterpart of notice: at 0, exactly one of the two has something to do.
        if (challenge.challengeTimer().RemainingTime > 0 || IsOverWithNothingWon(challenge)) return;
        // One subscription holds first the delay and then the request that the delay starts. It is
        // kept by the feature, as both outlive this call. The handler does nothing with the
        // answer.
        question = engine::Stage::current().After(
            1, [&] { question = SendPatiently(contexts, GetEventMessagesRequest())([](const auto&) {}); });
    });
    // It may have run out during a match.
    time.On("CustomChallengeTimeIsOverEventAfterMatchSystem", contexts.gameFlow(), {GameFlowMatcher::GameState()},
            notice);
    // No board can be entered any more, and no gift looked into.
    time.EachFrame("CloseCardsWhenChallengeTimeIsOverSystem", [&] {
        // Checked each frame rather than once, so that a card opened after the flag went up is
        // closed as well.
        if (!challenge.isChallengeTimeIsOver() || IsNotIn(contexts.gameFlow(), GameState::Challenge)) return;
        for (const PopupAlias alias : {ChallengePopup::ChallengeTooltip, LobbyPopup::BoardDescriptionPopup})
            CloseByButton(contexts.popup(), alias);
    });
    AfterPopups(
        time, "OpenChallengeTimeIsOverPopupSystem", contexts,
        [&] { return challenge.isChallengeTimeIsOver() && IsIdle(contexts); },
        [&] { OpenPopup(contexts.popup(), ChallengePopup::ChallengeTimeIsOver); });
    // Also when it couldn't be shown.
    OnPopupClosed(time, "CloseChallengeTimeIsOverPopupGoToLobbySystem", contexts, {ChallengePopup::ChallengeTimeIsOver},
                  [&] { Leave(contexts); });
}

}  // namespace game
