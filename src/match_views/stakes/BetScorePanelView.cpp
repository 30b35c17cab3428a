/*
 * Shows the prize of the match and turns the pages below it. A new bet sets the prize, chooses the
 * first page and starts a routine that turns the page every three seconds. The routine and the
 * switch button both go through TurnPage, which only writes ScrollPanelState; the view watches
 * that state and redraws. The state also says whether the player clicked, and a click stops the
 * routine until the bet changes.
 */
#include "app/DataGroup.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"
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
#include "views/BetScorePanelView.h"

namespace game {
namespace {

// Before any page has been set, the score is the current one.
BetScoreItemType Page(GameplayContext& gameplay) {
    return gameplay.hasScrollPanelState() ? gameplay.scrollPanelState().State : BetScoreItemType::Score;
}

void TurnPage(GameplayContext& gameplay, bool isClicked) {
    // Counts on the enum's values being consecutive with Score first and MaxBet last: one step
    // past MaxBet leads back to Score.
    const int next = static_cast<int>(Page(gameplay)) + 1;
    gameplay.ReplaceScrollPanelState(
        next > static_cast<int>(BetScoreItemType::MaxBet) ? BetScoreItemType::Score : BetScoreItemType(next),
        isClicked);
}

/// What the winner gets. Below it the score, the bet and the highest bet that is possible take turns, until the player
/// turns the page.
class BetScorePanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, CheckersResourcesComponent> Checkers{*this, &BetScorePanelView::UpdatedCheckers};
    DataGroup<GameplayEntity, DoubleInfoComponent> DoubleInfo{*this, &BetScorePanelView::UpdatedBet};
    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &BetScorePanelView::UpdatedBet, AddedOrRemoved};
    DataGroup<GameplayEntity, ScrollPanelStateComponent> ScrollPanelState{*this, &BetScorePanelView::UpdatedPage};
    DataGroup<PlayerDataEntity, WalletComponent> PlayerWallet{*this, &BetScorePanelView::Show};
    DataGroup<PlayerDataEntity, entitybased::ScoreComponent> PlayerScore{*this, &BetScorePanelView::Show};
    DataGroup<OpponentDataEntity, WalletComponent> OpponentWallet{*this, &BetScorePanelView::Show};
    DataGroup<OpponentDataEntity, entitybased::ScoreComponent> OpponentScore{*this, &BetScorePanelView::Show};

private:
    // Forgets the bet, so that the next UpdatedBet doesn't take the same bet for unchanged and
    // sets up the prize and the routine again.
    void ViewDisable() override { _bet = 0; }

    void UpdatedCheckers() {
        // The player's checker is on the right and the opponent's on the left, the same order as
        // in the score text.
        const bool isPlayers = Checkers->GameplayPlayerType == GameplayPlayerType::Player;
        (isPlayers ? _rightChecker : _leftChecker)->sprite(Checkers->CheckerSprite);
    }

    /// A new bet shows at once, and without a match there is none.
    void UpdatedBet() {
        GameplayContext& gameplay = C().gameplay();
        const std::int64_t bet = CurrentBet(gameplay);
        // Compares with the old bet and stores the new one in a single step. Both groups that lead
        // here may report without a change of bet, and then the page and its routine must stay as
        // they are.
        if (bet == std::exchange(_bet, bet)) return;
        // Ends the page turner of the last bet; otherwise two would run side by side and turn the
        // pages too often.
        StopRoutines();
        _prize->object().SetActive(bet > 0);
        // Both sides put in the bet, so a bet of 500 makes a prize of 1000.
        _prize->SetNewValue(2 * bet);
        if (bet == 0) return Show();
        // After a double the new bet is the news, so its page comes first; otherwise it is the
        // score.
        const bool isDoubled = gameplay.hasDoubleInfo() && gameplay.doubleInfo().Step > 0;
        gameplay.ReplaceScrollPanelState(isDoubled ? BetScoreItemType::CurrBet : BetScoreItemType::Score, false);
        StartRoutine(TurnPages());
    }

    void UpdatedPage() {
        // Turns made by the routine carry false and let it go on.
        if (ScrollPanelState->IsClicked) StopRoutines();
        Show();
        _page->SetTrigger("Switch");
    }

    // Draws the current page from scratch, so any group may call it. A highest bet of 0 means
    // unknown, and the last known one is kept.
    void Show() {
        // Unknown when one side has left.
        if (const std::int64_t maxBet = CalculateMaxBet(C())) _maxBet = maxBet;
        const BetScoreItemType page = Page(C().gameplay());
        for (const auto& checker : {_leftChecker, _rightChecker})
            checker->object().SetActive(page == BetScoreItemType::Score && _bet > 0);
        // Lights the dot whose index equals the page's value, so the dots must stand in the order
        // of the enum. Each needs a child named "Won".
        for (std::size_t i = 0; i < _dots->children().size(); ++i)
            _dots->children()[i]->Find("Won")->SetActive(i == static_cast<std::size_t>(page));
        switch (page) {
            case BetScoreItemType::Score:
                // The opponent's score comes first: 3 for the opponent and 5 for the player gives
                // "3/5". Without a bet the line is empty.
                return _words->text(_bet > 0 ? Format("{0}/{1}", Score(C().opponentData()), Score(C().playerData()))
                                             : "");
            case BetScoreItemType::CurrBet: return _words->text(Format("Bet {0}", ToPriceFormat(_bet)));
            case BetScoreItemType::MaxBet: return _words->text(Format("Max bet {0}", ToPriceFormat(_maxBet)));
        }
    }

    engine::Routine TurnPages() {
        while (true) {
            // Waits before the first turn, so the page chosen by UpdatedBet can be read. The loop
            // has no end of its own; StopRoutines ends it.
            co_await engine::Seconds(3);
            TurnPage(C().gameplay(), false);
        }
    }

    engine::Ref<CounterComponent> _prize;
    engine::Ref<engine::Text> _words;
    engine::Ref<engine::Image> _leftChecker, _rightChecker;
    engine::Ref<engine::SceneObject> _dots;
    engine::Ref<engine::Animator> _page;
    std::int64_t _bet = 0, _maxBet = 0;
};

const engine::ComponentClass BetScorePanelView::type =
    engine::Describe<BetScorePanelView>("BetScorePanelView",
                                        {{"prize", &BetScorePanelView::_prize},
                                         {"words", &BetScorePanelView::_words},
                                         {"left-checker", &BetScorePanelView::_leftChecker},
                                         {"right-checker", &BetScorePanelView::_rightChecker},
                                         {"dots", &BetScorePanelView::_dots},
                                         {"page", &BetScorePanelView::_page}},
                                        {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::BetScorePanelViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::BetScorePanelView::SwitchButton, [&] { TurnPage(contexts.gameplay(), true); });
});

}  // namespace
}  // namespace game
