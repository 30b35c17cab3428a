#include "app/Features.h"
#include "challenge/ChallengeEventStatus.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameflow/GameStates.h"
#include "gameflow/featured/FeaturedStep.h"
#include "popups/AfterPopups.h"
#include "popups/ChallengePopup.h"
#include "util/Enum.h"

namespace game {

static bool IsWalking(Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    return challenge.isPlayingUnlockAnimation() ||
           (challenge.hasPathAnimation() &&
            challenge.pathAnimation().AnimationState != ChallengePathAnimationState::Ended);
}

/// Each of these comes up once in a visit; whoever sees one isn't offered coins besides.
static bool ShowOnce(Contexts& contexts, PopupAlias popup, void (GameFlowContext::*setShown)(bool)) {
    (contexts.gameFlow().*setShown)(true);
    contexts.gameInfo().isDropPotential(false);
    OpenPopup(contexts.popup(), popup);
    return true;
}

static bool OfferToStay(Contexts& contexts) {
    return FindBenchmark(contexts.challenge(), BenchmarkStatus::PendingKeepProgress) &&
           !contexts.gameFlow().isBackToChallengeRebuyPopupShownInFlow() &&
           ShowOnce(contexts, ChallengePopup::ChallengeRebuy, &GameFlowContext::isBackToChallengeRebuyPopupShownInFlow);
}

/// Its prizes wait to be collected.
static bool IsCompleted(ChallengeContext& challenge) {
    return challenge.hasChallengeProgress() &&
           challenge.challengeProgress().Passed == challenge.challengeProgress().Total &&
           FindBenchmark(challenge, BenchmarkStatus::PendingPrizeClaim);
}

static bool Congratulate(Contexts& contexts) {
    return IsCompleted(contexts.challenge()) && !contexts.gameFlow().isBackToChallengeCompletedShownInFlow() &&
           ShowOnce(contexts, ChallengePopup::ChallengeCompleted,
                    &GameFlowContext::isBackToChallengeCompletedShownInFlow);
}

static bool HandOverPrizes(Contexts& contexts) {
    return IsCompleted(contexts.challenge()) && OpenPopup(contexts.popup(), ChallengePopup::ChallengeCollect);
}

/// What the lobby shows to those who come back there.
template <FeaturedQueueStepAlias alias>
static bool ShowAsInLobby(Contexts& contexts) {
    const FeaturedStep* step = FeaturedStep::Find(alias);
    return step && step->description.Show(contexts) == FeaturedStepStart::Shown;
}

/// In their order. Each says whether there is something that the player has to see first.
constexpr struct {
    BackToChallengeState state;
    bool (*show)(Contexts& contexts);
} steps[] = {
    {BackToChallengeState::PathAnimation, IsWalking},
    {BackToChallengeState::Rebuy, OfferToStay},
    {BackToChallengeState::ChallengeCompleted, Congratulate},
    {BackToChallengeState::ChallengeCollectPrizeShow, HandOverPrizes},
    {BackToChallengeState::ShowFbConnection, ShowAsInLobby<FeaturedQueueStepAlias::FbConnection>},
    {BackToChallengeState::StoreDropPotential, ShowAsInLobby<FeaturedQueueStepAlias::StoreDropPotential>},
    {BackToChallengeState::SpecialSale, ShowAsInLobby<FeaturedQueueStepAlias::EventDrivenSpecialSale>},
    {BackToChallengeState::ChallengeTimeIsOver, ShowAsInLobby<FeaturedQueueStepAlias::ChallengeTimeIsOver>},
};

/// Then there is no place to keep any more, and the player hears that before anything else.
static bool IsOverWithStepLost(ChallengeContext& challenge) {
    return challenge.isChallengeTimeIsOver() && FindBenchmark(challenge, BenchmarkStatus::PendingKeepProgress);
}

/// Passes over everything that has nothing to show. Who has chosen a board wants to see nothing else.
static void GoOn(Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    const auto* step =
        std::ranges::find(steps, gameFlow.backToChallengeFlow().State, [](const auto& each) { return each.state; });
    for (step = step == std::end(steps) ? steps : step + 1; step != std::end(steps); ++step) {
        if (IsOverWithStepLost(contexts.challenge()) && step->state != BackToChallengeState::PathAnimation &&
            step->state != BackToChallengeState::ChallengeTimeIsOver)
            continue;
        gameFlow.ReplaceBackToChallengeFlow(step->state);
        if (!gameFlow.hasStartLevel() && step->show(contexts)) return;
    }
    gameFlow.ReplaceBackToChallengeFlow(BackToChallengeState::Ended);
}

/// Shows whoever comes to the road of the challenge what has happened there, one thing after the other, and again when
/// the server has news meanwhile.
void BackToChallengeFeature(ecs::Feature& flow, Contexts& contexts) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    ChallengeContext& challenge = contexts.challenge();
    const auto start = [&] {
        gameFlow.ReplaceBackToChallengeFlow(BackToChallengeState::Init);
        GoOn(contexts);
    };
    const auto isUnderWay = [&] {
        return gameFlow.hasBackToChallengeFlow() && IsNotIn(gameFlow, BackToChallengeState::Ended);
    };

    flow.On("BackToChallengeFlowInitSystem", gameFlow, {GameFlowMatcher::GameState()}, [&, start, isUnderWay] {
        if (IsIn(gameFlow, GameState::Challenge)) {
            gameFlow.isBackToChallengeRebuyPopupShownInFlow(false);
            gameFlow.isBackToChallengeCompletedShownInFlow(false);
            start();
        } else if (isUnderWay()) {
            gameFlow.ReplaceBackToChallengeFlow(BackToChallengeState::Ended);
        }
    });
    flow.On("BackToChallengeNewsSystem", challenge, {ChallengeMatcher::Benchmark()}, [&, start, isUnderWay] {
        if (IsIn(gameFlow, GameState::Challenge) && !isUnderWay()) start();
    });
    AfterPopups(
        flow, "BackToChallengeFlowSystem", contexts, [&, isUnderWay] { return isUnderWay() && !IsWalking(contexts); },
        [&] { GoOn(contexts); });
    // There is nothing left to play for.
    OnPopupClosed(flow, "ChallengeGoToLobbySystem", contexts, {ChallengePopup::ChallengeCollect}, [&] {
        if (IsIn(gameFlow, GameState::Challenge) && challenge.hasChallengeConfig() &&
            challenge.challengeConfig().Status == ToText(ChallengeEventStatus::Won))
            gameFlow.ReplaceGameState(GameState::Lobby);
    });
    // Decided elsewhere, by an answer that got lost, or by time.
    flow.On(
        "CloseChallengeRebuyPopupSystem", challenge,
        {ChallengeMatcher::Benchmark(), ChallengeMatcher::ChallengeTimeIsOver()}, [&] {
            if (FindBenchmark(challenge, BenchmarkStatus::PendingKeepProgress) && !challenge.isChallengeTimeIsOver())
                return;
            for (const PopupAlias popup : {ChallengePopup::ChallengeRebuy, ChallengePopup::ChallengeAreYouSure})
                CloseByButton(contexts.popup(), popup);
        });
}

}  // namespace game
