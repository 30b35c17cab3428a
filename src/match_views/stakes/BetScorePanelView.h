#pragma once

#include "app/DataGroup.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/OpponentData.h"
#include "contexts/PlayerData.h"

namespace engine {
class Animator;
class Image;
class Text;
}  // namespace engine

namespace game {

class CounterComponent;

/// What the winner gets. Below it the score, the bet and the highest bet that is possible take turns, until the player
/// turns the page.
class BetScorePanelView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameResourcesEntity, CheckersResourcesComponent> Checkers{*this, &BetScorePanelView::UpdatedCheckers};
    DataGroup<GameplayEntity, DoubleInfoComponent> DoubleInfo{*this, &BetScorePanelView::UpdatedBet};
    DataGroup<GameplayEntity, LevelInfoComponent> LevelInfo{*this, &BetScorePanelView::UpdatedBet,
                                                            ecs::GroupEvent::AddedOrRemoved};
    DataGroup<GameplayEntity, ScrollPanelStateComponent> ScrollPanelState{*this, &BetScorePanelView::UpdatedPage};
    DataGroup<PlayerDataEntity, WalletComponent> PlayerWallet{*this, &BetScorePanelView::Show};
    DataGroup<PlayerDataEntity, entitybased::ScoreComponent> PlayerScore{*this, &BetScorePanelView::Show};
    DataGroup<OpponentDataEntity, WalletComponent> OpponentWallet{*this, &BetScorePanelView::Show};
    DataGroup<OpponentDataEntity, entitybased::ScoreComponent> OpponentScore{*this, &BetScorePanelView::Show};

private:
    void ViewDisable() override { _bet = 0; }
    void UpdatedCheckers();
    void UpdatedBet();
    void UpdatedPage();
    void Show();
    engine::Routine TurnPages();

    engine::Ref<CounterComponent> _prize;
    engine::Ref<engine::Text> _words;
    engine::Ref<engine::Image> _leftChecker, _rightChecker;
    engine::Ref<engine::SceneObject> _dots;
    engine::Ref<engine::Animator> _page;
    std::int64_t _bet = 0, _maxBet = 0;
};

}  // namespace game
