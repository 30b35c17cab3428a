/*
 * Rewrites both labels when the group of the level or of the double changes: the prize is twice
 * the current bet, and the stake gets a multiplier once the bet has grown.
 */
#include "match_views/BetScorePanelView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "match/MatchLevel.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass BetScorePanelView::type = engine::Describe<BetScorePanelView>(
    "BetScorePanelView", {{"prize", &BetScorePanelView::_prize}, {"bet", &BetScorePanelView::_bet}}, {},
    &ReactiveViewBase::type);

void BetScorePanelView::Update() {
    const std::int64_t bet = LevelInfo ? LevelInfo->Bet : 0, current = CurrentBet(C().gameplay());
    _prize->text(ToBalanceFormat(2 * current));
    // Whole division: 400 over 100 shows × 4, and without a level the factor stays 1.
    const std::int64_t factor = bet > 0 ? current / bet : 1;
    _bet->text(factor > 1 ? Format("Bet {0} × {1}", ToBalanceFormat(bet), factor)
                          : Format("Bet {0}", ToBalanceFormat(bet)));
}

}  // namespace game
