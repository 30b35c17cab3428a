/*
 * Handles the popup for leaving the game: one button requests the quit through an entity in the
 * mobile context, the other closes the popup.
 */
#include "contexts/Contexts.h"
#include "contexts/Mobile.h"
#include "engine/scene/Fields.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/ExitPopupView.h"

namespace game {
namespace {

// The alias given here is the one that the stay button closes.
class ExitPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::Exit; }
};

}  // namespace

const engine::ComponentClass ExitPopupView::type =
    engine::Describe<ExitPopupView>("ExitPopupView", {}, {}, &PopupView::type);

// A static object, so the handlers are tied to the view's name during static initialization,
// without a call from elsewhere in this code.
static const ViewInput input(ViewsLookup::ExitPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ExitPopupView::ExitButton,
               [&] { contexts.mobile().CreateEntity().isApplicationQuit(true); });
    on.OnClick(ViewsLookup::ExitPopupView::StayButton, [&] { ClosePopup(contexts.popup(), LobbyPopup::Exit); });
});

}  // namespace game
