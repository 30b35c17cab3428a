/*
 * Checks a game state before use, and chooses the word and the sound for a hand's result.
 */
#include "minigames/blackjack/Hands.h"

#include "backend/records/Json.h"
#include "contexts/Sound.h"
#include "util/Logger.h"

namespace game {

// Only the first gap is logged. The left hand isn't checked, as it may well be empty without a
// split.
bool IsWhole(const BlackjackGameStateData& state) {
    const Logger logger("BlackJack");
    if (state.Id.empty())
        logger.Error("BlackJack 'game state' data is null");
    else if (state.Dealer.Cards.empty())
        logger.Error("BlackJack 'dealer' data is null");
    else if (state.Player.RightHand.Cards.empty())
        logger.Error("BlackJack 'player' data or its hands are null.\nData: {0}", WriteJson(state));
    else
        return true;
    return false;
}

// A loss with 22 points becomes Bust, one with 20 stays Lose, and other results pass through
// whatever the points.
Result ResultToShow(const ShowResultComponent& shown) {
    return shown.Result == Result::Lose && shown.Points > 21 ? Result::Bust : shown.Result;
}

static GameSoundKey SoundOf(Result result) {
    switch (result) {
        case Result::Win: return GameSoundKey::Win;
        case Result::Tie: return GameSoundKey::Tie;
        case Result::Blackjack: return GameSoundKey::BigWin;
        // Bust ends up here too and sounds like a loss.
        default: return GameSoundKey::Lose;
    }
}

void PlayResultSound(SoundContext& sounds, Result result) { sounds.CreateEntity().AddPlaySound(SoundOf(result)); }

}  // namespace game
