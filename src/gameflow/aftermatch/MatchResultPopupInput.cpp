/*
 * Binds the buttons of the won and the lost popup to free functions, which get the contexts and
 * the popup's alias instead of keeping state of their own. The two ViewInput objects at the end
 * tie the name of a view to a function that registers its clicks. A click then passes its guards,
 * changes the matching, popup or game flow context, and is reported last. The alias selects what
 * differs between a win and a loss.
 */
#include "app/Timers.h"
#include "app/ViewsLookup.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameflow/CanPay.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Logger.h"
#include "views/YouLostPopupView.h"
#include "views/YouWonPopupView.h"

/// The buttons below the result of a match: home, once more, with somebody else.
namespace game {

using namespace ViewsLookup::YouWonPopupView;

// Both attributes are sent in any case: the id is -1 without a match, and the highlight is "none"
// without a highlighted button.
static void SendEvent(Contexts& contexts, int element) {
    GameplayContext& gameplay = contexts.gameplay();
    InputContext& input = contexts.input();
    ReportEvent(contexts.bI(), "End match popup", "Click", std::string(ViewsLookup::GetElementNameById(element)),
                {{"match_id", gameplay.hasMatch() ? gameplay.match().Id : -1},
                 {"button_highlight", input.hasHighlightedButton() ? input.highlightedButton().ElementAlias : "none"}});
}

// The functions below use the showing popup entity without a null test, so they must ask this
// first.
static bool IsReady(Contexts& contexts, PopupAlias popup) {
    return IsShowingNow(contexts.popup(), popup) && !IsTimerRunning(contexts.timers(), TimerName::MatchingTimeOut);
}

// The text tells where coins were short, for example 'Play again' in 'You lost' popup. An alias
// other than YouLost is named as a win.
static bool CanPay(Contexts& contexts, PopupAlias popup, const GameplayEntity& board, const char* button) {
    const char* result = popup == MatchPopup::YouLost ? "You lost" : "You won";
    return CanPay(contexts, board.levelInfo().Bet, Format("'{0}' in '{1}' popup.", button, result));
}

/// The lobby or the challenge opens when the popup has closed.
static void Leave(Contexts& contexts, PopupAlias popup, int element) {
    if (!IsReady(contexts, popup)) return;
    FinishMatchingFlow(contexts.matching());
    ClosePopup(contexts.popup(), popup);
    contexts.popup().ReplaceEndMatchBackToLobbyProcess(popup == MatchPopup::EndGameYouWon);
    SendEvent(contexts, element);
}

static void PlayAgain(Contexts& contexts, PopupAlias alias) {
    const GameplayEntity* board = LevelEntity(contexts.gameplay());
    // The order matters: the board must exist before its bet is read, and the payment is checked
    // last so that a click on a popup that isn't ready doesn't get that far.
    if (!IsReady(contexts, alias) || !board || !CanPay(contexts, alias, *board, "Play again")) return;
    PopupEntity& popup = *GetPopupShowingEntity(contexts.popup(), alias);
    if (popup.hasMatchResultPopup()) {
        // Only the sending flag changes; the rest of the result is carried over by the copy.
        MatchResultPopupComponent result = popup.matchResultPopup();
        result.IsSendingRequest = true;
        popup.Put(result);
    }
    popup.isPopupUpdated(true);
    // Only a loss raises the flag, and it does so before the rematch is requested. The lost popup
    // reads it to refuse a new opponent.
    if (alias == MatchPopup::YouLost) {
        contexts.gameFlow().isPlayAgainInitiated(true);
        StartTimer(contexts.timers(), TimerName::PlayAgainFlowStartedDelay, TimeSpan::FromSeconds(2));
    }
    const Guid matchingId = contexts.dI().signalRManager()->matchingHub.MatchingId();
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::Rematch, ToText(matchingId));
    SendEvent(contexts, PlayAgainButton);
}

// Needs the feature switched on and no wish to ignore the popup. Then the first offer with Order 0
// decides: if its level isn't valid, offers of Order 1 or 2 aren't tried.
static bool CanIncreaseBet(Contexts& contexts) {
    const Ftrs* features = FindFeatures(contexts.gameInfo());
    IncreaseBetContext& increaseBet = contexts.increaseBet();
    if (!features || !features->IncreaseBet.E || increaseBet.hasIgnoreIncreaseBetPopup()) return false;
    for (const IncreaseBetEntity& offer : increaseBet.GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities())
        if (offer.increaseBetLocation().Order == 0)
            return IsLevelValidForIncreaseBet(contexts, offer.increaseBetLocation().Index);
    return false;
}

static void PlayWithNewOpponent(Contexts& contexts, PopupAlias popup) {
    if (!IsReady(contexts, popup)) return;
    const GameplayEntity* board = LevelEntity(contexts.gameplay());
    if (!board) return Log().Error("OnPlayWithNewOpponentButtonPointerClick: No such levelInfo at gameplay!");
    // The other boards are dearer.
    if (!CanPay(contexts, popup, *board, "Next opponent")) return;
    if (CanIncreaseBet(contexts)) {
        // The result popup isn't closed or marked here, and the matching flow goes on, since no
        // search has been asked for yet.
        OpenPopup(contexts.popup(), MatchPopup::IncreaseBetPopup);
        return SendEvent(contexts, PlayWithNewOpponentButton);
    }
    // The new search is for the board just played. The component also makes the lost popup refuse
    // a rematch.
    contexts.gameFlow().ReplaceRestartMatching(board->levelInfo().Index);
    FinishMatchingFlow(contexts.matching());
    GetPopupShowingEntity(contexts.popup(), popup)->isPopupUpdated(true);
    SendEvent(contexts, PlayWithNewOpponentButton);
}

static void PlayDoubleOrNothing(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasMatchResult()) return;
    // The stake is the number of coins in the result: 1000 there means a bet of 1000.
    gameplay.ReplaceDoubleOrNothingBet(gameplay.matchResult().Coins);
    FinishMatchingFlow(contexts.matching());
    ClosePopup(contexts.popup(), MatchPopup::EndGameYouWon);
    SendEvent(contexts, DoubleOrNothingButton);
}

static void OnLeave(Contexts& contexts, HandleViewInputSystem& on, PopupAlias popup) {
    // The popup and the element are copied, as both are gone when the click comes. The contexts
    // are held by reference and must outlive the handlers.
    for (const int element : {CloseButton, BackToLobbyButton, BackToChallengeButton})
        on.OnClick(element, [&contexts, popup, element] { Leave(contexts, popup, element); });
}

// An object at namespace scope has no contexts to hold, so they arrive as a parameter when the
// clicks are registered.
static const ViewInput won(ViewsLookup::YouWonPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    OnLeave(contexts, on, MatchPopup::EndGameYouWon);
    on.OnClick(PlayAgainButton, [&] { PlayAgain(contexts, MatchPopup::EndGameYouWon); });
    on.OnClick(PlayWithNewOpponentButton, [&] { PlayWithNewOpponent(contexts, MatchPopup::EndGameYouWon); });
    on.OnClick(DoubleOrNothingButton, [&] { PlayDoubleOrNothing(contexts); });
});

/// Whoever has lost asks for one thing at a time.
static const ViewInput lost(ViewsLookup::YouLostPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    OnLeave(contexts, on, MatchPopup::YouLost);
    on.OnClick(PlayAgainButton, [&] {
        // PlayWithNewOpponent sets what is tested here, and PlayAgain sets what the other button
        // tests, so the first request shuts out the second.
        if (!contexts.gameFlow().hasRestartMatching()) PlayAgain(contexts, MatchPopup::YouLost);
    });
    on.OnClick(PlayWithNewOpponentButton, [&] {
        if (!contexts.gameFlow().isPlayAgainInitiated()) PlayWithNewOpponent(contexts, MatchPopup::YouLost);
    });
});

}  // namespace game
