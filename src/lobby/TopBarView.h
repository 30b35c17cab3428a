#pragma once

#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"

namespace game {

/// Shows the top bar on the screens that have it, but not over a popup that blurs what is behind it.
class TopBarView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &TopBarView::UpdatedState};
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent> Opened{*this, &TopBarView::UpdatedOpened};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> Closed{*this, &TopBarView::UpdatedClosed};

private:
    void UpdatedState();
    void UpdatedOpened();
    void UpdatedClosed();

    std::vector<GameState> _activeInStates{GameState::Lobby, GameState::Challenge, GameState::BlackJack,
                                           GameState::Preloader};
    engine::Ref<engine::SceneObject> _panel;
    engine::Subscription _turningOff;
};

}  // namespace game
