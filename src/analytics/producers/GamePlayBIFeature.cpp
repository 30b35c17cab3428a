/*
 * Reports what happens around the profiles of both players during a match, and two events of the
 * match itself: an end by move timeout and an undo. The profile rows are declared in tables, where
 * conditions decide whether a popup or click counts and small functions supply the match id. The
 * other two listen to the backend and cleanup contexts and check the state of the match before
 * they report.
 */
#include "analytics/EventTable.h"
#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/Cleanup.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "views/PlayerProfileView.h"

namespace game {

static bool HasMatch(Contexts& contexts) { return contexts.gameplay().hasMatch(); }

// Reads the match without a check, so each row that uses it needs a condition that includes
// HasMatch.
static BIAttributes MatchOfPlayer(Contexts& contexts) { return {{"matchId", contexts.gameplay().match().Id}}; }

// The opponent's rows don't ask for a match, so this one falls back to 0 when there is none.
static BIAttributes MatchOfOpponent(Contexts& contexts) {
    return {{"match_id", HasMatch(contexts) ? contexts.gameplay().match().Id : 0}};
}

// The ViewId of the touched view is compared with the player's id as text. A missing side never
// matches.
static bool IsAvatarOf(const GameInfoEntity* side, const Moment& moment) {
    return side && std::to_string(side->playerInfo().Id) == moment.touch->ViewId;
}

static bool IsOwnAvatar(const Moment& moment) {
    // HasMatch comes first because MatchOfPlayer reads the match once this condition holds.
    return HasMatch(moment.contexts) && IsAvatarOf(PlayerEntity(moment.contexts.gameInfo()), moment);
}

static bool IsOpponentsAvatar(const Moment& moment) {
    GameInfoContext& gameInfo = moment.contexts.gameInfo();
    // With the feature off, clicks on the opponent's avatar aren't reported at all.
    return IsOpponentGameStatsFeatureEnabled(gameInfo) && IsAvatarOf(OpponentEntity(gameInfo), moment);
}

/// Somebody may have lost by time because the checkers didn't follow them.
static void ReportUnplayedDouble(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    // Goes on only for a double of the player's own: 4 and 4 passes, 4 and 3 doesn't, and neither
    // does a first die of 0.
    if (!dice || dice->action().ActionOwner != GameplayPlayerType::Player || dice->diceDrop().Dice1Num == 0 ||
        dice->diceDrop().Dice1Num != dice->diceDrop().Dice2Num)
        return;
    using Is = GameplayMatcher;
    const auto passes = gameplay.GetGroup(Is::AllOf({Is::Pass(), Is::Action()})).entities();
    // Only passes with the MoveOrder of these dice count. If the dice have MoveOrder 5 and the
    // passes have 4, 5 and 5, the result is 2.
    const auto made = std::ranges::count_if(
        passes, [&](const GameplayEntity& pass) { return pass.action().MoveOrder == dice->action().MoveOrder; });
    ReportEvent(contexts.bI(), "No move after double dice", "", "",
                {{"DiceValuesCount", dice->action().AvailableValues.size()},
                 {"PassOptionsCount", dice->action().AvailablePasses.size()},
                 {"PassesMadeCount", made}});
}

static void ReportUndo(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    // Needs a last step, a started match and a move that isn't the opponent's. The null check also
    // protects the read of TurnOrder below.
    if (!step || !MatchIs(gameplay, MatchStatus::Started) || IsMoveBy(gameplay, GameplayPlayerType::Opponent)) return;
    ReportEvent(contexts.bI(), "UndoButton was pressed", "", "",
                {{"matchId", gameplay.match().Id},
                 {"moveId", gameplay.moveOrder().Number},
                 {"checker", step->action().TurnOrder + 1}});
}

void GamePlayBIFeature(ecs::Feature& events, Contexts& contexts) {
    using namespace ViewsLookup;
    AddEvents(events, contexts, "user_avatar_gameplay",
              {{Clicked(PlayerProfileViewName, PlayerProfileView::UserIcon, IsOwnAvatar), "Click", "", MatchOfPlayer}});
    AddEvents(events, contexts, "user_profile_gameplay",
              {
                  {Opened(MatchPopup::PlayerStatsWidget, HasMatch), "Show", "", MatchOfPlayer},
                  {Closed(MatchPopup::PlayerStatsWidget, HasMatch), "Closed", "", MatchOfPlayer},
              });
    AddEvents(events, contexts, "opponent_avatar_gameplay",
              {{Clicked(PlayerProfileViewName, PlayerProfileView::UserIcon, IsOpponentsAvatar), "click", "",
                MatchOfOpponent}});
    AddEvents(events, contexts, "opponent_profile_gameplay",
              {
                  {Opened(MatchPopup::OpponentStatsWidget), "show", "", MatchOfOpponent},
                  {Closed(MatchPopup::OpponentStatsWidget), "close", "", MatchOfOpponent},
              });
    // Other end reasons are ignored; even for a timeout, ReportUnplayedDouble still decides
    // whether there is anything to tell.
    events.On("MatchFinishedByTimeOutBISystem", contexts.backend(), {BackendMatcher::MatchEnded()},
              [&](const BackendEntity& end) {
                  if (end.matchEnded().EndReason == EndGameReason::MoveTimeOut) ReportUnplayedDouble(contexts);
              });
    // A Pass in the cleanup context is what counts as an undo here.
    events.On("UndoButtonClickedBISystem", contexts.cleanup(), {CleanupMatcher::Pass()}, [&] { ReportUndo(contexts); });
}

}  // namespace game
