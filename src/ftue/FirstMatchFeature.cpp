/*
 * Leads a new player through the opening turn. The frame system derives the current step from the
 * state of the match, stores it in gameplayFtue and opens the popup of that step once its
 * condition holds, closing the others. LeadFirstMove works on the same state from the side of the
 * rules: it narrows the legal passes to the planned one, or ends the lead if the plan can't be
 * played.
 */
#include <algorithm>
#include <iterator>
#include <span>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Ftue.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "ftue/FirstMatch.h"
#include "ftue/FtueItems.h"
#include "gameinfo/OnConfig.h"
#include "gameinfo/PlayerInfos.h"
#include "match/Board.h"
#include "match/GameplayUtils.h"
#include "match/Turns.h"
#include "popups/FtuePopup.h"
#include "popups/PopupRequests.h"

namespace game {

/// With a 6 and a 1 two checkers meet on one point, where nobody can hit them.
static constexpr struct { int From, To; } passesToPlay[] = {{11, 17}, {16, 17}};

void LeadFirstMove(FtueContext& ftue, ActionComponent& step) {
    const auto isFirstMove =
        step.ActionOwner == GameplayPlayerType::Player && step.MoveOrder == MoveOrderComponent::StartValue;
    // TurnOrder counts the passes within the move and is the index into passesToPlay: 0 asks for
    // 11 to 17, 1 for 16 to 17, and from 2 on nothing is narrowed.
    if (!IsGameplayFtueRunning(ftue) || !isFirstMove || step.TurnOrder >= std::ssize(passesToPlay)) return;
    std::vector<Pass>& passes = step.AvailablePasses;
    // A pass that gets to the same point with several dice values doesn't count.
    const auto find = [&](const auto& wanted) {
        return std::ranges::find_if(passes, [&](const Pass& pass) {
            return pass.From == wanted.From && pass.To == wanted.To && pass.UsedValues.size() == 1;
        });
    };
    // Everything still planned must be legal, not just the next pass: at 0 both are looked for, at
    // 1 only 16 to 17. If one is missing the lead ends and the passes stay as they were.
    const auto left = std::span(passesToPlay).subspan(step.TurnOrder);
    if (std::ranges::any_of(left, [&](const auto& wanted) { return find(wanted) == passes.end(); }))
        return ftue.ReplaceGameplayFtue(false, FtueType::None);
    passes = {Pass(*find(left[0]))};
}

/// How far the match has come, for somebody who is led.
static FtueType StepOf(GameplayContext& gameplay) {
    // None keeps the lead active without a popup, while Finished ends it.
    if (!gameplay.hasMatch() || !gameplay.hasMoveOrder()) return FtueType::None;
    const auto [player, number] = gameplay.moveOrder();
    if (!MatchIs(gameplay, MatchStatus::Started)) return FtueType::Finished;
    if (player == GameplayPlayerType::Opponent)
        return number == MoveOrderComponent::StartValue + 1 ? FtueType::OpponentsTurn : FtueType::Finished;
    if (number != MoveOrderComponent::StartValue) return FtueType::Finished;
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    // Before the dice have dropped, the hint to roll fits only an untouched board.
    if (!step || (step->hasDiceDrop() && step->diceDrop().State != DiceDropState::Dropped))
        return GetBoard(gameplay) == StartBoard() ? FtueType::ClickToRoll : FtueType::Finished;
    switch (step->action().TurnOrder) {
        case 0: return FtueType::FirstMove;
        case 1: return FtueType::SecondMove;
        default: return FtueType::OpponentsTurn;
    }
}

static bool CanMove(GameplayContext& gameplay) { return gameplay.isDiceDropped() && !gameplay.isPointDragInProgress(); }

// StepOf already says OpponentsTurn when the player's two passes are done, so the popup has to
// wait here for the opponent's dice.
static bool HasOpponentRolled(GameplayContext& gameplay) {
    const GameplayEntity* dice = GetCurrentDice(gameplay);
    return IsMoveBy(gameplay, GameplayPlayerType::Opponent) && dice && dice->diceDrop().State == DiceDropState::Dropped;
}

static constexpr struct {
    FtueType Step;
    PopupAlias Popup;
    bool (*IsItsTime)(GameplayContext& gameplay);
} words[] = {
    {FtueType::ClickToRoll, FtuePopup::FtueClickToRoll,
     [](GameplayContext& gameplay) { return gameplay.isShowRollButton(); }},
    {FtueType::FirstMove, FtuePopup::FtueFirstMove, CanMove},
    {FtueType::SecondMove, FtuePopup::FtueSecondMove, CanMove},
    {FtueType::OpponentsTurn, FtuePopup::FtueOpponentsTurn, HasOpponentRolled},
};

/// Leads newcomers through the first turn of their first match. What they are told follows from where the match stands,
/// however it has come there.
void FirstMatchFeature(ecs::Feature& lead, Contexts& contexts) {
    FtueContext& ftue = contexts.ftue();

    OnConfig(lead, "FtueGameplayInitSystem", contexts, [&](const ConfigSignature&) {
        const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
        if (player && player->playerInfo().IsNew) ftue.ReplaceGameplayFtue(true, FtueType::None);
    });
    lead.EachFrame("FtueGameplaySystem", [&] {
        const FtueType step = IsGameplayFtueRunning(ftue) ? StepOf(contexts.gameplay()) : FtueType::None;
        if (step == FtueType::Finished)
            ftue.ReplaceGameplayFtue(false, FtueType::None);
        else if (IsGameplayFtueRunning(ftue) && ftue.gameplayFtue().Type != step)
            ftue.ReplaceGameplayFtue(true, step);
        // This runs without a lead too: no row holds None or Finished, so then each of these
        // popups is closed.
        for (const auto& [when, popup, isItsTime] : words)
            if (when == step && isItsTime(contexts.gameplay()))
                OpenPopup(contexts.popup(), popup);
            else
                ClosePopup(contexts.popup(), popup);
    });
}

}  // namespace game
