#pragma once

namespace engine {
class Component;
}

namespace game {

/// A system that feeds views with data. It ignores views that it doesn't serve, and repeated calls.
class IEventLikeViewNotifyingSystem {
public:
    virtual void Subscribe(engine::Component& view) = 0;
    virtual void Unsubscribe(engine::Component& view) = 0;

protected:
    ~IEventLikeViewNotifyingSystem() = default;
};

}  // namespace game
