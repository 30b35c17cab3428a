#include "minigames/common/MiniGamePlay.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"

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

void MiniGamePlay::TellFailure() const { ShowFailureBubble(_contexts.popup()); }

IRequestManager& MiniGamePlay::requests() const { return *_contexts.dI().requestManager(); }

}  // namespace game
