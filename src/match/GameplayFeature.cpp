#include "match/GameplayFeature.h"

#include "match/DiceRollFeature.h"
#include "match/EarlyMessagesFeature.h"
#include "match/HeadlessDiceFeature.h"
#include "match/MoveCompleteFeature.h"
#include "match/OpponentMoveFeature.h"
#include "match/PassFeatures.h"
#include "match/RollButtonFeature.h"
#include "match/ShowOpponentPassFeature.h"
#include "match/StartMatchFlowFeature.h"
#include "match/TurnStartFeature.h"

namespace game {

GameplayFeature::GameplayFeature(Contexts& contexts) {
    Add<ShowOpponentPassToggleableFeature>(contexts);
    Add<StarterPopupFeature>(contexts);
    Add<StartMatchFlowFeature>(contexts);
    Add<PassAttemptFeature>(contexts);
    Add<AutoCompleteFeature>(contexts);
    Add<ActionHandleFeature>(contexts);
    Add<MoveCompleteFeature>(contexts);
    Add<HighlightPointsFeature>(contexts);
    Add<TurnStartFeature>(contexts);
    Add<DiceRollFeature>(contexts);
    Add<RollButtonFeature>(contexts);
    Add<HeadlessDiceFeature>(contexts);
    Add<NoAvailableMovesPopupFeature>(contexts);
    Add<OpponentMoveFeature>(contexts);
    Add<PointsMovementFeature>(contexts);
    Add<RollButtonAppearanceTimerFeature>(contexts);
    Add<EarlyMessagesFeature>(contexts);
    Add<DiceDropFlowFeature>(contexts);
    Add<OpponentMoveFeatureSr>(contexts);
}

}  // namespace game
