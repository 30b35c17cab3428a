#include "match_views/GameplayScreenView.h"

#include "contexts/EventHandlers.h"
#include "contexts/GameFlow.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"

namespace game {

const engine::ComponentClass GameplayScreenView::type = engine::Describe<GameplayScreenView>(
    "GameplayScreenView", {{"board", &GameplayScreenView::_boardImage}, {"room", &GameplayScreenView::_room}}, {},
    &ReactiveViewBase::type);

void GameplayScreenView::Inject(EventHandlersContext& eventHandlers) {
    eventHandlers.CreateEntity().AddGameStateListeners(this);
}

void GameplayScreenView::Updated(const GameStateComponent& state) {
    object().SetActive(state.State == GameState::Gameplay);
}

void GameplayScreenView::UpdatedResources() {
    if (BoardResources && BoardResources->Board) _boardImage->sprite(BoardResources->Board);
    if (BoardRoom && BoardRoom->Room) _room->sprite(BoardRoom->Room);
}

}  // namespace game
