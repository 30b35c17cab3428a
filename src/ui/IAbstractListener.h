#pragma once

namespace game {

/// Hears of a change: of the component that changed, or only that something did.
template <class... TComponent>
class IAbstractListener {
public:
    virtual void Updated(const TComponent&... component) = 0;

protected:
    ~IAbstractListener() = default;
};

}  // namespace game
