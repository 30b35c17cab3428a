#include "match/Doubling.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "analytics/ReportEvent.h"
#include "backend/hubs/HubCalls.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "match/Turns.h"
#include "popups/PopupRequests.h"

namespace game {

static void Report(Contexts& contexts, const std::string& click) {
    ReportEvent(contexts.bI(), "double", "Click", click, {{"match_id", contexts.gameplay().match().Id}});
}

void OfferDouble(Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    if (!gameplay.hasDoubleInfo() || !MatchIs(gameplay, MatchStatus::Started)) return;
    const DoubleInfoComponent cube = gameplay.doubleInfo();
    gameplay.ReplaceDoubleInfo(cube.Step + 1, GameplayPlayerType::None, cube.CurrBet, DoubleStatus::Requested);
    gameplay.ReplaceCanDouble(false, false);
    gameplay.isShowRollButton(false);
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::DoubleRequest, ToText(DoubleState::Accept));
    TurnComplete(gameplay);
    OpenPopup(contexts.popup(), PopupAlias::DoubleOfferTimer);
    gameplay.isAskDoubleCommand(true);
    Report(contexts, "offer");
}

void AnswerDouble(Contexts& contexts, DoubleState answer) {
    GameplayContext& gameplay = contexts.gameplay();
    // A second press comes too late.
    if (!MatchIs(gameplay, MatchStatus::Started) || !IsMoveBy(gameplay, GameplayPlayerType::Player) ||
        !ClosePopup(contexts.popup(), PopupAlias::DoubleOffer))
        return;
    MakeSimpleCall(contexts.backend(), gameplayhub::Method::DoubleRequest, ToText(answer));
    Report(contexts, boost::algorithm::to_lower_copy(ToText(answer)));
    if (answer == DoubleState::Decline) return ShowWaiting(contexts.popup(), true);
    gameplay.isDoubleBeaver(answer == DoubleState::Beaver);
    TurnComplete(gameplay);
}

}  // namespace game
