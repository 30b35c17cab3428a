/*
 * Recounts the distance for the side of each pip counter whenever an action or a dice drop is
 * added or removed.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"

namespace game {

/// Counts how far each side still has to go.
void PipCounterFeature(ecs::Feature& pips, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();

    pips.On("PipCounterProcessSystem", gameplay,
            {AddedOrRemoved(GameplayMatcher::Action()), AddedOrRemoved(GameplayMatcher::DiceDrop())}, [&] {
                const Board board = GetBoard(gameplay);
                for (GameplayEntity& counter : gameplay.GetGroup(GameplayMatcher::PipCounter()).entities()) {
                    // The side is read first and written back, since replacing the component sets
                    // both of its values.
                    const GameplayPlayerType side = counter.pipCounter().GameplayPlayerType;
                    counter.ReplacePipCounter(side, CountPips(board, side));
                }
            });
}

}  // namespace game
