#include "match/GameplayFeature.h"

#include "app/Features.h"
#include "match/IncreaseBetFeature.h"
#include "match/MatchFinishFeature.h"
#include "match/MatchListenersFeature.h"
#include "match/MoveCompleteFeature.h"
#include "match/OpponentMoveFeature.h"
#include "match/PassFeatures.h"
#include "match/RollButtonFeature.h"
#include "match/ShowOpponentPassFeature.h"
#include "match/StartMatchFlowFeature.h"
#include "match/ThrowDiceFeature.h"
#include "match/TurnStartFeature.h"

namespace game {

FeatureRules AutoPassCheckersFeature, GetXpFeature, CanDoubleFeature, DiceRollFeature, MatchSynchronizeFeature,
    GameTimerFeature, AutoRollFeature, DiceSelectPopupFeature, EarlyMessagesFeature, DiceDropFlowFeature,
    DoubleOfferFeature, DoubleOrNothingFeature, ExtraCheckFeature, MatchingFeature;

GameplayFeature::GameplayFeature(Contexts& contexts) {
    // The order is behaviour.
    Add<ShowOpponentPassToggleableFeature>(contexts);
    Add(AutoPassCheckersFeature, contexts);
    Add<StarterPopupFeature>(contexts);
    Add<StartMatchFlowFeature>(contexts);
    Add(MatchingFeature, contexts);
    Add<PassAttemptFeature>(contexts);
    Add<AutoCompleteFeature>(contexts);
    Add<ActionHandleFeature>(contexts);
    Add(GetXpFeature, contexts);
    Add<MoveCompleteFeature>(contexts);
    Add<GameplayCleanupFeature>(contexts);
    Add<HighlightPointsFeature>(contexts);
    Add<BoardInfoFeature>(contexts);
    Add(CanDoubleFeature, contexts);
    Add<TurnStartFeature>(contexts);
    Add(DiceRollFeature, contexts);
    Add<RollButtonFeature>(contexts);
    Add<ThrowDiceFeature>(contexts);
    Add<NoAvailableMovesPopupFeature>(contexts);
    Add<OpponentMoveFeature>(contexts);
    Add(MatchSynchronizeFeature, contexts);
    Add<MatchListenersFeature>(contexts);
    Add<OpponentLeftFeature>(contexts);
    Add(GameTimerFeature, contexts);
    Add(AutoRollFeature, contexts);
    Add(DiceSelectPopupFeature, contexts);
    Add<PointsMovementFeature>(contexts);
    Add<RollButtonAppearanceTimerFeature>(contexts);
    Add(EarlyMessagesFeature, contexts);
    Add(DiceDropFlowFeature, contexts);
    Add<OpponentMoveFeatureSr>(contexts);
    Add<ActivityReportFeature>(contexts);
    Add<MatchFinishFeature>(contexts);
    Add(DoubleOfferFeature, contexts);
    Add(DoubleOrNothingFeature, contexts);
    Add(ExtraCheckFeature, contexts);
    Add<IncreaseBetFeature>(contexts);
    Add<DestroyEntitiesGameplaySystem>(contexts);
}

}  // namespace game
