#include "lobby/LobbyScreenView.h"

#include "contexts/EventHandlers.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass LobbyScreenView::type =
    engine::Describe<LobbyScreenView>("LobbyScreenView", {}, {}, &ViewBase::type);

void LobbyScreenView::Inject(EventHandlersContext& eventHandlers) {
    eventHandlers.CreateEntity().AddGameStateListeners(this);
}

void LobbyScreenView::Updated(const GameStateComponent& state) {
    object().SetActive(state.State == GameState::Preloader || state.State == GameState::Lobby);
}

}  // namespace game
