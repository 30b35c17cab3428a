#include "minigames/common/MiniGamePlay.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"

namespace game {

std::weak_ptr<const int> MiniGamePlay::Begin() {
    HoldWallet(_contexts.gameInfo(), _game);
    _play = std::make_shared<const int>();
    return _play;
}

void MiniGamePlay::End() {
    if (_play) ReleaseWallet(_contexts.gameInfo(), _game);
    _play.reset();
}

/// Who has gone on to something else meanwhile wouldn't know what is meant.
void MiniGamePlay::TellFailure() const {
    const bool isSeen = _tab == MiniGamesEnum::None || (IsShowingNow(_contexts.popup(), MinigamesPopup::MiniGames) &&
                                                        _contexts.gameFlow().switchMiniGame().MiniGame == _tab);
    if (isSeen) ShowFailureBubble(_contexts.popup());
}

IRequestManager& MiniGamePlay::requests() const { return *_contexts.dI().requestManager(); }

}  // namespace game
