#include "lobby/LobbyScreenView.h"

#include "contexts/EventHandlers.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass LobbyScreenView::type =
    engine::Describe<LobbyScreenView>("LobbyScreenView", {}, {}, &ViewBase::type);

void LobbyScreenView::Inject(EventHandlersContext& eventHandlers) {
    eventHandlers.CreateEntity().AddGameStateListeners(this);
    engine::Image::PrepareAll(object());
}

void LobbyScreenView::Updated(const GameStateComponent& state) {
    object().SetActive(state.State == GameState::Preloader || state.State == GameState::Lobby);
}

}  // namespace game
