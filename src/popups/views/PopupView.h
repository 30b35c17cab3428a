#pragma once

#include <utility>
#include <vector>

#include "app/ReactiveViewBase.h"
#include "ui/animators/IAnimatedPopup.h"

namespace game {

class ButtonInput;
class PopupEntity;
struct PopupRequestComponent;

/// The base of every popup. It stands on an object with an animator that knows "Show", or with none. Derived views name
/// their popup and fill in what it says:
///
///     void WelcomePopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
///         _amount->text(ToBalanceFormat(popup.welcomBonusInfo().Amount));
///         PopupView::PopupUpdated(request, popup);
///     }
class PopupView : public ReactiveViewBase, public IAnimatedPopup {
public:
    static const engine::ComponentClass type;

    void Updated(const PopupRequestComponent& request, PopupEntity& popup);

    /// Where it is now.
    PopupLayer GetPopupLayer() const final { return _popupLayer; }
    /// Switches its buttons off while it moves. Then each is again what it was.
    void SetInteractAvailability(bool canInteract) override;
    void OnPopupShowAnimation(bool /*animationEnded*/) override {}
    void OnPopupHideAnimation(bool /*animationEnded*/) override {}
    /// For a tap on news, which go by themselves otherwise.
    void End();

protected:
    /// At each request to the popup, and when what it says has changed. Shows or hides the view.
    virtual void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup);

private:
    PopupLayer _popupLayer = PopupLayer::DefaultPopup;
    std::vector<std::pair<engine::Ref<ButtonInput>, bool>> _buttonInputState;
};

}  // namespace game
