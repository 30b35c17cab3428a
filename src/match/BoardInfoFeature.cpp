#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"

namespace game {

/// Asks for the icon of each board, and counts how far each side still has to go.
void BoardInfoFeature(ecs::Feature& info, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    info.On("LoadLevelIconsSystem", contexts.gameInfo(), {GameInfoMatcher::LevelInfo()},
            [&](const GameInfoEntity& board) {
                const LevelInfoComponent& info = board.levelInfo();
                contexts.gameResources().CreateEntity().AddBoardLoader(info.Index, info.IconUrl, info.SpecialBageUrl);
            });
    info.On("PipCounterProcessSystem", gameplay,
            {AddedOrRemoved(GameplayMatcher::Action()), AddedOrRemoved(GameplayMatcher::DiceDrop())}, [&] {
                const Board board = GetBoard(gameplay);
                for (GameplayEntity& counter : gameplay.GetGroup(GameplayMatcher::PipCounter()).entities()) {
                    const GameplayPlayerType side = counter.pipCounter().GameplayPlayerType;
                    counter.ReplacePipCounter(side, CountPips(board, side));
                }
            });
}

}  // namespace game
