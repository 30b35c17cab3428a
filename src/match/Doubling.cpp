/*
 * Carries out the player's side of doubling: offering, and answering the opponent's offer. Both
 * send the same hub request with a different state. An offer or a beaver goes through Await, which
 * leaves the cube Requested without an owner and opens the timer popup until DoubleOfferFeature
 * handles what comes back.
 */
#include "match/Doubling.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "backend/hubs/HubCalls.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"

namespace game {

static void Report(Contexts& contexts, const std::string& click) {
    ReportEvent(contexts.bI(), "double", "Click", click, {{"match_id", contexts.gameplay().match().Id}});
}

/// The opponent is to answer.
static void Await(Contexts& contexts, int step, std::int64_t bet) {
    contexts.gameplay().ReplaceDoubleInfo(step, GameplayPlayerType::None, bet, DoubleStatus::Requested);
    OpenPopup(contexts.popup(), MatchPopup::DoubleOfferTimer);
}

void OfferDouble(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasDoubleInfo() || !MatchIs(gameplay, MatchStatus::Started)) return;
    const DoubleInfoComponent cube = gameplay.doubleInfo();
    // Only the step moves ahead here. The bet stays at its present value until a response or a
    // counter-offer changes it.
    Await(contexts, cube.Step + 1, cube.CurrBet);
    gameplay.ReplaceCanDouble(false, false);
    gameplay.isShowRollButton(false);
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::DoubleRequest, ToText(DoubleState::Accept));
    TurnComplete(gameplay);
    // Lets CheckEnd in ExtraCheckFeature log a loss that follows this offer.
    gameplay.isAskDoubleCommand(true);
    Report(contexts, "offer");
}

void AnswerDouble(Contexts& contexts, DoubleState answer) {
    GameplayContext& gameplay = contexts.gameplay();
    // A second press comes too late.
    if (!MatchIs(gameplay, MatchStatus::Started) || !IsMoveBy(gameplay, GameplayPlayerType::Player) ||
        !ClosePopup(contexts.popup(), MatchPopup::DoubleOffer))
        return;
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::DoubleRequest, ToText(answer));
    Report(contexts, boost::algorithm::to_lower_copy(ToText(answer)));
    // A decline doesn't complete the turn; the player is just shown as waiting.
    if (answer == DoubleState::Decline) return ShowWaiting(contexts.popup(), true);
    gameplay.isDoubleBeaver(answer == DoubleState::Beaver);
    // A beaver takes the offer and doubles again, so the cube moves two steps, from 1 to 3 for
    // example, with DoubledBet as the bet already agreed.
    if (answer == DoubleState::Beaver) Await(contexts, gameplay.doubleInfo().Step + 2, DoubledBet(gameplay));
    TurnComplete(gameplay);
}

}  // namespace game
