#include "match/GameplayFeature.h"

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/AutoPassCheckersFeature.h"
#include "match/AutoRollFeature.h"
#include "match/DiceRollFeature.h"
#include "match/DoubleOfferFeature.h"
#include "match/DoubleOrNothingFeature.h"
#include "match/EarlyMessagesFeature.h"
#include "match/ExtraCheckFeature.h"
#include "match/GameTimerFeature.h"
#include "match/GetXpFeature.h"
#include "multiplayer/MatchingFeature.h"

namespace game {

FeatureRules ShowOpponentPassToggleableFeature, StarterPopupFeature, StartMatchFlowFeature, PassAttemptFeature,
    AutoCompleteFeature, ActionHandleFeature, MoveCompleteFeature, GameplayCleanupFeature, HighlightPointsFeature,
    BoardInfoFeature, TurnStartFeature, RollButtonFeature, ThrowDiceFeature, NoAvailableMovesPopupFeature,
    OpponentMoveFeature, MatchListenersFeature, OpponentLeftFeature, PointsMovementFeature,
    RollButtonAppearanceTimerFeature, OpponentMoveFeatureSr, ActivityReportFeature, MatchFinishFeature,
    IncreaseBetFeature;

GameplayFeature::GameplayFeature(Contexts& contexts) {
    // The order is behaviour.
    Add(ShowOpponentPassToggleableFeature, contexts);
    Add<AutoPassCheckersFeature>(contexts);
    Add(StarterPopupFeature, contexts);
    Add(StartMatchFlowFeature, contexts);
    Add<MatchingFeature>(contexts);
    Add(PassAttemptFeature, contexts);
    Add(AutoCompleteFeature, contexts);
    Add(ActionHandleFeature, contexts);
    Add<GetXpFeature>(contexts);
    Add(MoveCompleteFeature, contexts);
    Add(GameplayCleanupFeature, contexts);
    Add(HighlightPointsFeature, contexts);
    Add(BoardInfoFeature, contexts);
    Add<CanDoubleFeature>(contexts);
    Add(TurnStartFeature, contexts);
    Add<DiceRollFeature>(contexts);
    Add(RollButtonFeature, contexts);
    Add(ThrowDiceFeature, contexts);
    Add(NoAvailableMovesPopupFeature, contexts);
    Add(OpponentMoveFeature, contexts);
    Add<MatchSynchronizeFeature>(contexts);
    Add(MatchListenersFeature, contexts);
    Add(OpponentLeftFeature, contexts);
    Add<GameTimerFeature>(contexts);
    Add<AutoRollFeature>(contexts);
    Add<DiceSelectPopupFeature>(contexts);
    Add(PointsMovementFeature, contexts);
    Add(RollButtonAppearanceTimerFeature, contexts);
    Add<EarlyMessagesFeature>(contexts);
    Add<DiceDropFlowFeature>(contexts);
    Add(OpponentMoveFeatureSr, contexts);
    Add(ActivityReportFeature, contexts);
    Add(MatchFinishFeature, contexts);
    Add<DoubleOfferFeature>(contexts);
    Add<DoubleOrNothingFeature>(contexts);
    Add<ExtraCheckFeature>(contexts);
    Add(IncreaseBetFeature, contexts);
    Add<ecs::NextFrameCleanupSystem>(contexts.gameplay(), GameplayMatcher::ReadyToDestroy());
}

}  // namespace game
