/*
 * Keeps a game's hold on the wallet from Begin to End, and tells a waiting player that something
 * still runs. The bubbles for waiting and failure appear only while isSeen agrees.
 */
#include "minigames/common/MiniGamePlay.h"

#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Stage.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/MinigamesPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"

namespace game {

void MiniGamePlay::Begin() {
    // A play that still runs gives its hold back first, so each hold has one release.
    End();
    _isRunning = true;
    HoldWallet(_contexts.gameInfo(), _game);
    AskForPatience();
}

void MiniGamePlay::End() {
    // The exchange makes a second End harmless: the wallet is released once for each Begin, while
    // the subscriptions are ended in either case.
    if (std::exchange(_isRunning, false)) {
        ReleaseWallet(_contexts.gameInfo(), _game);
        _contexts.gameInfo().isCoinsUpdate(true);
    }
    _question.End();
    _patience.End();
}

/// Whether the player still sees the game that a message speaks of. The popup "Reconnection" tells more than that.
bool MiniGamePlay::isSeen() const {
    PopupContext& popups = _contexts.popup();
    if (IsShowingNow(popups, PlatformPopup::Reconnection)) return false;
    return _tab == MiniGamesEnum::None ||
           (IsShowingNow(popups, MinigamesPopup::MiniGames) && _contexts.gameFlow().switchMiniGame().MiniGame == _tab);
}

void MiniGamePlay::AskForPatience() {
    constexpr double moment = 2.5;
    _patience = engine::Stage::current().After(moment, [this] {
        if (isSeen()) ShowInfoBubble(_contexts.popup(), "One moment, please");
        AskForPatience();
    });
}

void MiniGamePlay::TellFailure() const {
    if (isSeen()) ShowFailureBubble(_contexts.popup());
}

}  // namespace game
