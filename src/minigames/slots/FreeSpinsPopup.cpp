/*
 * Shows the popup for free spins and closes it by itself one second after it was asked to show.
 */
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"

namespace game {
namespace {

/// Tells for a moment that the machine plays for nothing now.
class FreeSpinsPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::FreeSpins; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // A request to hide starts no timer, and a further one to show puts a new subscription in
        // place of the old. The callback uses this view, which therefore holds the subscription
        // itself.
        if (request.Show)
            _closing = engine::Stage::current().After(1, [this] { ClosePopup(C().popup(), GetPopupAlias(), *this); });
    }

    engine::Subscription _closing;
};

const engine::ComponentClass FreeSpinsPopupView::type =
    engine::Describe<FreeSpinsPopupView>("FreeSpinsPopupView", {}, {}, &PopupView::type);

}  // namespace
}  // namespace game
