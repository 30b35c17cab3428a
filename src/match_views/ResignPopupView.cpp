#include "match_views/ResignPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass ResignPopupView::type =
    engine::Describe<ResignPopupView>("ResignPopupView", {{"loss", &ResignPopupView::_loss}}, {}, &PopupView::type);

void ResignPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    const bool isFree = C().gameplay().hasMatch() && C().gameplay().match().IsFree;
    if (request.Show && popup.hasResignPopup() && !isFree) _loss->text(ToBalanceFormat(popup.resignPopup().CoinsLose));
    PopupView::PopupUpdated(request, popup);
}

static void Answer(PopupContext& popups, bool isResigning) {
    PopupEntity* popup = GetPopupShowingEntity(popups, PopupAlias::Resign);
    if (!popup || !popup->hasResignPopup()) return;
    popup->ReplaceResignPopup(isResigning, 0);
    ClosePopup(popups, PopupAlias::Resign);
}

static const ViewInput input(ViewsLookup::ResignPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ResignPopupView::ResignButton, [&] { Answer(contexts.popup(), true); });
    on.OnClick(ViewsLookup::ResignPopupView::CancelButton, [&] { Answer(contexts.popup(), false); });
});

}  // namespace game
