#include "contexts/BlackjackCasino.h"
#include "gameflow/OnGameState.h"

namespace game {

/// The Card Room: blackjack at a table of its own.
void BlackjackCasinoFeature(ecs::Feature& casino, Contexts& contexts) {
    // Whoever sits down stays, however the last visit ended.
    OnGameState(casino, "EnterBlackjackCasinoSystem", contexts, GameState::BlackJack,
                [&] { contexts.blackjackCasino().isReadyToExitBlackjackChallenge(false); });
}

}  // namespace game
