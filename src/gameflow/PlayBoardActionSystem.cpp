/*
 * Turns a request to play a board, given by its id, into a start level, looking the level up by
 * the id as text.
 */
#include "gameflow/PlayBoardActionSystem.h"

#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "gameinfo/LevelInfos.h"

namespace game {

PlayBoardActionSystem::PlayBoardActionSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::PlayBoardAction()}), _contexts(contexts) {}

void PlayBoardActionSystem::Execute(const Entities& actions) {
    const PlayBoardActionComponent action = actions[0].playBoardAction();
    // The values were copied above, so the request can go first. It is used up even if no level
    // has that id, and then nothing starts.
    _contexts.gameFlow().RemovePlayBoardAction();
    if (const GameInfoEntity* level = GetLevelInfo(_contexts.gameInfo(), std::to_string(action.Id)))
        _contexts.gameFlow().ReplaceStartLevel(level->levelInfo().Index, action.NeedBoardDescriptionPopup,
                                               action.CouponId, false, level->levelInfo().IsAchievements, 0, 0);
}

}  // namespace game
