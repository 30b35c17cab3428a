#pragma once

#include "app/ReactiveViewBase.h"
#include "ui/BubbleAlias.h"

namespace engine {
class Animator;
}

namespace game {

class PopupEntity;

/// A message that comes and goes by itself. It stands below the BubbleManager on an inactive object with
/// animator="bubble". Derived views fill in what it says:
///
///     void InfoBubbleView::Activate(const PopupEntity& request) {
///         _message->text(request.infoMessage().Message);
///         BubbleViewBase::Activate(request);
///     }
class BubbleViewBase : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    virtual BubbleAlias Alias() const = 0;
    /// There is never more than one, and it takes in the next message while it shows.
    virtual bool Single() const { return false; }

    virtual void Activate(const PopupEntity& request);
    /// It has come, and stays for a while.
    virtual void OnBubbleShown() {}
    void End();

protected:
    void ViewAwake() override;

private:
    engine::Animator& Animator() const;
};

}  // namespace game
