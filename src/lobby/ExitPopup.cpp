#include "lobby/ExitPopup.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/Mobile.h"
#include "engine/scene/Fields.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"

namespace game {
namespace {

class ExitPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return PopupAlias::Exit; }
};

}  // namespace

const engine::ComponentClass ExitPopupView::type =
    engine::Describe<ExitPopupView>("ExitPopupView", {}, {}, &PopupView::type);

HandleExitPopupViewInputSystem::HandleExitPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::ExitPopupViewName) {
    OnClick(ViewsLookup::ExitPopupView::ExitButton,
            [&contexts] { contexts.mobile().CreateEntity().isApplicationQuit(true); });
    OnClick(ViewsLookup::ExitPopupView::StayButton,
            [this, &contexts] { ClosePopup(contexts.popup(), PopupAlias::Exit, *this); });
}

}  // namespace game
