#include "match_views/ResignPopupView.h"

#include "app/ViewsLookup.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/PopupRequests.h"
#include "util/Numbers.h"

namespace game {

const engine::ComponentClass ResignPopupView::type =
    engine::Describe<ResignPopupView>("ResignPopupView", {{"loss", &ResignPopupView::_loss}}, {}, &PopupView::type);

void ResignPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    const bool isFree = C().gameplay().hasMatch() && C().gameplay().match().IsFree;
    if (request.Show && popup.hasResignPopup() && !isFree) _loss->text(ToBalanceFormat(popup.resignPopup().CoinsLose));
    PopupView::PopupUpdated(request, popup);
}

HandleResignPopupViewInputSystem::HandleResignPopupViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::ResignPopupViewName) {
    const auto answer = [this, &contexts](bool isResigning) {
        PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), PopupAlias::Resign);
        if (!popup || !popup->hasResignPopup()) return;
        popup->ReplaceResignPopup(isResigning, 0);
        ClosePopup(contexts.popup(), PopupAlias::Resign, *this);
    };
    OnClick(ViewsLookup::ResignPopupView::ResignButton, [answer] { answer(true); });
    OnClick(ViewsLookup::ResignPopupView::CancelButton, [answer] { answer(false); });
}

}  // namespace game
