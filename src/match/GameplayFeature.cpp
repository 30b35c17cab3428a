#include "match/GameplayFeature.h"

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "multiplayer/MatchingFeature.h"

namespace game {

FeatureRules ShowOpponentPassToggleableFeature, AutoPassCheckersFeature, StarterPopupFeature, StartMatchFlowFeature,
    PassAttemptFeature, AutoCompleteFeature, ActionHandleFeature, GetXpFeature, MoveCompleteFeature,
    GameplayCleanupFeature, HighlightPointsFeature, BoardInfoFeature, CanDoubleFeature, TurnStartFeature,
    DiceRollFeature, RollButtonFeature, ThrowDiceFeature, NoAvailableMovesPopupFeature, OpponentMoveFeature,
    MatchSynchronizeFeature, MatchListenersFeature, OpponentLeftFeature, GameTimerFeature, AutoRollFeature,
    DiceSelectPopupFeature, PointsMovementFeature, RollButtonAppearanceTimerFeature, EarlyMessagesFeature,
    DiceDropFlowFeature, OpponentMoveFeatureSr, ActivityReportFeature, MatchFinishFeature, DoubleOfferFeature,
    DoubleOrNothingFeature, ExtraCheckFeature, IncreaseBetFeature;

GameplayFeature::GameplayFeature(Contexts& contexts) {
    // The order is behaviour.
    Add(ShowOpponentPassToggleableFeature, contexts);
    Add(AutoPassCheckersFeature, contexts);
    Add(StarterPopupFeature, contexts);
    Add(StartMatchFlowFeature, contexts);
    Add<MatchingFeature>(contexts);
    Add(PassAttemptFeature, contexts);
    Add(AutoCompleteFeature, contexts);
    Add(ActionHandleFeature, contexts);
    Add(GetXpFeature, contexts);
    Add(MoveCompleteFeature, contexts);
    Add(GameplayCleanupFeature, contexts);
    Add(HighlightPointsFeature, contexts);
    Add(BoardInfoFeature, contexts);
    Add(CanDoubleFeature, contexts);
    Add(TurnStartFeature, contexts);
    Add(DiceRollFeature, contexts);
    Add(RollButtonFeature, contexts);
    Add(ThrowDiceFeature, contexts);
    Add(NoAvailableMovesPopupFeature, contexts);
    Add(OpponentMoveFeature, contexts);
    Add(MatchSynchronizeFeature, contexts);
    Add(MatchListenersFeature, contexts);
    Add(OpponentLeftFeature, contexts);
    Add(GameTimerFeature, contexts);
    Add(AutoRollFeature, contexts);
    Add(DiceSelectPopupFeature, contexts);
    Add(PointsMovementFeature, contexts);
    Add(RollButtonAppearanceTimerFeature, contexts);
    Add(EarlyMessagesFeature, contexts);
    Add(DiceDropFlowFeature, contexts);
    Add(OpponentMoveFeatureSr, contexts);
    Add(ActivityReportFeature, contexts);
    Add(MatchFinishFeature, contexts);
    Add(DoubleOfferFeature, contexts);
    Add(DoubleOrNothingFeature, contexts);
    Add(ExtraCheckFeature, contexts);
    Add(IncreaseBetFeature, contexts);
    Add<ecs::NextFrameCleanupSystem>(contexts.gameplay(), GameplayMatcher::ReadyToDestroy());
}

}  // namespace game
