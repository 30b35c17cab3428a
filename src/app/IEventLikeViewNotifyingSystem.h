#pragma once

namespace game {

class ViewBase;

/// A system that feeds views with data. It ignores views that it doesn't serve, and repeated calls.
class IEventLikeViewNotifyingSystem {
public:
    virtual void Subscribe(ViewBase& view) = 0;
    virtual void Unsubscribe(ViewBase& view) = 0;

protected:
    ~IEventLikeViewNotifyingSystem() = default;
};

}  // namespace game
