/*
 * Decides when the panel is visible, from the game state and from popups that blur their
 * background. The state switches it on or off directly, such a popup switches it off after a
 * delay, and the closing of one applies the state again.
 */
#include "app/DataGroup.h"
#include "contexts/Cleanup.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/PopupTable.h"

namespace game {
namespace {

/// Shows the top bar on the screens that have it, but not over a popup that blurs what is behind it.
class TopBarView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> State{*this, &TopBarView::UpdatedState};
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent> Opened{*this, &TopBarView::UpdatedOpened};
    DataGroup<CleanupEntity, UiPopupPlayAnimationComponent> Closed{*this, &TopBarView::UpdatedClosed};

private:
    void UpdatedState() {
        // Ends a delayed switch-off that is still waiting. Otherwise a popup opened and closed
        // within that delay would leave the panel hidden in the lobby.
        _turningOff.End();
        _panel->SetActive(std::ranges::count(_activeInStates, State->State) > 0);
    }

    void UpdatedOpened() {
        if (Opened->Show && IsBackBlured(Opened->Alias))
            _turningOff = engine::Stage::current().After(1, [this] { _panel->SetActive(false); });
    }

    void UpdatedClosed() {
        // UpdatedState reads the state without a check, so it must exist here.
        if (State && IsBackBlured(Closed->Alias)) UpdatedState();
    }

    std::vector<GameState> _activeInStates{GameState::Lobby, GameState::Challenge, GameState::BlackJack,
                                           GameState::Preloader};
    engine::Ref<engine::SceneObject> _panel;
    engine::Subscription _turningOff;
};

const engine::ComponentClass TopBarView::type = engine::Describe<TopBarView>(
    "TopBarView", {{"panel", &TopBarView::_panel}, {"states", &TopBarView::_activeInStates}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
