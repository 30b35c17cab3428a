#include "backend/hubs/SignalrManager.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Matching.h"
#include "gameflow/OnGameState.h"
#include "match/Turns.h"
#include "multiplayer/Acknowledgement.h"

namespace game {

struct FinishAcknowledged {};

static void SendFinish(Contexts& contexts) {
    MatchingContext& matching = contexts.matching();
    if (contexts.gameplay().isOpponentLeft() || !matching.hasMatching()) return ReadyToNextStep(matching);
    CallAndHear<FinishAcknowledged>(contexts.backend(), gameplayhub::Method::FinishMatching,
                                    ToText(matching.matching().Id));
}

static void CleanUp(Contexts& contexts) {
    if (!contexts.matching().isCleanupContext()) return;
    const bool isNextWanted = contexts.matching().isNextMatchingWanted();
    ResetMatching(contexts);
    if (contexts.gameplay().hasMatching()) contexts.gameplay().RemoveMatching();
    if (isNextWanted) InitiateMatchingFlow(contexts.matching());
}

/// Takes leave of the match's server, after the last match with this opponent.
void LeaveMatchFeature(ecs::Feature& leave, Contexts& contexts) {
    MatchingContext& matching = contexts.matching();

    leave.On("DisconnectGameplayOnCantRematchSystem", contexts.gameplay(), {GameplayMatcher::MatchResult()},
             [&](const GameplayEntity& entity) {
                 if (!entity.matchResult().CanRematch) FinishMatchingFlow(matching);
             });
    // The end of a running match is still to be heard there.
    leave.On("DisconnectGameplayWhenOpponentLeftSystem", contexts.backend(), {BackendMatcher::OnOpponentLeft()}, [&] {
        if (!MatchIs(contexts.gameplay(), MatchStatus::Started) || contexts.gameplay().hasMatchResult())
            FinishMatchingFlow(matching);
    });
    // By whatever way the player came back.
    OnGameState(leave, "LeaveMatchInLobbySystem", contexts, GameState::Lobby, [&] { FinishMatchingFlow(matching); });
    OnMatchingState(leave, "SendFinishMatchingRequestSystem", contexts, MatchingState::Finish,
                    [&] { SendFinish(contexts); });
    GoOnWhenHeard<FinishAcknowledged>(leave, "HandleFinishMatchingAcknowledgeSystem", contexts, MatchingState::Finish);
    OnMatchingState(leave, "DisconnectGameplaySystem", contexts, MatchingState::DisconnectGameplay, [&] {
        contexts.gameInfo().isSrGameplayConnect(false);
        contexts.dI().signalRManager()->GameplayDisconnect();
        ReadyToNextStep(matching);
    });
    // The context goes at the end of the frame, so that every system has seen the last state.
    OnMatchingState(leave, "MatchingCleanupSystem", contexts, MatchingState::Cleanup,
                    [&] { matching.isCleanupContext(true); });
    leave.AtFrameEnd("MatchingCleanupSystem", [&] { CleanUp(contexts); });
}

}  // namespace game
