#pragma once

#include <vector>

#include "app/ViewBase.h"
#include "engine/rx/Subscription.h"
#include "gameflow/GameState.h"
#include "ui/IAbstractCleanupPopupListener.h"
#include "ui/IAbstractListener.h"
#include "ui/IAbstractPopupListener.h"
#include "ui/IEventInjectable.h"

namespace game {

struct GameStateComponent;

/// Shows the top bar on the screens that have it, but not over a popup that blurs what is behind it.
class TopBarView final : public ViewBase,
                         public IEventInjectable,
                         public IAbstractListener<GameStateComponent>,
                         public IAbstractPopupListener,
                         public IAbstractCleanupPopupListener {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;
    void Updated(const GameStateComponent& state) override;
    void Updated(const PopupRequestComponent& request, PopupEntity& popup) override;
    void Updated(const UiPopupPlayAnimationComponent& closed) override;

private:
    std::vector<GameState> _activeInStates{GameState::Lobby, GameState::Challenge, GameState::BlackJack,
                                           GameState::Preloader};
    engine::Subscription _turningOff;
};

}  // namespace game
