#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Turns.h"
#include "popups/CommonPopups.h"

namespace game {

/// Only the server ends a match: when the time is up, the game waits for it.
void MatchSynchronizeFeature(ecs::Feature& synchronize, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const auto end = [&] { gameplay.isMatchSynchronizing(false); };

    // The announcement of a turn is gone as soon as the turn begins.
    synchronize.On("MatchSynchronizedOnTurnStartProcessedSystem", gameplay,
                   {AddedOrRemoved(GameplayMatcher::ProcessedStartTurn())}, end);
    // A move that comes in the last moment can be watched.
    synchronize.On("MatchSynchronizedOnOpponentMoveSystem", gameplay, {GameplayMatcher::OpponentMoveCanBeCompleted()},
                   end);
    synchronize.On("MatchSynchronizedOnReadyToShowMatchResultSystem", gameplay,
                   {GameplayMatcher::ReadyToShowMatchResult()}, end);
    synchronize.On("ShowHideMatchSynchSystem", gameplay, {AddedOrRemoved(GameplayMatcher::MatchSynchronizing())}, [&] {
        const bool isWaiting = gameplay.isMatchSynchronizing();
        ShowWaiting(contexts.popup(), isWaiting, {}, isWaiting ? "Match synchronizing..." : "");
    });
    synchronize.On("TimeOutMatchFinishSystem", gameplay, {GameplayMatcher::GameTimer()},
                   [&](const GameplayEntity& timer) {
                       if (timer.gameTimer().TimeLeft <= 0 && !gameplay.isOpponentMoveCanBeCompleted() &&
                           (MatchIs(gameplay, MatchStatus::Started) || MatchIs(gameplay, MatchStatus::Resign)))
                           gameplay.isMatchSynchronizing(true);
                   });
}

}  // namespace game
