#include "lobby/TopBarView.h"

#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/EventHandlers.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/Consts.h"

namespace game {

const engine::ComponentClass TopBarView::type =
    engine::Describe<TopBarView>("TopBarView", {{"states", &TopBarView::_activeInStates}}, {}, &ViewBase::type);

static bool BlursBackground(PopupAlias alias) {
    return std::ranges::find(Consts::Popups::BackBluredPopups, alias) != std::end(Consts::Popups::BackBluredPopups);
}

void TopBarView::Inject(EventHandlersContext& eventHandlers) {
    EventHandlersEntity& entity = eventHandlers.CreateEntity();
    entity.AddGameStateListeners(this);
    entity.AddPopupEventListener(PopupAlias::Any, this);
    entity.AddClosePopupEventListener(this);
}

void TopBarView::Updated(const GameStateComponent& state) {
    _turningOff.End();
    object().SetActive(std::ranges::find(_activeInStates, state.State) != _activeInStates.end());
}

void TopBarView::Updated(const PopupRequestComponent& request, PopupEntity&) {
    if (request.Show && BlursBackground(request.Alias))
        _turningOff = engine::Stage::current().After(1, [this] { object().SetActive(false); });
}

void TopBarView::Updated(const UiPopupPlayAnimationComponent& closed) {
    if (BlursBackground(closed.Alias) && C().gameFlow().hasGameState()) Updated(C().gameFlow().gameState());
}

}  // namespace game
