#pragma once

#include "app/ViewBase.h"
#include "ui/IAbstractListener.h"
#include "ui/IEventInjectable.h"

namespace game {

struct GameStateComponent;

/// The lobby as a whole: there while the game is in it, and already behind the preloader.
class LobbyScreenView final : public ViewBase, public IEventInjectable, public IAbstractListener<GameStateComponent> {
public:
    static const engine::ComponentClass type;

    void Inject(EventHandlersContext& eventHandlers) override;
    void Updated(const GameStateComponent& state) override;
};

}  // namespace game
