#pragma once

#include "popups/PopupLayer.h"
#include "util/WideEnums.h"

namespace game {

/// A popup as its animator sees it. The hooks hear when the animator leaves a state, and when it enters one:
/// animationEnded.
class IAnimatedPopup {
public:
    virtual PopupAlias GetPopupAlias() const = 0;
    virtual PopupLayer GetPopupLayer() const = 0;
    virtual void SetInteractAvailability(bool canInteract) = 0;
    virtual void OnPopupShowAnimation(bool animationEnded) = 0;
    virtual void OnPopupHideAnimation(bool animationEnded) = 0;

protected:
    ~IAnimatedPopup() = default;
};

}  // namespace game
