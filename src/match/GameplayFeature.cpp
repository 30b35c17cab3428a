/*
 * Puts the rules of a match together into one feature. No rule of play is written here: the code
 * names the functions that hold the rules, passes them with the shared contexts to AddFeatures as
 * one ordered list, and then adds a cleanup system for the gameplay context. The functions get the
 * same Contexts, so what one of them writes there is what another can react to.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"

namespace game {

// Declares functions through their common type, so the list below can name them without a header
// for each. A definition has to keep the name, the namespace and the two parameters, or the
// program no longer links.
FeatureRules ShowOpponentPassToggleableFeature, FtueFeature, AutoPassCheckersFeature, StarterPopupFeature,
    MatchingFeature, StartMatchFlowFeature, PassAttemptFeature, AutoCompleteFeature, ActionHandleFeature, GetXpFeature,
    MoveCompleteFeature, GameplayCleanupFeature, HighlightPointsFeature, PipCounterFeature, JackpotIndicationFeature,
    CanDoubleFeature, TurnStartFeature, DiceRollFeature, RollButtonFeature, VirtualItemsFlowFeature,
    VirtualItemsUsageFeature, NoAvailableMovesPopupFeature, OpponentMoveFeature, MatchSynchronizeFeature,
    OpponentLeftFeature, GameTimerFeature, AutoRollFeature, DiceSelectPopupFeature, PointsMovementFeature,
    RollButtonAppearanceTimerFeature, EarlyMessagesFeature, DiceDropFlowFeature, OpponentMoveFeatureSr,
    ActivityReportFeature, MatchFinishFeature, DoubleOfferFeature, DoubleOrNothingFeature, ExtraCheckFeature,
    IncreaseBetFeature;

/// The match, from the server's first message to the result. Each feature sees at once what those before it have done,
/// and what those after it do in the next frame.
void GameplayFeature(ecs::Feature& features, Contexts& contexts) {
    // Moving an entry shifts the frame in which its changes are noticed. HighlightPointsFeature
    // stands before DiceRollFeature, for example, so it meets what the latter changes one frame
    // later.
    AddFeatures(features, contexts,
                {
                    ShowOpponentPassToggleableFeature,
                    FtueFeature,
                    AutoPassCheckersFeature,
                    StarterPopupFeature,
                    MatchingFeature,
                    StartMatchFlowFeature,
                    PassAttemptFeature,
                    AutoCompleteFeature,
                    ActionHandleFeature,
                    GetXpFeature,
                    MoveCompleteFeature,
                    GameplayCleanupFeature,
                    HighlightPointsFeature,
                    PipCounterFeature,
                    JackpotIndicationFeature,
                    CanDoubleFeature,
                    TurnStartFeature,
                    DiceRollFeature,
                    RollButtonFeature,
                    VirtualItemsFlowFeature,
                    VirtualItemsUsageFeature,
                    NoAvailableMovesPopupFeature,
                    OpponentMoveFeature,
                    MatchSynchronizeFeature,
                    OpponentLeftFeature,
                    GameTimerFeature,
                    AutoRollFeature,
                    DiceSelectPopupFeature,
                    PointsMovementFeature,
                    RollButtonAppearanceTimerFeature,
                    EarlyMessagesFeature,
                    DiceDropFlowFeature,
                    OpponentMoveFeatureSr,
                    ActivityReportFeature,
                    MatchFinishFeature,
                    DoubleOfferFeature,
                    DoubleOrNothingFeature,
                    ExtraCheckFeature,
                    IncreaseBetFeature,
                });
    // Covers the gameplay context alone. A ReadyToDestroy mark in another context, like the one
    // MatchFinishFeature puts on a backend event, isn't matched here.
    features.Add<ecs::NextFrameCleanupSystem>(contexts.gameplay(), GameplayMatcher::ReadyToDestroy());
}

}  // namespace game
