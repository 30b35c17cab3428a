#include "match_views/stakes/BetScorePanelView.h"

#include "app/ViewsLookup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "match/MatchLevel.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/CounterComponent.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass BetScorePanelView::type =
    engine::Describe<BetScorePanelView>("BetScorePanelView",
                                        {{"prize", &BetScorePanelView::_prize},
                                         {"words", &BetScorePanelView::_words},
                                         {"left-checker", &BetScorePanelView::_leftChecker},
                                         {"right-checker", &BetScorePanelView::_rightChecker},
                                         {"dots", &BetScorePanelView::_dots},
                                         {"page", &BetScorePanelView::_page}},
                                        {}, &ReactiveViewBase::type);

static BetScoreItemType Page(GameplayContext& gameplay) {
    return gameplay.hasScrollPanelState() ? gameplay.scrollPanelState().State : BetScoreItemType::Score;
}

static void TurnPage(GameplayContext& gameplay, bool isClicked) {
    const int next = static_cast<int>(Page(gameplay)) + 1;
    gameplay.ReplaceScrollPanelState(
        next > static_cast<int>(BetScoreItemType::MaxBet) ? BetScoreItemType::Score : BetScoreItemType(next),
        isClicked);
}

engine::Routine BetScorePanelView::TurnPages() {
    while (true) {
        co_await engine::Seconds(3);
        TurnPage(C().gameplay(), false);
    }
}

void BetScorePanelView::UpdatedCheckers() {
    const bool isPlayers = Checkers->GameplayPlayerType == GameplayPlayerType::Player;
    (isPlayers ? _rightChecker : _leftChecker)->sprite(Checkers->CheckerSprite);
}

/// A new bet shows at once, and without a match there is none.
void BetScorePanelView::UpdatedBet() {
    GameplayContext& gameplay = C().gameplay();
    const std::int64_t bet = CurrentBet(gameplay);
    if (bet == std::exchange(_bet, bet)) return;
    StopRoutines();
    _prize->object().SetActive(bet > 0);
    _prize->SetNewValue(2 * bet);
    if (bet == 0) return Show();
    const bool isDoubled = gameplay.hasDoubleInfo() && gameplay.doubleInfo().Step > 0;
    gameplay.ReplaceScrollPanelState(isDoubled ? BetScoreItemType::CurrBet : BetScoreItemType::Score, false);
    StartRoutine(TurnPages());
}

void BetScorePanelView::UpdatedPage() {
    if (ScrollPanelState->IsClicked) StopRoutines();
    Show();
    _page->SetTrigger("Switch");
}

void BetScorePanelView::Show() {
    // Unknown when one side has left.
    if (const std::int64_t maxBet = CalculateMaxBet(C())) _maxBet = maxBet;
    const BetScoreItemType page = Page(C().gameplay());
    for (const auto& checker : {_leftChecker, _rightChecker})
        checker->object().SetActive(page == BetScoreItemType::Score && _bet > 0);
    for (std::size_t i = 0; i < _dots->children().size(); ++i)
        _dots->children()[i]->Find("Won")->SetActive(i == static_cast<std::size_t>(page));
    switch (page) {
        case BetScoreItemType::Score:
            return _words->text(_bet > 0 ? Format("{0}/{1}", Score(C().opponentData()), Score(C().playerData())) : "");
        case BetScoreItemType::CurrBet: return _words->text(Format("Bet {0}", ToPriceFormat(_bet)));
        case BetScoreItemType::MaxBet: return _words->text(Format("Max bet {0}", ToPriceFormat(_maxBet)));
    }
}

static const ViewInput input(ViewsLookup::BetScorePanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::BetScorePanelView::SwitchButton, [&] { TurnPage(contexts.gameplay(), true); });
});

}  // namespace game
