/*
 * Shows the resign question with its price and passes the player's answer on. Both buttons end in
 * Answer, which writes the choice into the popup's own component and then closes the popup, so the
 * choice is in place before closing begins.
 */
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Numbers.h"
#include "views/ResignPopupView.h"

namespace game {
namespace {

// Does nothing if the resign popup isn't showing or carries no resign data.
void Answer(PopupContext& popups, bool isResigning) {
    PopupEntity* popup = GetPopupShowingEntity(popups, MatchPopup::Resign);
    if (!popup || !popup->hasResignPopup()) return;
    popup->ReplaceResignPopup(isResigning, 0);
    ClosePopup(popups, MatchPopup::Resign);
}

/// Asks whether the player really gives up, and says what that costs.
class ResignPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return MatchPopup::Resign; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Without a match this is false, so the loss is still written.
        const bool isFree = C().gameplay().hasMatch() && C().gameplay().match().IsFree;
        if (request.Show && popup.hasResignPopup() && !isFree)
            _loss->text(ToBalanceFormat(popup.resignPopup().CoinsLose));
        // The base class handles each update, also those that write no loss. It comes last, so the
        // text is already set when it runs.
        PopupView::PopupUpdated(request, popup);
    }

    engine::Ref<engine::Text> _loss;
};

const engine::ComponentClass ResignPopupView::type =
    engine::Describe<ResignPopupView>("ResignPopupView", {{"loss", &ResignPopupView::_loss}}, {}, &PopupView::type);

const ViewInput input(ViewsLookup::ResignPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ResignPopupView::ResignButton, [&] { Answer(contexts.popup(), true); });
    on.OnClick(ViewsLookup::ResignPopupView::CancelButton, [&] { Answer(contexts.popup(), false); });
});

}  // namespace
}  // namespace game
