#include "minigames/blackjack/Hands.h"

#include "util/Logger.h"

namespace game {

bool IsWhole(const BlackjackGameStateData& state) {
    const char* missing = state.Id.empty()                       ? "game state"
                          : state.Dealer.Cards.empty()           ? "dealer"
                          : state.Player.RightHand.Cards.empty() ? "player"
                                                                 : nullptr;
    if (missing) Logger("BlackJack").Error("BlackJack '{0}' data is null", missing);
    return !missing;
}

}  // namespace game
