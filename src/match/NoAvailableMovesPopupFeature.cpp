/*
 * Opens a generic popup whenever NoAvailableMoves appears on a gameplay entity, be it the player's
 * own step or the entity created for the opponent's turn.
 */
#include "app/Features.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "popups/GamePopup.h"

namespace game {

void NoAvailableMovesPopupFeature(ecs::Feature& moves, Contexts& contexts) {
    moves.On("NoAvailableMovesPopupSystem", contexts.gameplay(), {GameplayMatcher::NoAvailableMoves()}, [&] {
        PopupEntity& popup = contexts.popup().CreateEntity();
        popup.AddGenericPopup(nullptr, "NO AVAILABLE MOVES");
        popup.AddPopupRequest(GamePopup::Generic, true);
    });
}

}  // namespace game
