#include "minigames/blackjack/Hands.h"

#include "contexts/Sound.h"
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

Result ResultToShow(const ShowResultComponent& shown) {
    return shown.Result == Result::Lose && shown.Points > 21 ? Result::Bust : shown.Result;
}

static GameSoundKey SoundOf(Result result) {
    switch (result) {
        case Result::Win: return GameSoundKey::Win;
        case Result::Tie: return GameSoundKey::Tie;
        case Result::Blackjack: return GameSoundKey::BigWin;
        default: return GameSoundKey::Lose;
    }
}

void PlayResultSound(SoundContext& sounds, Result result) { sounds.CreateEntity().AddPlaySound(SoundOf(result)); }

}  // namespace game
