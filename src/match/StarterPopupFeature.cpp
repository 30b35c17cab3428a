/*
 * Shows a popup with the starting side's checker when a new match begins. The rule on Match
 * remembers the id of the last match it saw, so further changes of the same match stay silent. A
 * match the player returns to is skipped by a flag that StartLevel sets and the next started match
 * uses up.
 */
#include <utility>

#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "match/Turns.h"
#include "popups/GamePopup.h"
#include "popups/PopupRequests.h"

namespace game {

// Depends on AssignCheckers having marked the sets with their sides. The pointer leads into the
// entity's component, so it is for use at once and not for keeping.
static const CheckersResourcesComponent* CheckersOf(GameResourcesContext& resources, GameplayPlayerType side) {
    for (const GameResourcesEntity& set : resources.GetGroup(GameResourcesMatcher::CheckersResources()).entities())
        if (set.checkersResources().GameplayPlayerType == side) return &set.checkersResources();
    return nullptr;
}

/// Tells who starts.
void StarterPopupFeature(ecs::Feature& starter, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    auto& begun = starter.Keep<std::int64_t>();
    auto& isLedBack = starter.Keep<bool>();

    starter.On("ShowStarterGenericPopupSystem", contexts.gameFlow(), {GameFlowMatcher::StartLevel()},
               [&] { isLedBack = contexts.gameFlow().isReturningToMatch(); });
    starter.On("ShowStarterGenericPopupSystem", gameplay, {GameplayMatcher::Match()}, [&] {
        if (!MatchIs(gameplay, MatchStatus::Started) || !gameplay.hasMoveOrder()) return;
        // One that is taken up again goes on.
        const bool isTakenUp = std::exchange(isLedBack, false);
        // The exchange comes before the flag in the condition, so a match taken up again is
        // remembered too and its later changes don't announce a starter.
        if (std::exchange(begun, gameplay.match().Id) == gameplay.match().Id || isTakenUp) return;
        const GameplayPlayerType side = gameplay.moveOrder().Player;
        const CheckersResourcesComponent* checkers = CheckersOf(contexts.gameResources(), side);
        // The id is already stored here, so without checkers for this side the popup isn't tried
        // again for this match.
        if (!checkers) return;
        PopupEntity& popup = contexts.popup().CreateEntity();
        popup.AddGenericPopup(checkers->CheckerSprite,
                              side == GameplayPlayerType::Player ? "YOU START" : "OPPONENT STARTS");
        popup.AddPopupRequest(GamePopup::Generic, true);
    });
}

}  // namespace game
