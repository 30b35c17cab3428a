#pragma once

namespace game {

class EventHandlersContext;

/// Gets the context in which it registers its listeners, once at the start.
class IEventInjectable {
public:
    virtual void Inject(EventHandlersContext& eventHandlers) = 0;

protected:
    ~IEventInjectable() = default;
};

}  // namespace game
