#pragma once

namespace game {

struct UiPopupPlayAnimationComponent;

/// Hears when a popup has closed.
class IAbstractCleanupPopupListener {
public:
    virtual void Updated(const UiPopupPlayAnimationComponent& animation) = 0;

protected:
    ~IAbstractCleanupPopupListener() = default;
};

}  // namespace game
