/*
 * Answers the clicks on the popups that show a won or a lost match. The base constructor binds the
 * shared buttons; leaving, a rematch and a new opponent first ask IsReady, then change the
 * matching, popup or game flow context and report the click. What is special about a loss comes in
 * through three virtual hooks, while a win adds a button that stakes the winnings. Leaving closes
 * the popup, whereas a rematch or a new opponent marks it as updated and leaves it showing.
 */
#include "gameflow/aftermatch/HandleMatchResultPopupInputSystem.h"

#include "analytics/BIAttributes.h"
#include "analytics/BIEventNameEnum.h"
#include "analytics/BIEventTypeEnum.h"
#include "app/Timers.h"
#include "app/ViewsLookup.h"
#include "backend/hubs/HubCalls.h"
#include "backend/hubs/SignalrManager.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Matching.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/Timers.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "multiplayer/MatchingFlow.h"
#include "popups/PopupRequests.h"
#include "util/Logger.h"

namespace game {

using namespace ViewsLookup::YouWonPopupView;

HandleMatchResultPopupInputSystem::HandleMatchResultPopupInputSystem(Contexts& contexts, int view, PopupAlias popup,
                                                                     std::string popupName)
    : HandleViewInputSystem(contexts, view), _contexts(contexts), _popup(popup), _popupName(std::move(popupName)) {
    // The element is captured by value because the loop variable is gone when the click comes.
    // These buttons differ only in the name they report.
    for (const int element : {CloseButton, BackToLobbyButton, BackToChallengeButton})
        OnClick(element, [this, element] { Leave(element); });
    OnClick(PlayAgainButton, [this] { PlayAgain(); });
    OnClick(PlayWithNewOpponentButton, [this] { PlayWithNewOpponent(); });
}

/// The lobby or the challenge opens when the popup has closed.
void HandleMatchResultPopupInputSystem::Leave(int element) {
    if (!IsReady()) return;
    FinishMatchingFlow(_contexts.matching());
    ClosePopup(_contexts.popup(), _popup, *this);
    // The value is true after a win and false after a loss.
    _contexts.popup().ReplaceEndMatchBackToLobbyProcess(_popup == PopupAlias::EndGameYouWon);
    SendEvent(element);
}

void HandleMatchResultPopupInputSystem::PlayAgain() {
    const GameplayEntity* level = LevelEntity(_contexts.gameplay());
    // CanPay comes last because it does more than answer: when coins are short, it creates a
    // request for them. A click dropped for another reason must not do that, and the level has to
    // be known before its bet is read.
    if (!IsReady() || IsPlayAgainBlocked() || !level || !CanPay(*level, "Play again")) return;
    PopupEntity& popup = *GetPopupShowingEntity(_contexts.popup(), _popup);
    if (popup.hasMatchResultPopup()) {
        // The component is copied, changed and put back whole, so the other fields of the result
        // keep their values.
        MatchResultPopupComponent result = popup.matchResultPopup();
        result.IsSendingRequest = true;
        popup.Put(result);
    }
    popup.isPopupUpdated(true);
    // The hook runs before the server is asked, so a lost match is already marked when the call
    // goes out.
    OnPlayAgain();
    const Guid matchingId = _contexts.dI().signalRManager()->matchingHub.MatchingId();
    MakeSimpleCall(_contexts.backend(), gameplayhub::Method::Rematch, ToText(matchingId));
    SendEvent(PlayAgainButton);
}

void HandleMatchResultPopupInputSystem::PlayWithNewOpponent() {
    static const Logger logger(typeid(HandleMatchResultPopupInputSystem));
    if (!IsReady() || IsNewOpponentBlocked()) return;
    // A higher bet is offered in place of a search: the second popup opens, while the matching
    // flow isn't finished and no restart is asked for.
    if (CanIncreaseBet()) {
        OpenPopup(_contexts.popup(), PopupAlias::IncreaseBetPopup, *this);
        return SendEvent(PlayWithNewOpponentButton);
    }
    const GameplayEntity* level = LevelEntity(_contexts.gameplay());
    if (!level) return logger.Error("OnPlayWithNewOpponentButtonPointerClick: No such levelInfo at gameplay!");
    if (!CanPay(*level, "Next opponent")) return;
    // The search starts again for the same level, by its index. For a lost match, this component
    // also blocks a rematch from here on.
    _contexts.gameFlow().ReplaceRestartMatching(level->levelInfo().Index);
    FinishMatchingFlow(_contexts.matching());
    GetPopupShowingEntity(_contexts.popup(), _popup)->isPopupUpdated(true);
    SendEvent(PlayWithNewOpponentButton);
}

// The handlers fetch the showing entity without a null test, so they rely on this check having
// passed.
bool HandleMatchResultPopupInputSystem::IsReady() {
    return IsShowingNow(_contexts.popup(), _popup) && !IsTimerRunning(_contexts.timers(), TimerName::MatchingTimeOut);
}

// The first offer with Order 0 decides alone. With offers of Order 2, 0 and 1, the level of the
// middle one is tested; with only 1 and 2, the answer is no.
bool HandleMatchResultPopupInputSystem::CanIncreaseBet() {
    const Ftrs* features = FindFeatures(_contexts.gameInfo());
    if (!features || !features->IncreaseBet.E || _contexts.increaseBet().hasIgnoreIncreaseBetPopup()) return false;
    for (const IncreaseBetEntity& offer :
         _contexts.increaseBet().GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).entities())
        if (offer.increaseBetLocation().Order == 0)
            return IsLevelValidForIncreaseBet(_contexts, offer.increaseBetLocation().Index);
    return false;
}

// Coins equal to the bet are enough: for a bet of 500, 500 coins pass and 499 don't. A missing
// profile counts as too few coins.
bool HandleMatchResultPopupInputSystem::CanPay(const GameplayEntity& level, const std::string& button) {
    const std::int64_t bet = level.levelInfo().Bet;
    if (IsPlayerProfileExist(_contexts.playerData()) && Coins(_contexts.playerData()) >= bet) return true;
    GameFlowEntity& shortage = _contexts.gameFlow().CreateEntity();
    shortage.AddNotEnoughCoins(bet);
    shortage.AddOOCCallPoint(Format("'{0}' in '{1}' popup.", button, _popupName));
    return false;
}

void HandleMatchResultPopupInputSystem::SendEvent(int element) {
    GameplayContext& gameplay = _contexts.gameplay();
    InputContext& input = _contexts.input();
    BIEntity& event = _contexts.bI().CreateEntity();
    event.AddBIEvent(BIEventNameEnum::EndMatchPopup);
    event.AddBIEventType(BIEventTypeEnum::Click);
    event.AddBIEventSubType(std::string(ViewsLookup::GetElementNameById(element)));
    event.AddBIEventAttributes(std::make_shared<BIAttributes>(BIAttributes{
        {"match_id", gameplay.hasMatch() ? gameplay.match().Id : -1},
        {"button_highlight", input.hasHighlightedButton() ? input.highlightedButton().ElementAlias : "none"}}));
}

HandleYouWonPopupViewInputSystem::HandleYouWonPopupViewInputSystem(Contexts& contexts)
    : HandleMatchResultPopupInputSystem(contexts, ViewsLookup::YouWonPopupViewName, PopupAlias::EndGameYouWon,
                                        "You won") {
    OnClick(DoubleOrNothingButton, [this] { PlayDoubleOrNothing(); });
}

void HandleYouWonPopupViewInputSystem::PlayDoubleOrNothing() {
    GameplayContext& gameplay = _contexts.gameplay();
    if (!gameplay.hasMatchResult()) return;
    // The coins of the result become the stake, so a win of 1000 is bet as 1000. Without a result
    // there is nothing to stake.
    gameplay.ReplaceDoubleOrNothingBet(gameplay.matchResult().Coins);
    FinishMatchingFlow(_contexts.matching());
    ClosePopup(_contexts.popup(), _popup, *this);
    SendEvent(DoubleOrNothingButton);
}

HandleYouLostPopupViewInputSystem::HandleYouLostPopupViewInputSystem(Contexts& contexts)
    : HandleMatchResultPopupInputSystem(contexts, ViewsLookup::YouLostPopupViewName, PopupAlias::YouLost, "You lost") {}

// Together with the next method this keeps two requests apart: a search for a new opponent shuts
// out the rematch, and the rematch shuts out the search.
bool HandleYouLostPopupViewInputSystem::IsPlayAgainBlocked() { return _contexts.gameFlow().hasRestartMatching(); }

bool HandleYouLostPopupViewInputSystem::IsNewOpponentBlocked() { return _contexts.gameFlow().isPlayAgainInitiated(); }

void HandleYouLostPopupViewInputSystem::OnPlayAgain() {
    _contexts.gameFlow().isPlayAgainInitiated(true);
    StartTimer(_contexts.timers(), TimerName::PlayAgainFlowStartedDelay, TimeSpan::FromSeconds(2));
}

}  // namespace game
