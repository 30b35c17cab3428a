#include "minigames/common/MiniGamePlay.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Stage.h"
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
    _patience.End();
    _askAgain = nullptr;
}

/// Who has gone on to something else meanwhile wouldn't know what is meant.
bool MiniGamePlay::isSeen() const {
    return _tab == MiniGamesEnum::None || (IsShowingNow(_contexts.popup(), MinigamesPopup::MiniGames) &&
                                           _contexts.gameFlow().switchMiniGame().MiniGame == _tab);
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

IRequestManager& MiniGamePlay::requests() const { return *_contexts.dI().requestManager(); }

}  // namespace game
