/*
 * Plays out the gamble after a won match. Only the outcome is taken from the server's answer:
 * Throw draws two totals that agree with it, SplitValueToDices breaks each into a pair of dice,
 * and the result is stored before the dice popup is opened. Closing the offer or result popup
 * leads back to the lobby once the gamble is marked complete.
 */
#include <array>
#include <random>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "gameflow/GameStates.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static int Draw(int from, int to) {
    // Being static, the generator is seeded once and carries on its sequence from draw to draw.
    // Both bounds of a draw are inclusive.
    static std::mt19937 random{std::random_device()()};
    return std::uniform_int_distribution(from, to)(random);
}

static std::array<int, 2> SplitValueToDices(int value) {
    static constexpr int MinDiceValue = 1, MaxDiceValue = 6;
    // The range of the first die keeps the second between 1 and 6. A total of 9 draws 3 to 6 and
    // leaves 6 to 3; a total of 4 draws 1 to 3 and leaves 3 to 1. Totals must lie between 2 and
    // 12.
    const int first = value > MaxDiceValue ? Draw(value - MaxDiceValue, MaxDiceValue) : Draw(MinDiceValue, value - 1);
    return {first, value - first};
}

static void Throw(GameplayContext& gameplay, bool isWin) {
    static constexpr int MinDoubleOrNothingValue = 2, MaxDoubleOrNothingValue = 12;
    // The winner starts at 3 so that a lower total remains for the loser. A winner of 3 forces a
    // loser of 2, and a tie can't occur.
    const int winner = Draw(MinDoubleOrNothingValue + 1, MaxDoubleOrNothingValue);
    const int loser = Draw(MinDoubleOrNothingValue, winner - 1);
    const int player = isWin ? winner : loser, dealer = isWin ? loser : winner;
    gameplay.Put(DoubleOrNothingResultComponent{.PlayerValue = player,
                                                .DealerValue = dealer,
                                                .PlayerDices = SplitValueToDices(player),
                                                .DealerDices = SplitValueToDices(dealer),
                                                .IsWin = isWin});
}

/// The gamble after a won match: the server says who wins, and dice are found that agree with it.
void DoubleOrNothingFeature(ecs::Feature& doubleOrNothing, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    doubleOrNothing.On("DoubleOrNothingResponseHandleSystem", contexts.input(), {InputMatcher::WebDoubleOrNothing()},
                       [&](const InputEntity& answer) {
                           Throw(gameplay, answer.webDoubleOrNothing().Result);
                           OpenPopup(contexts.popup(), MatchPopup::DoubleOrNothingDice);
                       });
    OnPopupClosed(doubleOrNothing, "DoubleOrNothingCompleteSystem", contexts,
                  {MatchPopup::DoubleOrNothingOffer, MatchPopup::DoubleOrNothingResult}, [&] {
                      if (gameplay.isDoubleOrNothingComplete()) ReturnToLobby(contexts.gameFlow());
                  });
}

}  // namespace game
