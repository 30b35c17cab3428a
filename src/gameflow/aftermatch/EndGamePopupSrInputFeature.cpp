#include "contexts/Backend.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static constexpr PopupAlias results[] = {MatchPopup::YouLost, MatchPopup::EndGameYouWon};

/// Whether there was one to change.
static bool ChangeResult(PopupContext& popups, bool MatchResultPopupComponent::*news) {
    for (const PopupAlias alias : results) {
        PopupEntity* popup = GetPopupEntity(popups, alias);
        if (!popup) continue;
        MatchResultPopupComponent result =
            popup->hasMatchResultPopup() ? popup->matchResultPopup() : MatchResultPopupComponent();
        result.*news = true;
        popup->Put(result);
        popup->isPopupUpdated(true);
        return true;
    }
    return false;
}

/// What the opponent does after the match: it shows in the result, or waits for it.
void EndGamePopupSrInputFeature(ecs::Feature& opponent, Contexts& contexts) {
    BackendContext& backend = contexts.backend();
    GameplayContext& gameplay = contexts.gameplay();
    PopupContext& popups = contexts.popup();

    opponent.On("EndGamePopupPlayAgainOfferSrInputSystem", backend, {BackendMatcher::PlayAgainReceived()}, [&] {
        if (!ChangeResult(popups, &MatchResultPopupComponent::IsPlayAgainOffer))
            gameplay.isOpponentPlayAgainOffer(true);
    });
    opponent.On("EndGamePopupOpponentLeftSrInputSystem", backend, {BackendMatcher::OnOpponentLeft()}, [&] {
        if (!ChangeResult(popups, &MatchResultPopupComponent::IsOppoenentLeft)) gameplay.isOpponentLeft(true);
    });
    // Both want to play again, and the match has begun.
    opponent.On("EndGamePopupMatchStartedSrInputSystem", backend, {BackendMatcher::OnMatchStart()}, [&] {
        for (const PopupAlias result : results) ClosePopup(popups, result);
    });
}

}  // namespace game
