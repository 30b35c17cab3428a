#include "app/Features.h"
#include "contexts/Checker.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/PopupRequests.h"

namespace game {

/// Checkers that the player collects, each with a look and benefits of its own. The game only shows them, beginning
/// with the one that the player has reached.
void CheckerFeature(ecs::Feature& checkers, Contexts& contexts) {
    const auto selectCurrent = [&] {
        const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
        if (player && player->hasCheckersProgress())
            contexts.checker().ReplaceSelectedChecker(static_cast<int>(player->checkersProgress().CheckersLevel));
    };
    checkers.On("InitSelectedCheckerSystem", contexts.gameInfo(), {GameInfoMatcher::CheckersProgress()}, selectCurrent);
    OnPopupOpened(checkers, "CheckerPopupOpenedSystem", contexts, {PopupAlias::CheckersPopup}, selectCurrent);
}

}  // namespace game
