/*
 * Starts play on the first board that is neither an invitation nor a challenge. If there is none,
 * it logs an error and starts nothing.
 */
#include "lobby/FirstBoard.h"

#include <cstdlib>

#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "util/Logger.h"

namespace game {

void StartFirstBoard(Contexts& contexts) {
    for (const GameInfoEntity& board : contexts.gameInfo().GetGroup(GameInfoMatcher::LevelInfo()).entities()) {
        const LevelInfoComponent& info = board.levelInfo();
        if (info.Invite || info.IsChallenge) continue;
        return contexts.gameFlow().ReplacePlayBoardAction(std::atoi(info.Index.c_str()), false, "");
    }
    Log().Error("No locations in config.");
}

}  // namespace game
